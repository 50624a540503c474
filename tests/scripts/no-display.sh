# Without a display, ./run serves the web page and passes on its options. Wrong ones are refused before the page is built. --help builds
# nothing.
set -eu
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
mkdir -p "$folder"/{tools/web,src/app/main}
cp run test CMakeLists.txt "$folder"
cp src/app/main/main.cpp "$folder/src/app/main"
echo 'echo "page with $*"' >"$folder/tools/web/run.sh"
chmod +x "$folder/tools/web/run.sh"
printed=$(env -u DISPLAY -u WAYLAND_DISPLAY -u SDL_VIDEODRIVER "$folder/run" --editor 212)
[[ $printed = *"page with --editor 212" ]] || { echo "./run printed: $printed"; exit 1; }

for call in "run --help:--editor [LEVEL]" "test -h:./test sanitize"; do
  printed=$("$folder"/${call%%:*})
  [[ $printed = *"${call#*:}"* ]] || { echo "./${call%%:*} printed: $printed"; exit 1; }
done
[[ $("$folder/run" web 2>&1) = *"./run --web?" ]] || { echo "./run web doesn't suggest --web"; exit 1; }
[ ! -e "$folder/.cache" ] || { echo "--help has prepared a build"; exit 1; }

status=0; printed=$(tools/web/run.sh --editor 212 --develper 2>&1) || status=$?
[ $status = 2 ] && [[ $printed = "There is no option --develper."* ]] || { echo "It ended with $status: $printed"; exit 1; }
