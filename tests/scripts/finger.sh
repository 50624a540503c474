# Nothing that a random finger taps causes an exception, a frozen screen or debts.
set -e
"$BIN/finger" 7 1500
"$BIN/finger" 8 1500 --level 45
