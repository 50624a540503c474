# For the scripts in tests/scripts: starts a game server of their own.
#     . tests/helpers/gameserver.sh
#     start_server --events week.json       its output is in $folder/log, its data in $folder/server
#     "$BIN/way" week --events "$address"
folder=$(mktemp -d)
trap 'kill ${server:-} 2>/dev/null && wait $server 2>/dev/null || true; rm -r "$folder"' EXIT
fail() { echo "$1"; tail -50 "$folder/log"; exit 1; }

start_server() {
  : >"$folder/log"
  "$BIN/gameserver" --data "$folder/server" "$@" >"$folder/log" 2>&1 &
  server=$!
  for _ in $(seq 600); do
    address=$(sed -n 's/^gameserver: \(.*\), .* players$/\1/p' "$folder/log")
    [ -z "$address" ] || return 0
    sleep 0.1
  done
  fail "The server doesn't start"
}
