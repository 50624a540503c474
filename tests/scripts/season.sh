# The season of competitions again, among the players of a game server that trusts no save.
set -eu
folder=$(mktemp -d)
trap 'kill ${server:-} 2>/dev/null || true; rm -r "$folder"' EXIT
: >"$folder/log"
"$BIN/gameserver" --data "$folder" >"$folder/log" 2>&1 &
server=$!
address=
for _ in $(seq 100); do
  address=$(sed -n 's/^gameserver: \(.*\), .* players$/\1/p' "$folder/log")
  [ -n "$address" ] && break
  sleep 0.1
done
"$BIN/way" competitions --server "$address" || { tail -20 "$folder/log"; exit 1; }
kill $server
wait $server || { echo "The states differed"; grep differences "$folder/log"; exit 1; }
