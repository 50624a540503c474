# Plays the season of competitions on a game server, which trusts no save.
set -eu
. tests/gameserver/start.sh
start_server
"$BIN/way" competitions --server "$address" || fail "The season went wrong"
kill $server
wait $server || fail "The states differed"
