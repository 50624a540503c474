# No coroutine uses the captures of a lambda that may be gone when it continues. src/engine/Task.h explains the rule.
lost=$(grep -rnP --include='*.cpp' --include='*.h' '\[[^][]+\]\s*\((?!this auto)([^()]|\([^()]*\))*\)\s*(mutable\s*)?->\s*Task<' bench src tests tools)
[ -z "$lost" ] && exit
echo 'Write [x](this auto) -> Task<>, which copies x into the coroutine:'
echo "$lost"
exit 1
