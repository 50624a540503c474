# The week of the calendar comes from a server as well, from the file that the planner writes.
set -eu
folder=$(mktemp -d)
trap 'kill ${server:-} 2>/dev/null || true; rm -r "$folder"' EXIT

"$BIN/calendar" file --from 2022-10-03 >"$folder/week.json"
: >"$folder/log"
"$BIN/gameserver" --data "$folder/server" --events "$folder/week.json" >"$folder/log" 2>&1 &
server=$!
for _ in $(seq 100); do
  address=$(sed -n 's/^gameserver: \(.*\), .* players$/\1/p' "$folder/log")
  [ -n "$address" ] && break
  sleep 0.1
done
"$BIN/way" week --events "$address"
