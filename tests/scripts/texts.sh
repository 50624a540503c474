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
