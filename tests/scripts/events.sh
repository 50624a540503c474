# The live events of a week can also come from a server. It sends the file that the planner has written.
set -eu
. tests/helpers/gameserver.sh
"$BIN/calendar" file --from 2022-10-03 >"$folder/week.json"
start_server --events "$folder/week.json"
"$BIN/way" week --events "$address"

# A misspelt name of this file is an error, not a server without events.
said=$(timeout 20 "$BIN/gameserver" --data "$folder/other" --events "$folder/weak.json" 2>&1) || true
[[ "$said" = *weak.json* ]] || fail "The server doesn't say that its events file is missing"
said=$(timeout 20 "$BIN/gameserver" --data "$folder/other" --port "${address##*:}" 2>&1) || true
[[ "$said" = *"is taken"* ]] || fail "A second server shares the port of the first one"
