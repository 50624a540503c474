# What players start carries no names. Whoever reads the stack of a crash finds them beside it.
set -eu
names=$BIN/cloverbay.debug
[ -e "$names" ] || names=$BIN/cloverbay                     # sanitizers need them inside
address=$(llvm-nm-19 "$names" | sed -n 's/ T main$//p')
said=$(llvm-symbolizer-19 --obj="$BIN/cloverbay" "0x$address")
echo "$said" | grep -q 'src/app/main/main\.cpp:[1-9]' || { echo "The address of main reads as: $said"; exit 1; }
