# The check of the game's tables: its message to a designer, and how many wins the towns take.
set -eu
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT

summary=$("$BIN/player" tables content/tables --economy | tail -1)
read -r wins _ _ _ _ hardest _ <<<"$summary"
if [ "$wins" -lt 1600 ] || [ "$wins" -gt 2000 ] || [ "$hardest" -gt 18 ]; then
  echo "The towns should take 1600 to 2000 wins, and no step more than 18: $summary"
  exit 1
fi

mkdir "$folder/tables"
cp content/tables/* "$folder/tables"
sed -i 's/^4,\(.*\),-,-,-,-,-$/4,building.admin.title,2,material13,material14,material15,material5=1,material27=3,-,-,-,-,-/' "$folder/tables/buildings.csv"
if output=$("$BIN/player" tables "$folder/tables"); then
  echo "A faulty table was accepted"
  exit 1
fi
test "$output" = "$folder/tables/buildings.csv:6: step2: material27 comes from building 8, not restored yet"
