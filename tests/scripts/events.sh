# The live events of a week can also come from a server. It sends the file that the planner has written.
set -eu
. tests/gameserver/start.sh
"$BIN/calendar" file --from 2022-10-03 >"$folder/week.json"
start_server --events "$folder/week.json"
"$BIN/way" week --events "$address"
