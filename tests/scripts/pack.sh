# The program `pack`: what it prints, and that a failure changes nothing.
set -eu
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"
pack=$BIN/pack

prints() {                     # prints TEXT ARGUMENT…: `pack` must print this text
  local wanted=$1 got; shift
  got=$("$pack" "$@" 2>&1) || true
  [ "$got" = "$wanted" ] || { printf 'pack %s\n  wanted: %s\n  got:    %s\n' "$*" "$wanted" "$got"; exit 1; }
}
fails() { if "$pack" "$@" 2>/dev/null; then echo "pack $* should fail"; exit 1; fi; }
size() { stat -c %s "$1"; }

mkdir tables empty
printf 'id,price\n1,5\n' >tables/prices.csv
: >tables/nothing.csv
"$pack" bundle tables first.bytes >/dev/null
prints "second.bytes: 2 files, $(size first.bytes) bytes" bundle tables second.bytes
cmp first.bytes second.bytes                                   # the same input gives the same bytes
prints "nothing.csv 0
prices.csv 13" list first.bytes
"$pack" cat first.bytes prices.csv | cmp - tables/prices.csv
"$pack" event tables autumn.pack >/dev/null
prints "$("$pack" list first.bytes)" list autumn.pack
"$pack" cat autumn.pack prices.csv | cmp - tables/prices.csv
"$pack" bundle empty none.bytes >/dev/null
prints "" list none.bytes

seq 20000 >levels.json
"$pack" seal levels.json pack1.bytes >/dev/null
prints "pack1.bytes: $(size pack1.bytes) bytes from $(size levels.json)" seal levels.json pack1.bytes
"$pack" open pack1.bytes | cmp - levels.json

cp pack1.bytes before.bytes
prints "pack: missing.json: No such file or directory" seal missing.json pack1.bytes
fails seal missing.json pack1.bytes
fails bundle missing pack1.bytes
cmp pack1.bytes before.bytes                                   # the old pack is unchanged
prints "pack: File x not found in first.bytes" cat first.bytes x
prints "pack: Unknown ctype: 49" open levels.json
fails open levels.json
fails open pack1.bytes >/dev/full
