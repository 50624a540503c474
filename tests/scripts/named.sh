# Each build with a BUILD_NUMBER has that number in BuildInfo.txt, even if its folder was used before. Other builds have no such file.
set -eu
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
BUILD=$folder bash -c '. tools/setup.sh && renew'
echo 'build all: phony' >"$folder/build.ninja"
build_as() { BUILD=$folder BUILD_NUMBER=$1 BRANCH_NAME=main bash -c '. tools/setup.sh && build all'; }
for number in 12 13; do
  build_as $number
  said=$(cat "$folder/content/BuildInfo.txt")
  [ "$said" = '{"branchName":"main","buildNum":"'$number'"}' ] || { echo "Build $number says $said"; exit 1; }
done
build_as ""
[ ! -e "$folder/content/BuildInfo.txt" ] || { echo "A build without a number still has a BuildInfo.txt"; exit 1; }
