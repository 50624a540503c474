# Without a display, ./run serves the web page and passes on its options.
set -eu
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
mkdir -p "$folder/tools/web"
cp run "$folder"
echo 'echo "page with $*"' >"$folder/tools/web/run.sh"
chmod +x "$folder/tools/web/run.sh"
printed=$(env -u DISPLAY -u WAYLAND_DISPLAY -u SDL_VIDEODRIVER "$folder/run" --editor 212)
[[ $printed = *"page with --editor 212" ]] || { echo "./run printed: $printed"; exit 1; }
