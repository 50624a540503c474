# Every source file is formatted as .clang-format says. Tables keep their own layout between "clang-format off" and "on".
command -v clang-format-19 >/dev/null || exit 77            # other versions format differently
differ=$(find bench fuzz src tests tools \( -name '*.cpp' -o -name '*.h' \) -print0 | xargs -0 -n 60 -P 4 clang-format-19 --dry-run -Werror 2>&1 |
  sed -n 's/:[0-9]*:[0-9]*: error: .*//p' | sort -u)
[ -z "$differ" ] && exit
echo "Not formatted as .clang-format says (clang-format-19 -i FILE fixes it):"
echo "$differ"
exit 1
