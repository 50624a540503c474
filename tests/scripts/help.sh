# --help and -h explain each program. An option that it doesn't know is refused and never does the program's usual work.
set -eu
for program in "$BIN/board" "$BIN/calendar" "$BIN/check-texts" "$BIN/finger" "$BIN/gameserver" "$BIN/kill" "$BIN/levels" "$BIN/pack" \
               "$BIN/player" "$BIN/shot" "$BIN/way"; do
  name=$(basename "$program")
  for option in --help -h; do
    said=$("$program" $option) && [[ $said = *"$name "* ]] || { echo "$name $option printed: $said"; exit 1; }
  done
  if said=$("$program" --nonsense 2>&1); then echo "$name --nonsense printed: $said"; exit 1; fi
done
