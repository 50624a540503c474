# Mistakes in the settings stop the build. In a published page, the players would meet them.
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
