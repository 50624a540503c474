# Pictures of screens: the names of the files, the same bytes each time, and the messages for wrong arguments.
set -eu
out=$(mktemp -d); trap 'rm -rf "$out"' EXIT
fail() { echo "$1" >&2; exit 1; }

said=$("$BIN/shot" LevelPopup --size 1920x1080,1280x960 --at 1,0.1 --out "$out/a")
[ "$said" = "$out/a/LevelPopup-1920x1080-0.10.png
$out/a/LevelPopup-1920x1080-1.00.png
$out/a/LevelPopup-1280x960-0.10.png
$out/a/LevelPopup-1280x960-1.00.png" ] || fail "It said: $said"
"$BIN/shot" LevelPopup --size 1280x960 --at 0.1,1 --out "$out/b" >/dev/null
cmp "$out/a/LevelPopup-1280x960-0.10.png" "$out/b/LevelPopup-1280x960-0.10.png"
cmp "$out/a/LevelPopup-1280x960-1.00.png" "$out/b/LevelPopup-1280x960-1.00.png"

# A picture doesn't depend on the pictures drawn before it, for example on their level or their player.
samples="Prefabs/Match3Elements/Board PreDefeatPopup WinScreen+events WinScreen BankPopup Town"
"$BIN/shot" $samples --size 960x540 --out "$out/there" >/dev/null
"$BIN/shot" $(tac -s ' ' <<<"$samples ") --size 960x540 --out "$out/back" >/dev/null
diff -r "$out/there" "$out/back"
cmp -s "$out"/there/WinScreen{,+events}-960x540-1.00.png && fail "No event runs on the win screen"

status=0; "$BIN/shot" Nobody BankPopup+nothing Button --out "$out" >"$out/said" 2>"$out/errors" || status=$?
[ $status = 1 ] || fail "An unknown name ended with $status"
[ "$(cat "$out/errors")" = 'shot: There is no template or scene "Nobody"
shot: No sample is called "+nothing"' ] || fail "$(cat "$out/errors")"
[ "$(cat "$out/said")" = "$out/Button-1920x1080-1.00.png" ] || fail "The other picture is missing"
"$BIN/shot" Button --out "$out/a" >/dev/null
cmp "$out/Button-1920x1080-1.00.png" "$out/a/Button-1920x1080-1.00.png"

status=0; timeout -k 10 1 "$BIN/shot" tour --out "$out" >/dev/null 2>&1 || status=$?
[ $status = 124 ] || fail "SIGTERM doesn't end the program"

# Any other line would look like a mistake in the template that somebody is working on.
said=$("$BIN/shot" gallery --out "$out" 2>&1 || true)
[[ $said =~ ^"$out/gallery.png"$'\n'gallery:\ [0-9]+\ templates$ ]] || fail "The gallery said: $said"
for order in "" "Button --size 12" "Button --at soon" "Button --colour red"; do
  if "$BIN/shot" $order --out "$out" 2>/dev/null; then fail "This was accepted: $order"; fi
done
