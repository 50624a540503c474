# Buys every offer on a game server: its replies bring the personal offers, and it knows how much the player has spent.
set -eu
. tests/gameserver/start.sh
start_server

/usr/bin/python3 - "$address" <<'EOF'
import json, sys, urllib.request
def tell(path, what): urllib.request.urlopen(sys.argv[1] + path, json.dumps(what).encode())
tell("/test/profile", {"avgGrossUsd": 7, "maxGrossUsd": 20, "lastPurchaseDate": "2022-09-28T12:00:00Z"})
tell("/test/offer", {"marker": "startGame", "offer": {"offerId": "surprise", "offerName": {"en": "A surprise"}, "bundles": [
    {"bundleId": "one", "productId": "zensquarry.io_1", "items": {"bomb": 1}}]}})
EOF
"$BIN/way" offers --server "$address" || fail "The way didn't come to its end"

reports="$folder/server/reports.jsonl"
for offer in surprise drawer helping-hand basket; do
  grep '"eventType":"inAppPurchaseItems"' "$reports" | grep -q "\"offerId\":\"$offer\"" || fail "Nobody was given what $offer sells"
done
grep -q '"offerSegment":"payer,ag5-15"' "$reports" || fail "The house didn't know its customer"
kill $server
wait $server || fail "The states differed"
