# The campaign follows its rules, and the program `levels` preserves what designers wrote.
set -eu
levels=$BIN/levels
fail() { echo "$1" >&2; exit 1; }

faults=$("$levels" check --rules) || fail "The campaign has faults:
$faults"

# The editor opens and saves all levels without changing them, and levels made of random parts survive being written as text.
said=$("$levels" roundtrip) || fail "$said"

# Everything else is done to a copy of a few levels.
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
mkdir -p "$folder/content/levels/campaign" "$folder/content/texts"
cp content/texts/texts.csv "$folder/content/texts"
cp content/levels/*.csv "$folder/content/levels"
numbers="3 6 10 16 38 48 74 86 141 262 321 633 780 2100"
for number in $numbers; do cp "content/levels/campaign/$number.level" "$folder/content/levels/campaign"; done
cd "$folder"
campaign=content/levels/campaign

# A level that is written as a JSON record and read again is the same, whether its file still exists or not.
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

# A record replaces a level completely, whatever its file contained before.
"$levels" record 3 >record.json
cp "$campaign/48.level" before
"$levels" take 48 record.json
"$levels" record 48 | sed 's/"LevelId":48,/"LevelId":3,/' | cmp - record.json
cp before "$campaign/48.level"

# A record that was handed over unfinished is taken, but its faults are reported.
sed 's/"LevelTasksData":.*,"ChipType/"LevelTasksData":[],"ChipType/' record.json >unfinished.json
"$levels" take 48 unfinished.json | grep -q "48.level: there is no goal" || fail "levels take doesn't report that a goal is missing"
cp before "$campaign/48.level"

# Packs are the same every time, and a faulty level leaves the old ones unchanged.
"$levels" pack packs >/dev/null
"$levels" pack again >/dev/null
diff -r packs again
sed -i 's/^moves.*/moves many/' "$campaign/6.level"
if "$levels" pack packs 2>said; then fail "A faulty level was packed"; fi
[ "$(cat said)" = "$campaign/6.level:3:7: \"many\" is no number from 1 to 999" ] || fail "It said: $(cat said)"
diff -r packs again

# Tuning changes only a level's number of moves, and finds the same number on a single processor.
cp "$OLDPWD/$campaign/6.level" "$campaign/6.level"
sed -i 's/^moves .*/moves     12   \/\/ by hand/' "$campaign/6.level"
cp "$campaign/6.level" before
"$levels" tune 6 --games 60 >said || true
grep -q '^moves     [0-9]*   // by hand$' "$campaign/6.level" || fail "levels tune has removed the comment"
if cmp -s before "$campaign/6.level"; then fail "levels tune hasn't changed the 12 moves of level 6"; fi
diff <(grep -v ^moves before) <(grep -v ^moves "$campaign/6.level")
cp "$campaign/6.level" tuned
cp before "$campaign/6.level"
taskset -c 0 "$levels" tune 6 --games 60 | cmp - said
cmp tuned "$campaign/6.level"
sed -i 's/^goal .*B 40/goal  COLOR   B  900 \/\/ far too many/' "$campaign/6.level"
if "$levels" tune 6 --games 20 >said; then fail "levels tune should fail with a goal of 900 berries: $(cat said)"; fi
grep -q '^goal  COLOR   B  [1-8][0-9]* // far too many$' "$campaign/6.level" || fail "The amount has not changed"
cp before "$campaign/6.level"

# A level with a fault keeps its numbers: other ones wouldn't help.
sed -i '/^goal/d' "$campaign/6.level"
cp "$campaign/6.level" faulty
if "$levels" tune 6 --games 20 >said; then fail "levels tune should fail without a goal"; fi
[ "$(cat said)" = "$campaign/6.level: there is no goal; add one, like goal ICE" ] || fail "It said: $(cat said)"
cmp faulty "$campaign/6.level"
cp before "$campaign/6.level"

# Drafts are the same every time and follow the rules. Levels without the line `draft` aren't changed.
cp -r "$OLDPWD/content/levels/motifs" content/levels
"$levels" draft 901-903 || true                     # it may fail, because some levels need another motif
"$levels" check 901-903 --rules
mkdir drafts
mv "$campaign"/90[123].level drafts
sed '/^draft/d' drafts/902.level >"$campaign/902.level"
taskset -c 0 "$levels" draft 901-903 || true
cmp drafts/901.level "$campaign/901.level"
cmp drafts/903.level "$campaign/903.level"
diff <(grep -v ^draft drafts/902.level) "$campaign/902.level"
if "$levels" draft 902 2>/dev/null; then fail "levels draft doesn't say that 902 is no draft"; fi

# `levels check --rules` reports mistakes in a level. Each row: level, an edit (for sed), the expected message after
# the file's name. Level 500 is this one:
cat >500.level <<'LEVEL'
moves     20
colours   R G B Y O
goal      HOURGLASS 1

board
?         ? ? ? ? ?
HOURGLASS ? ? ? ? ?
?         ? # ? ? ?
?         ? ? ? ? ?
?         ? # ? ? ?

exits
......
......
..#...
......
x.#...
LEVEL
while IFS='|' read -r number edit wanted; do
  if [ "$number" = 500 ]; then cp 500.level "$campaign"; else cp "$OLDPWD/$campaign/$number.level" "$campaign"; fi
  sed -i "$edit" "$campaign/$number.level"
  got=$("$levels" check "$number" --rules | head -1) || true
  [ "$got" = "$campaign/$number.level$wanted" ] || fail "$number, $edit
  wanted: $campaign/$number.level$wanted
  got:    $got"
done <<'ROWS'
48|s/^cover .*//|: the fox needs 8 paws; draw them or add cover FOXMOVE 2..4
48|s/^cover .*/cover FOXMOVE 0.5/|: cover FOXMOVE needs a minimum and a maximum; with a weight it never falls in. Write cover FOXMOVE 2..4
48|s/^\.v\.~~~\.^\.$/.v.~~~.../|:21:15: row 5, cell 8: the road must reach into the fox's target; give this cell a direction that leads off the road
10|/^[x.#]*$/s/x/./g|: ladybugs need an exit; add the map exits
16|s/^colours .*/colours   R G B Y O\ncover ICE 2..3/; s/^turf/jam\n########\n##xx####\n########\n########\n########\n########\n########\n########\n\nturf/|:14:5: row 2, cell 3: turf and jam can't share a cell; remove one of them
500|13s/^./x/; 17s/x/./|:7:1: row 2, cell 1: this ladybug finds no exit; draw one further down
500|s/^exits/teleports\n......\n..a...\n..#...\n...A..\n..#...\n\nexits/|:7:13: row 2, cell 3: pieces would fall through the hole, not into this teleport; add flags BlockingHoles DiagonalFalling
500|s/^exits/ivy\n1.....\n......\n..#...\n......\n..#...\n\nturf\n......\n......\n..#...\n....1.\n..#...\n\nexits/|: ivy would end up on turf; remove one of them
500|s/^exits/ivy\n1.....\n......\n..#...\n......\n..#...\n\nteleports\n......\n.....A\n..#...\na.....\n..#...\n\nexits/|: ivy or webs may close all spawn cells, and pieces would fall through the teleports forever; remove one of them
500|s/^moves.*/&\nspawn BOMB 1..2/|: spawn BOMB would never stop falling in, because it isn't counted; write a weight instead
500|s/^moves.*/&\ncover ICE 1..2/|: cover ICE needs levels from 1 to 5; add levels 1:1
500|6s/^?/COGWHEEL4/|:6:1: row 1, cell 1: COGWHEEL needs a level from 1 to 3, like COGWHEEL1
500|6s/^?/FOX2/|:6:1: row 1, cell 1: FOX has no levels; remove the 2
500|s/^exits/walls 4\n_.....\n......\n..#...\n......\n..#...\n\nexits/|:6:1: row 1, cell 1: a wall breaks after 1 to 3 hits, like walls 1, or never
500|s/^moves.*/&\nspawn BOX_EMPTY 1 levels 1:1/|: spawn BOX_EMPTY would fall in without a colour; draw the boxes, or put them into sacks
500|6s/^?/SURPRIZE:?/; s/^moves.*/&\nsack COGWHEEL 1..2 levels 1:1/|: the sacks are empty; add a line like sack BOMB 1
500|6s/^?/SURPRIZE:?/; s/^moves.*/&\nsack BOMB 1\nsack ICE 1..2/|: sack ICE needs levels from 1 to 5; add levels 1:1
500|s/^exits/turf\n......\n......\n..1...\n......\n..#...\n\nexits/|:8:13: row 3, cell 3: turf in a hole; remove it (in the editor: click twice with "Eraser")
500|s/^exits/walls\n......\n......\n..#...\n_.....\n+.#...\n\nexits/|:7:1: row 2, cell 1: this ladybug finds no exit; draw one further down
500|s/^colours.*//|: nothing falls in; add a line like colours R G B Y O
500|s/^goal.*/goal COLOR R 9/; 6,10s/$/ ? ? ? ? ? ? ?/; /^exits/,$d|: the board is 13 x 5; make it at most 12 x 9
500|s/^moves.*/&\nseed 7/|: a seed makes every try the same game; only lessons may have one
3|s/^goal .*B 40/goal      COLOR P 40/|: PINK pieces don't fall in, and only 0 are drawn; the goal needs 40
6|9s/^?/COGWHEEL1/|: COGWHEEL comes before its lesson, which is level 321
3|s/swap 1,7 2,7/swap 0,0 1,0/|:8: step 1 ("swap 0,0 1,0") works in 0 of 1 games with 0 boosters
ROWS

# `levels check` lets bots play, and reports dull levels. Each row: the first lines of level 500 after "moves", its board if that
# matters, the expected message.
while IFS='|' read -r lines board wanted; do
  printf 'moves 20\n%b\n\nboard\n%b' "$lines" "${board:-$(printf '? ? ? ? ? ? ? ?\\n%.0s' 1 2 3 4 5 6 7 8)}" >"$campaign/500.level"
  "$levels" check 500 --games 100 >said || true
  grep -qxE "$campaign/500.level: $wanted" said || fail "$lines
  wanted: $wanted
  said:   $(cat said)"
done <<'ROWS'
colours R G B Y O\ngoal COLOR B 900||100 % of the skilled bot's games aren't over after 80 moves
colours R G B Y O\ngoal BONUS LIGHTNING 2||[0-9]+ moves in a row bring no goal nearer
colours R G B Y O\ngoal COLOR R 10\ngoal COLOR B 50||the goal COLOR R is reached long before the others, so it hardly matters
colours R G B Y O E\ngoal COLOR R 10|? ? ? ? ? ?\n? ? ? ? ? ?\n? ? ? ? ? ?\n? ? ? ? ? ?\n? ? ? ? ? ?\n|only [3-7]\.[0-9] moves are possible at a time; give the pieces more room
colours R G B Y O E\ngoal COLOR R 10|? ? ? ? ? ?\n? ? ? ? ? ?\n? ? ? ? ? ?\n? ? ? ? ? ?\n? ? ? ? ? ?\n|[0-9]+ reshuffles in 100 games; give it more room or fewer colours
colours R G B Y\ngoal COLOR R 40\nsign x ?+BOX1:R|x x x x x x x\n? ? ? ? ? ? ?\n? ? ? ? ? ? ?\n? ? ? ? ? ? ?\n? ? ? ? ? ? ?\n? ? ? ? ? ? ?\n|[0-9]+ of 200 games can't go on: no move is left, and no reshuffle finds one; open the entrances
colours R G B Y O\ngoal SPIDERWEB\nsign s SPIDERWEB_METAL_1_TYPE|? ? ? ? ? ? ?\n? ? ? ? ? ? ?\n? ? ? ? ? ? ?\ns ? ? ? ? ? s\n? ? ? ? ? ? ?\n? ? ? ? ? ? ?\ns ? ? ? ? ? s\n|[0-9]+ of [0-9]+ lost games need more than twice the moves; players would give up
colours R G B Y O\ngoal COLOR B 10||the skilled bot wins [0-9]+ %, the casual one [0-9]+ %: luck decides here
colours R G B Y O\ngoal AMBER\nsign a ?+GLASS1\nsign b BOMB\nsign h LINE_H|? ? ? ? ? ? ? ?\n? ? ? ? ? ? ? ?\n? ? ? ? ? ? ? ?\n? ? ? ? ? ? ? ?\n? ? ? ? ? ? ? ?\na a a b h a a a\n? ? ? ? ? ? ? ?\n|the skilled bot needs at most 3 moves in [0-9]+ % of its games: one blast hits everything
ROWS
cp "$campaign/500.level" "$campaign/501.level"
"$levels" check 501 --rules | grep -q "outline and goals are the same as in level 500; change one of them" ||
  fail "levels check hasn't noticed two levels with the same outline and goals"

# `levels tune` also says how hard the level is beside its neighbours, and what is wrong with it.
"$levels" tune 500 --games 20 >said || true
for line in "500: .*, casual [0-9]* %" "501: 20 moves, casual [0-9]* %" "$campaign/500.level: its idea is missing"; do
  grep -q "^$line" said || fail "levels tune doesn't say \"$line\": $(cat said)"
done
