#!/usr/bin/env bash
# ./run --web [OPTION…]        builds the page for browsers, serves it to this machine and prints its address; the options are the game's
# ./run --web FOLDER           writes the finished page there, for any web server to hand out
# ./run --web --check [WAY…]   plays it in Chromium, as ./test does; or ways of tests/scenarios, with pictures in shots/web
# ./run --web --build          builds what --check plays, and --built plays it; --fetch only gets what it is built with
set -u
. "$(dirname "${BASH_SOURCE[0]}")/../setup.sh"
sdk=$CACHE/web-sdk check=$CACHE/web-check native=$BUILD
cannot() {                                        # 77 is ctest's word for "skipped"; an earlier page isn't tested in its place
  rm -f "$ROOT"/build-web/bin/played.*
  echo "The page for browsers can't be built here: $1"
  exit 77
}

# What it needs beside the desktop's build is fetched once. Without a network there is no page.
fetch() {
  PACKAGES="$PACKAGES dpkg-dev"
  case "${1:-}" in --fetch | --build | --check) PACKAGES="$PACKAGES chromium" ;; esac         # Ubuntu has no such package
  (prepare) || cannot "packages are missing"
  exec 9>"$CACHE/lock"; flock 9
  said=$("$ROOT/tools/web/setup.sh" "$sdk" 2>&1) || cannot "its compiler can't be fetched: $(tail -n 1 <<<"$said")"
  if ! cmp -s "$ROOT/tests/web/package-lock.json" "$check/package-lock.json"; then
    rm -rf "$check" && mkdir -p "$check.new" && cp "$ROOT"/tests/web/package*.json "$check.new"
    (cd "$check.new" && npm ci --no-audit --no-fund --ignore-scripts >/dev/null 2>&1) || cannot "npm's packages are missing"
    mv "$check.new" "$check"
  fi
  exec 9>&-
}
build_page() {                                    # what it holds is made by the desktop's tools
  build tables level-packs art
  . "$sdk/env"
  export PATH=$emscripten:$PATH WEB_SDK=$sdk CMAKE_TOOLCHAIN_FILE=$emscripten/cmake/Modules/Platform/Emscripten.cmake
  BUILD=$ROOT/build-web CONFIGURE=-DWEB=ON
  renew() { :; }                                  # the page stands on none of the system's libraries
  [ "$BUILD/build.ninja" -nt "$sdk/env" ] || rm -rf "$BUILD"      # built with other libraries
  build "$@"
}
make_page() {
  page=(/usr/bin/python3 "$ROOT/tools/web/make-page.py" "$ROOT/build-web/bin/$1" "$sdk" "$native/content" "$ROOT/content" "$CACHE/art" --out "$2")
  "${page[@]}" "${@:3}" || exit 1
}
make_pages() {                                    # the players' own, and one with a scripted player in it
  make_page cloverbay "$ROOT/build-web/page"
  make_page played "$ROOT/build-web/played"
}
play() { exec node "$ROOT/tests/web/check.js" "$check/node_modules" "$ROOT/build-web" "$*" "${page[@]}"; }

headless
if [ "${1:-}" = --built ]; then
  [ -e "$ROOT/build-web/bin/played.wasm" ] || cannot "it hasn't been"
  make_pages
  play
fi
fetch "$@"
case "${*:-}" in
  --fetch) ;;
  --check\ *)
    build_page ways
    make_page ways "$ROOT/build-web/ways"
    play "${@:2}" ;;
  --build | --check)
    build_page cloverbay played board
    make_pages
    [ "$1" = --build ] || play ;;
  "" | --*)
    build_page cloverbay
    make_page cloverbay "$ROOT/build-web/page"
    exec node "$ROOT/tools/web/serve.js" "$ROOT/build-web/page" "$(node -p 'JSON.stringify(process.argv.slice(1))' -- "$@")" "${page[@]}" ;;
  *)
    build_page cloverbay
    make_page cloverbay "$1" --all ;;
esac
