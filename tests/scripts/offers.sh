# Buys every offer while the game uses a game server, which sends the personal offers and knows how much the player has spent.
set -eu
. tests/helpers/gameserver.sh
start_server

/usr/bin/python3 - "$address" <<'EOF'
import json, sys, urllib.request
def tell(path, what): urllib.request.urlopen(sys.argv[1] + path, json.dumps(what).encode())
tell("/test/profile", {"avgGrossUsd": 7, "maxGrossUsd": 20, "lastPurchaseDate": "2022-09-28T12:00:00Z"})
tell("/test/offer", {"marker": "startGame", "offer": {"offerId": "surprise", "offerName": {"en": "A surprise"}, "bundles": [
    {"bundleId": "one", "productId": "zensquarry.io_1", "items": {"bomb": 1}}]}})
EOF
"$BIN/way" offers --server "$address" || fail "The playthrough failed"

reports="$folder/server/reports.jsonl"
for offer in surprise drawer helping-hand basket; do
  grep '"eventType":"inAppPurchaseItems"' "$reports" | grep -q "\"offerId\":\"$offer\"" ||
    fail "No report says that the goods of the offer $offer were received"
done
grep -q '"offerSegment":"payer,ag5-15"' "$reports" || fail "The reports of the house don't contain the player's segment"

"$BIN/way" shop --server "$address" || fail "The customer of the bank failed"

kill $server
wait $server || fail "The states differed"
