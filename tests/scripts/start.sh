# A wrong option ends the game with one sentence.
# Two games can't use the same player: the second one says why and exits. Each start has its own random numbers. A scene opens without a
# player. A game whose terminal is closed shuts down properly, even if the reader of its output is gone by then.
set -eu
folder=$(mktemp -d)
trap 'end; rm -r "$folder"' EXIT
begin() {                                   # begin PLAYER: starts the game, and waits for the first save
  env --default-signal=HUP,PIPE "$BIN/cloverbay" --data "$folder/$1" 2>/dev/null &
  game=$!
  until [ -e "$folder/$1/PlayerProgress" ]; do kill -0 $game; sleep 0.1; done
}
end() { kill $game 2>/dev/null || true; wait $game 2>/dev/null || true; }

while IFS='|' read -r options wanted answer; do
  status=0; said=$("$BIN/cloverbay" $options 2>&1) || status=$?
  [ $status = "$wanted" ] && [[ $said = *"$answer"* ]] || { echo "With $options it ended with $status: $said"; exit 1; }
done <<'OPTIONS'
--help|0|--editor    [LEVEL]
-h|0|--editor    [LEVEL]
--develper|2|There is no option --develper. cloverbay --help
--developer 212|2|There is no option 212.
--data|2|--data needs an argument: FOLDER.
--store --developer|2|--store needs an argument: STORE.
OPTIONS

# Only builds from a build server have BuildInfo.txt. They ignore --scene.
if [ ! -e "${BIN%bin}content/BuildInfo.txt" ]; then
  status=0; said=$("$BIN/cloverbay" --data "$folder/scene" --scene Nowhere 2>&1) || status=$?
  [ $status = 1 ] && grep -q 'no scene "Nowhere"' <<<"$said" || { echo "An unknown scene ended with status $status: $said"; exit 1; }
  said=$(timeout --preserve-status 3 "$BIN/cloverbay" --data "$folder/scene" --scene Expedition 2>&1)      # timeout closes it after 3 s
  ! grep -i error <<<"$said" && [ ! -e "$folder/scene/PlayerProgress" ] || { echo "The scene said: $said"; exit 1; }
fi

begin 1
status=0; said=$("$BIN/cloverbay" --data "$folder/1" 2>&1) || status=$?
[ $status = 1 ] || { echo "The second game ended with status $status, not 1"; exit 1; }
echo "$said" | grep -q "is in use by another program" || { echo "It said: $said"; exit 1; }

kill -PIPE $game; kill -HUP $game; wait $game || { echo "After its terminal was closed, the game ended with status $?"; exit 1; }

cohort() { "$BIN/player" show "$folder/$1/PlayerProgress" | grep '"cohort"'; }
for player in {2..30}; do                   # among 30 new players, both halves of the A/B test must appear
  end; begin $player
  [ "$(cohort $player)" = "$(cohort 1)" ] || exit 0
done
echo "All new players are in the same half: $(cohort 1)"; exit 1
