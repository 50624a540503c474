# Nothing that a random finger does throws, freezes the screen or makes debts.
set -e
"$BIN/finger" 7 1500
"$BIN/finger" 8 1500 --level 45
