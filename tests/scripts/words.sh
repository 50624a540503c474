# ./test WORD builds the programs with the right tests, whether the word is a folder, a file, a script or a part of a test's name.
set -eu
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
mkdir "$folder/tools"
cp test "$folder"
ln -s "$(command -v true)" "$folder/ctest"
cat >"$folder/tools/setup.sh" <<X
ROOT='$PWD' BUILD='$folder' PATH='$folder:$PATH'
prepare() { :; }
headless() { :; }
build() { echo "\$*"; }
X
while IFS='|' read -r word expected; do
  built=$("$folder/test" "$word" 2>&1 | head -n 1)
  [ "$built" = "$expected" ] || { echo "./test '$word' built \"$built\" instead of \"$expected\""; exit 1; }
done <<'X'
shop/|tests-of-shop
board|tests-of-match3
src/match3/board/|tests-of-match3
src/ui/events|tests-of-ui
FireworksTest|tests-of-match3
tests/match3/FireworksTest.cpp|tests-of-match3
shot|shot.program
tests/scripts/shot.sh|shot.program
tests/scenarios/competitions.cpp|way.program kill.program
taps "got it"|tests-of-app
C++ (|No test matches C++ (. ./test --help explains which names it accepts.
X
