# Mistakes in the settings stop the build: in a published page, the players would meet them. And the files of a replaced release stay in the
# page's folder for two weeks, for players who still use them.
set -eu
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
mkdir "$folder/content"
cat >"$folder/CMakeLists.txt" <<PROJECT
cmake_minimum_required(VERSION 3.25)
project(settings NONE)
include("$PWD/cmake/Settings.cmake")
PROJECT
while read -r name value answer; do
  sed "s|\"$name\": [^,]*|\"$name\": $value|I" content/settings.json >"$folder/content/settings.json"
  cmake -S "$folder" -B "$folder/build" >"$folder/log" 2>&1 || true
  grep -q "$answer" "$folder/log" || { echo "\"$name\": $value should be answered with: $answer"; cat "$folder/log"; exit 1; }
done <<'SETTINGS'
version "2.0.1" Configuring done
version "2.0.1-rc1" version must be
version "2" version must be
version "2.0.20261231120000" version must be
version 2.5 version can't be
gameserver "https://game.example" no setting gameserver
gameServer "http://game.example" gameServer needs an https address
gameServer "http://127.0.0.1:8085" Configuring done
SETTINGS

mkdir -p "$folder/page/pictures"
/usr/bin/python3 - "$folder/page" <<'PAGE'
import glob, importlib.util, os, sys
plan = importlib.util.spec_from_file_location('make_page', 'tools/web/make-page.py')
make_page = importlib.util.module_from_spec(plan)
plan.loader.exec_module(make_page)
files = lambda: glob.glob(sys.argv[1] + '/*.*')
names = {}
for release, days, wanted in [('1', 0, '1'), ('2', 20, '12'), ('3', 13, '123'), ('3', 2, '23')]:        # days since the previous release
    for file in files():
        os.utime(file, (0, os.path.getmtime(file) - days * 86400))
    page = make_page.Folder(sys.argv[1])
    names[page.put('cloverbay.bin', release.encode())] = release
    page.write('index.html', release.encode())
    page.clear_old()
    there = ''.join(sorted(names[os.path.basename(file)] for file in files() if file.endswith('.bin')))
    assert there == wanted, f'{days} days later, release {release} leaves the files of {there}, not {wanted}'
PAGE
