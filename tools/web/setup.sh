# usage: setup.sh DIR    the browser build's compiler and libraries, all from Debian's packages, once
# emscripten comes from the next Debian (13): 12's is too old for our C++. Its optimizer wants that Debian's C library, so it runs
# with a loader and libraries of its own; nothing of it is installed. clang 19 is the one that the desktop build uses.
set -euo pipefail
D=$(realpath -m "$1")
[ -e "$D/done" ] && exit
rm -rf "$D" && mkdir -p "$D"/{lists/partial,deb,em,lib,by/bin,src} && cd "$D"
site=$(apt-get indextargets --format '$(REPO_URI)' 'Created-By: Packages' | head -1)
printf 'deb %s trixie main\ndeb-src %s bookworm main\n' "$site" "$site" >x.list
apt="apt-get -qq -o Dir::Etc::sourcelist=$D/x.list -o Dir::Etc::sourceparts=- -o Dir::State::lists=$D/lists -o Dir::Cache=$D/lists -o Debug::NoLocking=1 -o APT::Sandbox::User=root"
mkdir -p lists/archives/partial
$apt update
(cd deb && $apt download {emscripten,binaryen,node-acorn,libc6,libstdc++6,libgcc-s1}/trixie >/dev/null) &
(cd src && $apt source --download-only libsdl2 freetype harfbuzz lz4 zlib imgui fmtlib libstb >/dev/null 2>&1 && for s in *.dsc; do dpkg-source --no-check -x "$s" >/dev/null 2>&1 & done; wait; rm -f ./*.tar.* ./*.dsc) &
wait
unpack() { dpkg-deb --fsys-tarfile deb/"$1"_*.deb | tar x -C "$2" --exclude={./usr/share/emscripten/test,./usr/share/doc,'*/lto','*/pic','*/lto-pic','*-mt*.a','*-ww*.a','*asan*.a','*debug*.a'}; }
unpack emscripten em & unpack binaryen em & unpack node-acorn em & unpack libc6 lib & unpack libstdc++6 lib & unpack libgcc-s1 lib & wait
ln -sfn ../nodejs em/usr/share/emscripten/node_modules
for file in em/usr/bin/wasm*; do
  name=$(basename "$file")
  printf '#!/bin/sh\nexec %s/lib/usr/lib64/ld-linux-x86-64.so.2 --library-path %s:%s %s/%s "$@"\n' "$D" "$D/em/usr/lib/x86_64-linux-gnu" "$D/lib/usr/lib/x86_64-linux-gnu" "$D" "$file" >"by/bin/$name"
  chmod +x "by/bin/$name"
done
cat >em.cfg <<X
NODE_JS = '$(command -v node)'
LLVM_ROOT = '/usr/lib/llvm-19/bin'
BINARYEN_ROOT = '$D/by'
EMSCRIPTEN_ROOT = '$D/em/usr/share/emscripten'
CACHE = '$D/em/usr/share/emscripten/cache'
X
rm -rf deb lists
touch done
