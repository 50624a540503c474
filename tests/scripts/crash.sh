# The program that players start contains no symbols. They are in a file beside it, for reading the stack of a crash.
set -eu
names=$BIN/cloverbay.debug
[ -e "$names" ] || names=$BIN/cloverbay                     # in builds with sanitizers, the program contains its symbols
llvm() { "$(command -v "llvm-$1-19" || command -v "llvm-$1")" "${@:2}"; }
address=$(llvm nm "$names" | sed -n 's/ T main$//p')
said=$(llvm symbolizer --obj="$BIN/cloverbay" "0x$address")
echo "$said" | grep -q 'src/app/main/main\.cpp:[1-9]' || { echo "main isn't found in its source file, but in: $said"; exit 1; }
