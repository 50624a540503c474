# Plays a season of competitions with a game server, which checks every save.
set -eu
. tests/helpers/gameserver.sh
start_server
"$BIN/way" competitions --server "$address" || fail "The playthrough failed"
kill $server
wait $server || fail "The server's copy of the player differs from the game's"
