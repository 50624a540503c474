#!/usr/bin/env bash
# ./run --web [OPTION…]        builds the game for browsers, serves it on this machine and prints its address; the game gets the options
# ./run --web FOLDER           writes the finished page to FOLDER, for any web server
# ./run --web --check          builds the page and plays it in Chromium, as ./test does
# ./run --web --check WAY…     plays these playthroughs of tests/scenarios in Chromium, and saves screenshots in shots/web
# ./run --web --build          builds what --check plays, without playing it
# ./run --web --built [WORDS]  checks what --build has built, or only the behaviour whose name contains these words
# ./run --web --fetch          downloads what the build needs
set -u
case "${1:-}" in -h | --help) sed '1d; /^#/!Q; s/^# \?//' "$0"; exit ;; esac
. "$(dirname "${BASH_SOURCE[0]}")/../setup.sh"
sdk=$CACHE/web-sdk check=$CACHE/web-check pictures=art

# Ends the script and says why there is no page. Removes an earlier page, so that it isn't tested instead. To ctest, 77 means
# "skipped".
cannot() {
  rm -f "$ROOT"/build-web/bin/played.*
  echo "There is no page for browsers: $1"
  exit 77
}

# Downloads, once, what the page needs in addition to the desktop build. Without a network it can't be built.
fetch() {
  local isChecked=false
  case "${1:-}" in --fetch | --build | --check) isChecked=true ;; esac
  PACKAGES="$PACKAGES dpkg-dev"
  # Only the check needs Chromium. Ubuntu doesn't have this package, but can build the page without it.
  $isChecked && PACKAGES="$PACKAGES chromium"
  (prepare) || cannot "packages are missing"
  exec 9>"$CACHE/lock"; flock 9
  [ -e "$sdk/env" ] || echo "Downloading, once: the compiler for browsers and the sources of its libraries"
  said=$(bash "$ROOT/tools/web/setup.sh" "$sdk" 2>&1) || cannot "its compiler can't be downloaded: $(tail -n 1 <<<"$said")"
  if $isChecked && ! cmp -s "$ROOT/tests/web/package-lock.json" "$check/package-lock.json"; then
    rm -rf "$check" && mkdir -p "$check.new" && cp "$ROOT"/tests/web/package*.json "$check.new"
    (cd "$check.new" && npm ci --no-audit --no-fund --ignore-scripts >/dev/null 2>&1) || cannot "npm's packages are missing"
    mv "$check.new" "$check"
  fi
  exec 9>&-
}
build_page() {
  . "$sdk/env"
  export PATH=$emscripten:$PATH WEB_SDK=$sdk CMAKE_TOOLCHAIN_FILE=$emscripten/cmake/Modules/Platform/Emscripten.cmake
  BUILD=$ROOT/build-web CONFIGURE=-DWEB=ON
  renew() { :; }                                  # not needed: the page uses none of the system's libraries
  [ "$BUILD/build.ninja" -nt "$sdk/env" ] || rm -rf "$BUILD"      # deletes a build that used other libraries
  build "$@" tables $pictures
}
use_page() {                                       # the command that makes the page of program $1 in folder $2
  page=(/usr/bin/python3 "$ROOT/tools/web/make-page.py" "$ROOT/build-web/bin/$1" "$sdk" "$ROOT/build-web/content" "$ROOT/content" "$CACHE/$pictures" --out "$2")
}
make_page() { use_page "$1" "$2"; "${page[@]}" "${@:3}" || exit 1; }
make_pages() {                                    # the page for players, and one with a scripted player
  make_page cloverbay "$ROOT/build-web/page"
  make_page played "$ROOT/build-web/played"
}
in_chromium() { exec node "$ROOT/tests/web/$1.js" "${*:2}" "$check/node_modules" "$ROOT/build-web" "${page[@]}"; }

# Refuses options that the game doesn't have, before the long build. The page would only ignore them.
check_options() {
  local option
  for option; do
    [ "$option" != --help ] || exec "$ROOT/run" --help
    [[ $option != -* ]] || grep -qF "    {\"$option\"," "$ROOT/src/app/main/main.cpp" && continue
    echo "There is no option $option. ./run --help lists all options." >&2
    exit 2
  done
}

headless
if [ "${1:-}" = --built ]; then
  [ -e "$ROOT/build-web/bin/played.wasm" ] || cannot "it hasn't been built"
  use_page played "$ROOT/build-web/played"
  in_chromium check "${@:2}"
fi
case "${1:-}" in --fetch | --check | --build) ;; *) check_options "$@" ;; esac
fetch "$@"
case "${*:-}" in
  --fetch) ;;
  --check\ *)
    build_page ways
    make_page ways "$ROOT/build-web/ways"
    in_chromium play "${@:2}" ;;
  --build | --check)
    build_page cloverbay played board
    make_pages
    [ "$1" = --build ] || in_chromium check ;;
  "" | --*)
    BUILD=$ROOT/build-web announce "Building the game for browsers" 15
    # The first start doesn't wait for the finished pictures. They are drawn while the page is played, and the next start shows them.
    [ -e "$CACHE/art/made-from" ] || { pictures=draft-art; export LATER="flock '$ROOT/build-web/lock' ninja -C '$ROOT/build-web' art"; }
    build_page preview
    make_page preview "$ROOT/build-web/page"
    exec node "$ROOT/tools/web/serve.js" "$ROOT/build-web/page" "$(node -p 'JSON.stringify(process.argv.slice(1))' -- "$@")" "${page[@]}" ;;
  *)
    # These check the texts, the settings, the levels, the tables and the events.
    build check-texts.program level-packs tables-checked calendar-checked
    said=$("$BUILD/bin/check-texts") || { printf '%s\n' "$said" "Nothing was written to $1." >&2; exit 1; }
    make_page cloverbay "$1" --check                     # now, not after the long build
    build_page cloverbay
    make_page cloverbay "$1" --all ;;
esac
