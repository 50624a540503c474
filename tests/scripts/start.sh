# Two games can't play one player: the second one says why, and ends.
set -eu
export SDL_VIDEODRIVER=offscreen SDL_RENDER_DRIVER=opengles2 SDL_AUDIODRIVER=dummy XDG_RUNTIME_DIR=/tmp LIBGL_ALWAYS_SOFTWARE=1
folder=$(mktemp -d)
"$BIN/cloverbay" --data "$folder" 2>/dev/null &
first=$!
trap 'kill $first 2>/dev/null || true; wait $first 2>/dev/null || true; rm -r "$folder"' EXIT
until [ -e "$folder/PlayerProgress" ]; do kill -0 $first; sleep 0.1; done

status=0; said=$("$BIN/cloverbay" --data "$folder" 2>&1) || status=$?
[ $status = 1 ] || { echo "It ended with $status"; exit 1; }
echo "$said" | grep -q "is in use by another program" || { echo "It said: $said"; exit 1; }
