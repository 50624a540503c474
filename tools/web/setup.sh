# usage: setup.sh DIR    the browser build's compiler and libraries, all from Debian's packages, once. DIR/env tells where they are.
# A system's own emscripten is used when it is new enough for our C++. Else it comes from the next Debian (13) into DIR; its optimizer
# wants that Debian's C library, so it runs with a loader and libraries of its own. Nothing of the system is replaced.
set -euo pipefail
D=$(realpath -m "$1")
oldest=3.1.69
[ -e "$D/env" ] && exit
rm -rf "$D" && mkdir -p "$D"/{lists/partial,lists/archives/partial,deb,em,lib,by/bin,src} && cd "$D"
site=$(apt-get indextargets --format '$(REPO_URI)' 'Created-By: Packages' 'Label: Debian' | head -1) || true
[ -n "$site" ] || { echo "this machine has no list of Debian's packages (apt-get update)"; exit 1; }
# shellcheck source=/dev/null
suite=$(. /etc/os-release; echo "$VERSION_CODENAME")
printf 'deb %s trixie main\ndeb-src %s %s main\n' "$site" "$site" "$suite" >x.list
apt() {
  apt-get -qq -o Dir::Etc::sourcelist="$D/x.list" -o Dir::Etc::sourceparts=- -o Dir::State::lists="$D/lists" -o Dir::Cache="$D/lists" \
    -o Debug::NoLocking=1 -o APT::Sandbox::User=root -o APT::Update::Error-Mode=any "$@"
}
apt update

own=$(emcc -dumpversion 2>/dev/null || echo 0)
if printf '%s\n' $oldest "${own%-*}" | sort -CV; then
  printf 'emscripten=%q\n' "$(dirname "$(realpath "$(command -v emcc)")")" >env.new
else
  (cd deb && apt download {emscripten,binaryen,node-acorn,libc6,libstdc++6,libgcc-s1}/trixie >/dev/null) &
  printf 'emscripten=%q; export EM_CONFIG=%q\n' "$D/em/usr/share/emscripten" "$D/em.cfg" >env.new
fi
(cd src && apt source --download-only libsdl2 freetype harfbuzz lz4 zlib imgui fmtlib libstb >/dev/null 2>&1 && for s in *.dsc; do dpkg-source --no-check -x "$s" >/dev/null 2>&1 & done; wait; rm -f ./*.tar.* ./*.dsc) &
wait
ls src/libstb-* >/dev/null
# SDL 2.32 names a wrong format where it means RGBA, and then keeps textures as BGRA. Pictures come onto the card past it, as RGBA.
sed -i 's/SDL_PIXELFORMAT_ABGR32/SDL_PIXELFORMAT_RGBA32/' src/libsdl2-*/src/render/opengles2/SDL_render_gles2.c
if [ -e deb/emscripten_* ]; then
  unpack() { dpkg-deb --fsys-tarfile deb/"$1"_*.deb | tar x -C "$2" --exclude={./usr/share/emscripten/test,./usr/share/doc,'*/lto','*/pic','*/lto-pic','*-mt*.a','*-ww*.a','*asan*.a','*debug*.a'}; }
  unpack emscripten em & unpack binaryen em & unpack node-acorn em & unpack libc6 lib & unpack libstdc++6 lib & unpack libgcc-s1 lib & wait
  dpkg-deb --fsys-tarfile deb/emscripten_*.deb | tar xO ./usr/share/doc/emscripten/copyright >licences
  ln -sfn ../nodejs em/usr/share/emscripten/node_modules
  libs=$(cd lib && echo usr/lib/*-linux-gnu*)                      # bears the processor's name, as the loader in it does
  for file in em/usr/bin/wasm*; do
    name=$(basename "$file")
    printf '#!/bin/sh\nexec "%s" --library-path "%s:%s" "%s/%s" "$@"\n' "$D/lib/$libs"/ld-linux* "$D/em/$libs" "$D/lib/$libs" "$D" "$file" >"by/bin/$name"
    chmod +x "by/bin/$name"
  done
  cat >em.cfg <<X
NODE_JS = '$(command -v node)'
LLVM_ROOT = '/usr/lib/llvm-19/bin'
BINARYEN_ROOT = '$D/by'
EMSCRIPTEN_ROOT = '$D/em/usr/share/emscripten'
CACHE = '$D/em/usr/share/emscripten/cache'
X
fi
[ -e licences ] || cp /usr/share/doc/emscripten/copyright licences
rm -rf deb lists
mv env.new env
