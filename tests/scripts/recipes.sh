# A fault in a recipe stops the drawing; the error names the file and the fault.
set -eu
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
ln -s "$PWD/.cache/icons.json" "$folder"
mkdir -p "$folder/made/kites/recipes"
good='{"pages": "kites", "looks": {"test-kite": {"layers": [{"icon": "star", "size": 190}]}}}'

# draws CHANGE: makes this change to the recipe and prints the output of the drawing program
draws() { sed "$1" <<<"$good" >"$folder/made/kites/recipes/kites.json"; ART_CACHE=$folder /usr/bin/python3 tools/art/draw.py "${2:-test-kite}" 2>&1; }
fails() {
  if said=$(draws "$1" "${3:-}") || [[ $said != *"$2"* ]]; then echo "$1: said \"$said\" and not \"$2\""; exit 1; fi
}

[ "$(draws '')" = '2 pictures drawn' ]
[ "$(draws 's/"looks"/"larger": 2, &/')" = '2 pictures drawn' ]
fails 's/"size"/"sise"/' 'kites.json: "test-kite" has the unknown field "sise"'
fails 's/"layers"/"egde": 1, &/' 'kites.json: "test-kite" has the unknown field "egde"'
fails 's/star/stra/' 'kites.json: "test-kite" needs the icon "stra"; tools/art/build-art.py fetches it'
fails 's/"icon": "star"/"part": "no-such"/' "kites.json: \"test-kite\" refers to 'no-such', which doesn't exist"
fails 's/"icon": "star"/"look": "no-such"/' "kites.json: \"test-kite\" refers to 'no-such', which doesn't exist"
fails 's/"star",/"star"/' "kites.json:1:71: Expecting ',' delimiter"
fails '' 'There is no look "test-kyte"' test-kyte
