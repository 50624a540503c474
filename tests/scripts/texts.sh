# The texts are complete in all languages, and each fits into its place. The faults of a bad table are found.
set -e
"$BIN/check-texts"
keys=$("$BIN/check-texts" | sed 's/ .*//')

folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
mkdir "$folder/texts"
cp content/texts/never-shown.txt "$folder/texts"
grep -v '^bank.title,' content/texts/texts.csv > "$folder/texts/texts.csv"
echo universal.playBtn >> "$folder/texts/never-shown.txt"
cat >> "$folder/texts/texts.csv" <<'TEXTS'
coin.title,Coin,Монета,Münze,Pièce,Moneda,Monēta,Moneta
new.text$1,"Win {1} coins now","{1}","Win {1} coins now","{1} !","{1}",,"{1} 漢"
new.btn,Go,Поехали немедленно и без остановок,Los,Go,Go,Go,Go
TEXTS
if "$BIN/check-texts" "$folder" > "$folder/out"; then echo "check-texts accepted a table with faults"; exit 1; fi
for line in 'coin.title: the key is already in another line' 'new.text$1 \[de\]: not translated' 'new.text$1 \[lv\]: empty' 'new.text$1 \[fr\]: " !" needs' \
            'new.text$1 \[it\]: the font has no 漢' 'new.btn \[ru\]: too long for 1 line' 'there is no text bank.title' 'shows universal.playBtn: remove it' "$((keys + 1)) keys, 7 languages"; do
  grep -q "$line" "$folder/out" || { cat "$folder/out"; echo "missing: $line"; exit 1; }
done

# A table that the game couldn't read at all stops the build with one sentence. Empty lines do no harm.
mkdir -p "$folder/content/texts" "$folder/out-of-keys"
cp content/texts/old-names.csv "$folder/content/texts"
while IFS='|' read -r change program answer; do
  sed "$change" content/texts/texts.csv > "$folder/texts/texts.csv"
  cp "$folder/texts/texts.csv" "$folder/content/texts"
  case $program in
    check-texts) said=$("$BIN/check-texts" "$folder" 2>&1) || true ;;
    *) said=$(/usr/bin/python3 tools/texts/make-text-keys.py "$folder" "$folder/out-of-keys" 2>&1) || true ;;
  esac
  [ "$said" = "$answer" ] || { echo "After $change, $program printed: $said"; exit 1; }
done <<'CHANGES'
1s/^key/Key/|check-texts|texts.csv: there is no column key
d|check-texts|texts.csv: there is no column key
2s/^/my /|make-text-keys|texts.csv: a key consists of letters, digits, dots and hyphens, not "my AppStartGDPR.description"
2s/Before/\xAB/|make-text-keys|texts.csv must be saved as UTF-8
5s/$/\n/|make-text-keys|
CHANGES
