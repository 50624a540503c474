# The campaign keeps its rules, and the program `levels` keeps what designers wrote.
set -eu
levels=$BIN/levels
fail() { echo "$1" >&2; exit 1; }

faults=$("$levels" check --rules) || fail "The campaign has faults:
$faults"

# Everything else happens to a copy of a few levels.
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
mkdir -p "$folder/content/levels/campaign" "$folder/content/texts"
cp content/texts/texts.csv "$folder/content/texts"
cp content/levels/*.csv "$folder/content/levels"
numbers="3 6 10 16 38 48 74 86 141 262 321 633 780 2100"
for number in $numbers; do cp "content/levels/campaign/$number.level" "$folder/content/levels/campaign"; done
cd "$folder"
campaign=content/levels/campaign

# A record comes back as the same level, into its own file and into a new one.
for number in $numbers; do
  "$levels" record "$number" >record.json
  cp "$campaign/$number.level" before
  "$levels" take "$number" record.json
  cmp before "$campaign/$number.level"
  rm "$campaign/$number.level"
  "$levels" take "$number" record.json
  "$levels" record "$number" | cmp - record.json
  cp before "$campaign/$number.level"
done

# Packs are the same every time, and a faulty level leaves them alone.
"$levels" pack packs >/dev/null
"$levels" pack again >/dev/null
diff -r packs again
sed -i 's/^moves.*/moves many/' "$campaign/6.level"
if "$levels" pack packs 2>said; then fail "A faulty level was packed"; fi
[ "$(cat said)" = "$campaign/6.level:3:7: \"many\" is no number from 1 to 999" ] || fail "It said: $(cat said)"
diff -r packs again

# Tuning touches nothing but the numbers, and counts the same on one processor.
cp "$OLDPWD/$campaign/6.level" "$campaign/6.level"
sed -i 's/^moves .*/moves     12   \/\/ by hand/' "$campaign/6.level"
cp "$campaign/6.level" before
"$levels" tune 6 --games 60 >said || true
grep -q '^moves     [0-9]*   // by hand$' "$campaign/6.level" || fail "The comment is gone"
if cmp -s before "$campaign/6.level"; then fail "12 moves were left to level 6"; fi
diff <(grep -v ^moves before) <(grep -v ^moves "$campaign/6.level")
cp "$campaign/6.level" tuned
cp before "$campaign/6.level"
taskset -c 0 "$levels" tune 6 --games 60 | cmp - said
cmp tuned "$campaign/6.level"

# What a rule says, and where. Each row: level, an edit, the line.
while IFS='|' read -r number edit wanted; do
  cp "$OLDPWD/$campaign/$number.level" "$campaign/$number.level"
  sed -i "$edit" "$campaign/$number.level"
  got=$("$levels" check "$number" --rules | head -1) || true
  [ "$got" = "$campaign/$number.level$wanted" ] || fail "$number, $edit
  wanted: $campaign/$number.level$wanted
  got:    $got"
done <<'ROWS'
48|s/^cover .*//|: the fox needs 6 paws; draw them or add cover FOXMOVE 2..4
10|/^[x.#]*$/s/x/./g|: ladybugs need an exit; add the map exits
16|s/^colours .*/colours   R G B Y O\ncover ICE 2..3/; s/^turf/jam\n########\n##xx####\n########\n########\n########\n########\n########\n########\n\nturf/|:15:5: turf and jam share a cell; take one of them away
3|s/^goal .*B 40/goal      COLOR P 40/|: PINK pieces don't fall in, and 0 are drawn; 40 are wanted
3|s/swap 1,7 2,7/swap 0,0 1,0/|: step 1 ("swap 0,0 1,0") works in 0 of 1 games with 0 boosters
ROWS
