# Random input causes no exception, no frozen screen and no negative number of coins.
set -e
"$BIN/finger" 7 1500
"$BIN/finger" 8 1500 --level 45
