# Reports reach a server that fails in every way it can. None is missing, and duplicates count once.
set -eu
. tests/helpers/gameserver.sh
start_server

/usr/bin/python3 - "$address" <<'EOF'
import json, sys, urllib.request
for path in "/api/v1/push", "/zq/v1/process_events":
    for trouble in {"status": 503}, {"cut": True}, {"late": 0.3}, {"cut": True}, {"status": 404}:
        urllib.request.urlopen(sys.argv[1] + "/test/next", json.dumps({"path": path, **trouble}).encode())
EOF
# The boards depend on how fast the server replies, so the number of lost levels differs from run to run.
said=$("$BIN/way" tour --server "$address" 2>/dev/null) || true
[[ "$said" == "tour: 7 levels won, "*" 1 quit, 0 errors logged" ]] || fail "The playthrough failed: $said"

for service in reports offers; do
  last=$(grep "^$service " "$folder/log" | tail -1)
  [[ "$last" == *" 0 missing"* ]] || fail "Some $service are missing: $last"
  [ "$(grep -c '"eventType":"levelWin"' "$folder/server/$service.jsonl")" = 7 ] || fail "$service: the 7 wins aren't reported exactly once"
done
grep -q '^offers .*, asked at endGame$' "$folder/log" || fail "The game hasn't asked for an offer after a level"
