# Mistakes in the settings stop the build, so they can't reach players. The files of a replaced release stay in the page's folder for two
# weeks, for players who still use them.
set -eu
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
while read -r name value answer; do
  sed "s|\"$name\": [^,]*|\"$name\": $value|I" content/settings.json >"$folder/settings.json"
  said=$("$BIN/check-texts" "$folder") || true
  [[ $said = *$answer* ]] || { echo "With \"$name\": $value in the settings, check-texts should print: $answer"; echo "$said"; exit 1; }
done <<'SETTINGS'
version "2.0.1" 0 faults
version "2.0.1-rc1" "2.0.1-rc1" is no version
version 2.5 a text was expected
admUsers [100001] a text was expected
gameserver "https://game.example" the game has no setting gameserver
gameServer "http://game.example" gameServer needs an https address
gameServer "https://game.example/" gameServer needs an https address without a slash
gameServer "http://127.0.0.1:8085" 0 faults
eventsUrl "https://game.example/events.json" eventsUrl needs the address of the folder
offersServer "https://offers.example" offersKey needs 64 hex digits
store "scriptd" store must be none, scripted or a file
store "content/store.json" 0 faults
storePageUrl "store.example" storePageUrl needs an address on the web
termsOfUseUrl "legal/term.{lang}.html" there is no page legal/term.en.html
privacyPolicyUrl "https://game.example/privacy?{lang}" 0 faults
SETTINGS

mkdir -p "$folder/page/pictures"
/usr/bin/python3 - "$folder/page" <<'PAGE'
import glob, importlib.util, os, sys
plan = importlib.util.spec_from_file_location('make_page', 'tools/web/make-page.py')
make_page = importlib.util.module_from_spec(plan)
plan.loader.exec_module(make_page)
files = lambda: glob.glob(sys.argv[1] + '/*.*')
names, pages = {}, {}
# back: an earlier release that was put back, as a copy of its index.html. days: the time since then, or since the previous release.
# wanted: the releases whose files must still be there.
for back, days, release, wanted in [('', 0, '1', '1'), ('', 20, '2', '12'), ('', 13, '3', '123'), ('', 2, '3', '23'), ('2', 20, '4', '234')]:
    if back:
        make_page.Folder(sys.argv[1]).write('index.html', pages[back])
    for file in files():
        os.utime(file, (0, os.path.getmtime(file) - days * 86400))
    page = make_page.Folder(sys.argv[1])
    name = page.put('cloverbay.bin', release.encode())
    names[name], pages[release] = release, name.encode()
    page.write('index.html', pages[release])
    page.clear_old()
    there = ''.join(sorted(names[os.path.basename(file)] for file in files() if file.endswith('.bin')))
    assert there == wanted, f'{days} days later, release {release} leaves the files of {there}, not {wanted}'
for store in ['none', 'scripted', 'content/store.json']:
    try:
        make_page.check_store({'store': store})
        assert store == 'none', f'a release can sell from the store "{store}"'
    except SystemExit:
        assert store != 'none', 'a release without a store is refused'
PAGE
