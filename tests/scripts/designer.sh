# A level designer's day with the level server, which fails in every way it can.
set -eu
. tests/helpers/gameserver.sh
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

# In a browser, the editor reaches the level server through the server of its page: 401 is the level server's answer to a wrong password.
mkdir "$folder/page"
echo '<script id="options">[]</script>' >"$folder/page/index.html"
exec 3< <(PORT=0 exec node tools/web/serve.js "$folder/page" "[\"--server\",\"$address\"]" 2>&1)
page=$!
read -r there <&3
status=$(node -e "fetch('${there}auth', {method: 'POST', body: '{}'}).then(reply => console.log(reply.status))")
kill $page
[ $status = 401 ] || fail "The page's server replied with $status"
