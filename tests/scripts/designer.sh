# A level designer's day with the level server, which fails in every way it can.
set -eu
. tests/gameserver/start.sh
start_server
"$BIN/way" designer --server "$address" || fail "The playthrough failed"
grep -q '^level 48 v1: draft of designer$' "$folder/log" || fail "The draft didn't arrive"
grep -q '^plays of designer: 3 new, 3 in all, 1 won$' "$folder/log" || fail "The test plays didn't arrive"

# A draft is a level record that `levels take` can read.
mkdir -p "$folder/content/levels/campaign"
cp content/levels/campaign/48.level "$folder/content/levels/campaign"
(cd "$folder" && "$BIN/levels" take 48 "$folder"/server/levels/levels/48-v1-designer.json)
grep -q "^lesson    swap 2,3 2,2" "$folder/content/levels/campaign/48.level" || fail "levels take has removed the lesson"
if cmp -s content/levels/campaign/48.level "$folder/content/levels/campaign/48.level"; then fail "levels take has changed nothing"; fi
