# After an update of the system, everything is compiled from scratch, once. Saved players in the build folder are kept.
set -eu
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
begin() { mkdir -p "$folder"/{CMakeFiles,server} && BUILD=$folder bash -c '. tools/setup.sh && renew'; }
echo "clang 18" >"$folder/system"
begin
[ ! -e "$folder/CMakeFiles" ] && [ -e "$folder/server" ] ||
  { echo "After an update, the build folder should have only the saved players, not $(ls "$folder")"; exit 1; }
TZ=JST-9 begin
[ -e "$folder/CMakeFiles" ] || { echo "Everything is compiled again, although there was no update"; exit 1; }
