# The player's progress reaches a server that checks all of it, and nothing is lost when the game is killed.
set -eu
. tests/helpers/gameserver.sh
day() { "$BIN/player" day --dir "$folder/player" --server "$address" "$@" >"$folder/day"; tail -1 "$folder/day"; }

# Two runs with the same player. In the second one, the server fails in many ways.
start_server
day --commands 200 --seed 7 | grep -qE '^200 commands, [0-9]+ patches, 0 waiting$' || fail "The first day didn't arrive"
day --commands 300 --seed 8 --trouble | grep -qE '^300 commands, [0-9]+ patches, 0 waiting$' || fail "The second day didn't arrive"
grep -q '^init 100001: new$' "$folder/log"
grep -q '^save 100001: [0-9]* patches, state matches$' "$folder/log"
"$BIN/player" show "$folder/player/PlayerProgress" | grep -q '"userId": "100001"'

# Only one program at a time can use a player's folder.
"$BIN/player" day --dir "$folder/other" --commands 1000000 >"$folder/first" &
first=$!
until [ -s "$folder/first" ]; do sleep 0.1; done
if "$BIN/player" day --dir "$folder/other" 2>"$folder/second"; then fail "Two programs use the same player's folder"; fi
grep -q 'is in use by another program' "$folder/second"
kill -9 $first
wait $first 2>/dev/null || true

# The server's exit code says whether it has the same state as the game.
kill $server
wait $server || fail "The server's copy of the player differs from the game's"

# Changes the server's copy of the player. The server must notice that it differs from the game's.
sed -i 's/\\"versionInit\\":\\"2/\\"versionInit\\":\\"1/g' "$folder/server/100001.json"
start_server
day --commands 20 --seed 9 >/dev/null
grep -q '^init 100001: keeps its own$' "$folder/log" || fail "A changed state was not noticed"

# A page in any social network can log in, as the same player each time.
/usr/bin/python3 - "$address" <<'EOF'
import json, sys, urllib.request
def login(network, **block):
    request = json.dumps({"auth": {"sn": network, network: block}}).encode()
    return json.load(urllib.request.urlopen(sys.argv[1] + "/init", request))["userId"]
anna = login("vk", viewerId=7, authKey="today")
assert anna == login("vk", viewerId=7, authKey="tomorrow")
assert len({anna, login("vk", viewerId=8), login("fs", viewerId=7), login("mm", params={"vid": "7"})}) == 4
EOF

# `player day` finds the usual mistakes of game servers. The server without a mistake does only what docs/server.md asks for.
/usr/bin/python3 - "$BIN/player" "$folder" <<'EOF'
import http.server, json, subprocess, sys, threading, time
saved = {}
class Server(http.server.BaseHTTPRequestHandler):
    def do_POST(self):
        mistake, request = self.path[1:].split("/")
        body = self.rfile.read(int(self.headers["Content-Length"]))
        if mistake == "small" and len(body) > 100_000: return self.send_error(413)
        auth = json.loads(body)["auth"]
        player = {"shared": "all", "renamed": auth["mob"]["userId"]}.get(mistake, auth["playerId"])
        saves = saved.setdefault((mistake, player), [])
        if request == "save" and mistake != "forgetful": saves.append(json.loads(body)["progress"])
        now = time.time_ns() // (10**9 if mistake == "seconds" else 10**6) + (3600_000 if mistake == "summer" else 0)
        self.send_response(200)
        self.end_headers()
        progress = saves[-2 if mistake == "late" and len(saves) > 1 else -1] if saves else None
        if mistake == "cut" and progress: progress = progress[:65535]
        reply = {"time": now, "userId": "7" + auth["playerId"], "progress": progress}
        if mistake == "small": reply["revision"] = len(saves)
        if mistake == "nameless": del reply["userId"]
        self.wfile.write(json.dumps(reply).encode())
    def log_message(self, *_): pass
server = http.server.ThreadingHTTPServer(("127.0.0.1", 0), Server)
threading.Thread(target=server.serve_forever, daemon=True).start()
for mistake, said in {"none": "", "forgetful": "no progress", "cut": "is damaged", "seconds": "in Unix milliseconds",
                      "summer": "in Unix milliseconds", "small": "refuses a save of 2 MB. If", "shared": "to another player",
                      "renamed": "no progress", "late": "an older save", "nameless": 'at least "time" and "userId"'}.items():
    url = f"http://127.0.0.1:{server.server_port}/{mistake}"
    day = subprocess.run([sys.argv[1], "day", "--dir", f"{sys.argv[2]}/{mistake}", "--server", url, "--commands", "9"],
                         capture_output=True, text=True)
    assert said in day.stderr and (day.returncode == 0) == (mistake == "none"), f"mistake {mistake}: {day.stderr}"
EOF

"$BIN/player" kill 100
