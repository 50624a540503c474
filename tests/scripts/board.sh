# The program `board` shows, plays and measures levels, and reports a fault in one line that says where it is.
set -e
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
cd "$folder"
cat > 1.level <<'LEVEL'
moves 5
colours R G B
goal  COLOR R 3
board
R G R
B R B
LEVEL
printf 'swap 1,0 1,1\n' > win.moves

"$BIN/board" play 1.level win.moves > out
grep -q '^1 @.* swap 1,0 1,1: a move$' out
grep -q '^result PlayerWin moves 1 left 4 coins ' out
grep -qE '^hash [0-9a-f]{16}$' out
grep -qx 'goal COLOR R 0' out
"$BIN/board" play 1.level win.moves | cmp - out || { echo "the same game ended differently the second time"; exit 1; }
"$BIN/board" bot 1.level --games 3 | grep -q '^games 3 wins 3$'
"$BIN/board" play 1.level /dev/null | grep -q '^result GameOn moves 0 left 5 coins 0$'
printf 'moves 5\ncolours R G B\ngoal TILE\nboard\nR G R\nB R B\n\nturf\n121\n.1.\n' > turf.level
"$BIN/board" play turf.level win.moves > out
[ "$(grep -A2 '^goal' out)" = "$(printf 'goal TILE 2\n.1.\n.1.')" ] ||
  { echo "a match should take one layer of turf from each of its cells, but:"; cat out; exit 1; }
"$BIN/board" cheats 100 | grep -qx '100 levels, 20000 cheats, 0 boards stuck'

# Prints a level in the JSON format, which allows names and numbers for the kinds of pieces and goals.
record() {
  printf '{"FieldValues":[[1],[1],[1]],"TypePattern":[[{"Type":"RED","Color":-1}],[null],[null]],"ModifierPattern":[[[{"Type":%s,"Level":1,"Color":-1}]],[[]],[[]]],
    "LevelTasksData":[{"Type":%s,"Parameters":[{"Key":"amount","Value":"3"},{"Key":"bonusType","Value":"%s"}]}],"MovesCount":5,"HardnessType":%s,
    "ChipTypeSpawnBalance":[{"Id":"BLUE","BalanceType":%s,"Val1":1,"Val2":0,"LevelByWeight":[]}],"ChipModifierSpawnBalance":[]}' "$@"
}
record 20 4 102 1 0 > numbers.json
record '"ICE"' '"REMOVE_BONUS"' LINE_V '"HARD"' '"Weights"' > names.json
"$BIN/board" show numbers.json > out
grep -q '^R+ICE1 B B$' out
"$BIN/board" show names.json | cmp - out

fails() {                                   # fails LINE ARGUMENT…: `board ARGUMENT…` must fail and print LINE
  local line=$1; shift
  if "$BIN/board" "$@" > out 2> err; then echo "board $* should fail"; exit 1; elif [ $? -ne 1 ]; then echo "board $* crashed"; exit 1; fi
  [ "$(cat err)" = "$line" ] || { printf 'board %s\nsaid:     %s\nexpected: %s\n' "$*" "$(cat err)" "$line"; exit 1; }
}
printf 'swap 1,0 1,1\njump 1,1\n' > bad.moves
fails 'bad.moves:2: "jump" is unknown; entries are swap double tap hammer pick hand booster' play 1.level bad.moves
fails "none.level: can't be read, there is no such file" show none.level
fails 'The campaign has no level 9999' show 9999
"$BIN/board" show 1 | grep -q '^swaps [1-9]'
sed 's/R G R/R G X/' 1.level > bad.level
fails 'bad.level:5:5: row 1, cell 3: "X" is no piece; docs/levels.md lists them' show bad.level
printf '{"FieldValues":[[1,1],[1]],"TypePattern":[],"ModifierPattern":[]}' > bad.json
fails 'bad.json: FieldValues[1]: 1 rows, the board has 2' show bad.json
head -c 40 bad.json > half.json
if "$BIN/board" show half.json 2> err; then exit 1; fi
[ "$(wc -l < err)" = 1 ] && grep -q '^half.json:' err
