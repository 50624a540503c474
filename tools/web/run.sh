#!/usr/bin/env bash
# ./run --web [PORT]     builds the page for browsers, serves it to this machine and prints its address
# ./run --web --check    builds it and plays it in Chromium
set -u
. "$(dirname "${BASH_SOURCE[0]}")/../setup.sh"
PACKAGES="$PACKAGES dpkg-dev"
[ "${1:-}" = --check ] && PACKAGES="$PACKAGES chromium"
prepare
headless
build tables level-packs art                    # content is made by the desktop's tools
native=$BUILD sdk=$CACHE/web-sdk
"$ROOT/tools/web/setup.sh" "$sdk" || exit 1
export EM_CONFIG=$sdk/em.cfg PATH=$sdk/em/usr/share/emscripten:$PATH
BUILD=$ROOT/build-web
CONFIGURE="-DWEB=ON -DWEB_SDK=$sdk -DCMAKE_TOOLCHAIN_FILE=$sdk/em/usr/share/emscripten/cmake/Modules/Platform/Emscripten.cmake"
build cloverbay board
page=(/usr/bin/python3 "$ROOT/tools/web/make-page.py" "$BUILD/bin" "$native/content" "$ROOT/content" "$CACHE/art" --out "$BUILD/page")
"${page[@]}" || exit 1
if [ "${1:-}" = --check ]; then
  [ -d "$CACHE/web-check/node_modules" ] || { mkdir -p "$CACHE/web-check" && cp "$ROOT"/tools/web/package*.json "$CACHE/web-check" && (cd "$CACHE/web-check" && npm ci --no-audit --no-fund --ignore-scripts >/dev/null) || exit 1; }
  exec node "$ROOT/tools/web/check.js" "$CACHE/web-check/node_modules" "$BUILD" "${page[@]}"
fi
exec node "$ROOT/tools/web/serve.js" "$BUILD/page" "${1:-8080}" "${page[@]}"
