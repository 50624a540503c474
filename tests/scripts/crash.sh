# What players start carries no names. Whoever reads the stack of a crash finds them beside it.
set -eu
names=$BIN/cloverbay.debug
[ -e "$names" ] || names=$BIN/cloverbay                     # sanitizers need them inside
llvm() { "$(command -v "llvm-$1-19" || command -v "llvm-$1")" "${@:2}"; }
address=$(llvm nm "$names" | sed -n 's/ T main$//p')
said=$(llvm symbolizer --obj="$BIN/cloverbay" "0x$address")
echo "$said" | grep -q 'src/app/main/main\.cpp:[1-9]' || { echo "The address of main reads as: $said"; exit 1; }
