# Two games can't play one player: the second one says why, and ends. Each start has luck of its own. A scene opens without any player.
# A game whose terminal is closed takes its leave, also when whoever read its words is gone first.
set -eu
export SDL_VIDEODRIVER=offscreen SDL_RENDER_DRIVER=opengles2 SDL_AUDIODRIVER=dummy XDG_RUNTIME_DIR=/tmp LIBGL_ALWAYS_SOFTWARE=1
folder=$(mktemp -d)
trap 'end; rm -r "$folder"' EXIT
begin() {                                   # PLAYER; until the first save is there
  env --default-signal=HUP,PIPE "$BIN/cloverbay" --data "$folder/$1" 2>/dev/null &
  game=$!
  until [ -e "$folder/$1/PlayerProgress" ]; do kill -0 $game; sleep 0.1; done
}
end() { kill $game 2>/dev/null || true; wait $game 2>/dev/null || true; }

if [ ! -e "${BIN%bin}content/BuildInfo.txt" ]; then         # a build that a build server has named opens none
  status=0; said=$("$BIN/cloverbay" --data "$folder/scene" --scene Nowhere 2>&1) || status=$?
  [ $status = 1 ] && grep -q 'no scene "Nowhere"' <<<"$said" || { echo "Nowhere ended with $status: $said"; exit 1; }
  said=$(timeout --preserve-status 3 "$BIN/cloverbay" --data "$folder/scene" --scene Expedition 2>&1)      # until it is closed
  ! grep -i error <<<"$said" && [ ! -e "$folder/scene/PlayerProgress" ] || { echo "The scene said: $said"; exit 1; }
fi

begin 1
status=0; said=$("$BIN/cloverbay" --data "$folder/1" 2>&1) || status=$?
[ $status = 1 ] || { echo "It ended with $status"; exit 1; }
echo "$said" | grep -q "is in use by another program" || { echo "It said: $said"; exit 1; }

kill -PIPE $game; kill -HUP $game; wait $game || { echo "Without its terminal it ended with $?"; exit 1; }

cohort() { "$BIN/player" show "$folder/$1/PlayerProgress" | grep '"cohort"'; }
for player in {2..30}; do                   # each is in one half of the test or in the other
  end; begin $player
  [ "$(cohort $player)" = "$(cohort 1)" ] || exit 0
done
echo "All new players are in the same half: $(cohort 1)"; exit 1
