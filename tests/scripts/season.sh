# The season of competitions again, among the players of a game server that trusts no save.
set -eu
. tests/gameserver/start.sh
start_server
"$BIN/way" competitions --server "$address" || fail "The season went wrong"
kill $server
wait $server || fail "The states differed"
