# usage: setup.sh DIR    downloads the compiler and libraries of the browser build from Debian's packages, once. DIR/env holds their paths.
# They are those of Debian 13 on every system, so that everyone builds the same page. The programs need Debian 13's C library, so they run
# with their own loader and libraries. Nothing on the system is replaced.
set -euo pipefail
D=$(realpath -m "$1") script=$(realpath "$0")
cmp -s "$script" "$D/setup.sh" && exit                             # files downloaded by another version of this script are downloaded again
rm -rf "$D" && mkdir -p "$D"/{lists/partial,lists/archives/partial,deb,em,by/bin,src} && cd "$D"
site=${DEBIAN:+[signed-by=/usr/share/keyrings/debian-archive-keyring.gpg] $DEBIAN}
[ -n "$site" ] || site=$(apt-get indextargets --format '$(REPO_URI)' 'Created-By: Packages' 'Label: Debian' | head -1) || true
[ -n "$site" ] || { echo "this machine has no list of Debian's packages. On Debian, run apt-get update; on other systems, install\
 debian-archive-keyring and name a Debian mirror: DEBIAN=http://… ./run --web"; exit 1; }
printf 'deb %s trixie main\ndeb-src %s trixie main\n' "$site" "$site" >x.list
apt() {
  apt-get -qq -o Dir::Etc::sourcelist="$D/x.list" -o Dir::Etc::sourceparts=- -o Dir::State::lists="$D/lists" -o Dir::Cache="$D/lists" \
    -o Debug::NoLocking=1 -o APT::Sandbox::User=root -o APT::Update::Error-Mode=any "$@"
}
apt update

(cd src && apt source --download-only libsdl2 freetype harfbuzz lz4 zlib imgui fmtlib libstb >/dev/null 2>&1 && for s in *.dsc; do dpkg-source --no-check -x "$s" >/dev/null 2>&1 & done; wait; rm -f ./*.tar.* ./*.dsc) &
(cd deb && apt download {emscripten,node-acorn,binaryen,clang-19,lld-19,llvm-19,libclang-common-19-dev,zlib1g}/trixie \
  lib{c6,gcc-s1,stdc++6,clang-cpp19,llvm19,bsd0,edit2,ffi8,lzma5,md0,tinfo6,xml2,z3-4,zstd1}/trixie >/dev/null)
wait
ls src/libstb-* >/dev/null
# SDL 2.32 names the wrong format instead of RGBA, and then stores textures as BGRA. src/engine/web/PagePixels.cpp uploads pictures without
# SDL, as RGBA.
sed -i 's/SDL_PIXELFORMAT_ABGR32/SDL_PIXELFORMAT_RGBA32/' src/libsdl2-*/src/render/opengles2/SDL_render_gles2.c
for package in deb/*; do
  dpkg-deb --fsys-tarfile "$package" | tar x -C em --exclude={./usr/share/emscripten/test,./usr/share/doc,'*/lto','*/pic','*/lto-pic','*-mt*.a','*-ww*.a','*asan*.a','*debug*.a'} &
done
wait
dpkg-deb --fsys-tarfile deb/emscripten_*.deb | tar xO ./usr/share/doc/emscripten/copyright >licences
ln -sfn ../nodejs em/usr/share/emscripten/node_modules
libs=$(echo "$D"/em/usr/lib/*-linux-gnu*)                          # both the folder and the loader in it are named after the processor
llvm=$D/em/usr/lib/llvm-19/bin
cp "$libs"/ld-linux* "$llvm/loader"                                # clang searches for its headers relative to the loader
for file in "$D"/em/usr/bin/wasm* "$llvm"/*; do
  name=$(basename "$file")
  printf '#!/bin/sh\nexec "%s" --library-path "%s" "%s" "$@"\n' "$llvm/loader" "$libs" "$file" >"by/bin/$name"
  chmod +x "by/bin/$name"
done
cat >em.cfg <<X
NODE_JS = '$(command -v node)'
LLVM_ROOT = '$D/by/bin'
BINARYEN_ROOT = '$D/by'
EMSCRIPTEN_ROOT = '$D/em/usr/share/emscripten'
CACHE = '$D/em/usr/share/emscripten/cache'
X
rm -rf deb lists
printf 'emscripten=%q; export EM_CONFIG=%q\n' "$D/em/usr/share/emscripten" "$D/em.cfg" >env
cp "$script" setup.sh
