# The game dies while it stores a win and shows it, and is started again: the whole win is there, once, or nothing of it.
set -eu
said=$("$BIN/kill" 20) || true
[ "$(echo "$said" | tail -1)" = "20 kills, 0 lost, 0 repeated" ] || { echo "$said"; exit 1; }
