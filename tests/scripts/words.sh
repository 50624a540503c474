# ./test WORD builds and runs the tests that people mean by it, whether the word is a folder, a file, a script or a part of a test's name.
# Here, the programs that would do it only print their arguments.
set -eu
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
mkdir "$folder/tools"
cp test "$folder"
printf '#!/bin/bash\nshift 7; echo "$*"\n' >"$folder/ctest"     # without the options that are always the same
printf '#!/bin/bash\necho "node $*"; exit 1\n' >"$folder/node"
chmod +x "$folder/ctest" "$folder/node"
cat >"$folder/tools/setup.sh" <<X
ROOT='$PWD' BUILD='$folder' PATH='$folder:$PATH'
prepare() { :; }
headless() { :; }
build() { echo "\$*"; }
X
while IFS=';' read -r word built selected; do
  printed=$("$folder/test" "$word" 2>&1 | sed 's/ *$//')
  [ "$printed" = "$built${selected:+$'\n'$selected}" ] || { echo "./test '$word' printed: $printed"; exit 1; }
done <<'X'
Sanitize;all
Shop;tests-of-shop;-R ^(shop):
board;tests-of-match3;-R ^(match3):
src/match3/board/;tests-of-match3;-R ^(match3):
./src/ui/events;tests-of-ui;-R ^(ui):
src/shop/BankPopup.cpp;tests-of-shop;-R ^(shop):
rewards;tests-of-player tests-of-ui;-R ^(player|ui):
src/engine/web;node tests/web/check.js
FireworksTest;tests-of-match3;-L ^(tests/match3/FireworksTest.cpp)$
tests/match3/FireworksTest.cpp;tests-of-match3;-L ^(tests/match3/FireworksTest.cpp)$
tools/levels/Tune.cpp;levels.program;-L ^(tests/scripts/levels.sh)$
shot;shot.program;-L ^(tests/scripts/shot.sh)$
offers.sh;gameserver.program way.program;-L ^(tests/scripts/offers.sh)$
tests/scenarios/offers.cpp;kill.program way.program;-L ^(tests/scenarios/offers.cpp)$
tour, 960x1080;kill.program way.program;-R [tT][oO][uU][rR], 960[xX]1080 -E ^web:
"got it";tests-of-app;-R "[gG][oO][tT] [iI][tT]" -E ^web:
tests/helpers;No test matches tests/helpers. ./test --help explains which names it accepts.
C++ (;No test matches C++ (. ./test --help explains which names it accepts.
X
[ -d "$folder/build-sanitize" ] || { echo "./test Sanitize doesn't use the sanitizers"; exit 1; }
