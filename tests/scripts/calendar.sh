# The planner of live events: the coming weeks are valid, and each kind of fault in a file is reported with its place.
set -eu
temp=$(mktemp -d); trap 'rm -rf "$temp"' EXIT

"$BIN/calendar" check --from 2026-01-05                          # prints what is wrong with the calendar
"$BIN/calendar" --from 2026-01-05 >"$temp/weeks"
grep -qx "calendar: [0-9]* weeks, [0-9]* events, at most [1-5] at the same time on one side of the screen, 0 faults" "$temp/weeks"
grep -q "^Mon 2026-01-05  .*+" "$temp/weeks"
"$BIN/calendar" --from 2026-01-05 --level 12 >"$temp/beginner"
! grep -q levelOfTheDay "$temp/beginner"

"$BIN/calendar" file --from 2026-01-05 >"$temp/good.json"
"$BIN/calendar" check "$temp/good.json" >/dev/null               # valid, whatever today's date is
[ "$("$BIN/calendar" --level many 2>&1)" = '--level must be a number, not "many"' ]

/usr/bin/python3 - "$temp" <<'END'
import json, subprocess, sys, os
folder = sys.argv[1]
good = json.load(open(folder + "/good.json"))
calendar = json.load(open("content/events/calendar.json"))
turns = next(entry for entry in calendar["entries"] if entry["tpe"] == "levelOfTheDay")["turns"]
planned = open(folder + "/weeks").read()
for level in (level["num"] for turn in turns for level in turn["levelOfTheDay"]["levels"]):
    if f"levelOfTheDay {level}" not in planned: sys.exit(f"level {level} of the day isn't planned, and so not checked")
cup = next(entry for entry in calendar["entries"] if entry.get("tpe") == "tournament")
if cup["hours"] - cup["passHours"] < 6 * 24: sys.exit("players who only play at weekends lose their prizes in the tournament")
def of(events, tpe, week=2922): return next(e for e in events if e["tpe"] == tpe and e["id"] % 10000 == week)
def set_at(path, value):
    def spoil(event):
        for key in path[:-1]: event = event[key]
        event[path[-1]] = value
    return spoil
seven = [{"simple": {"itemId": "coin", "count": 50}}] * 7
cases = [
    ("bracelet", set_at(["start"], "soon"), '"soon" is no date'),
    ("bracelet", set_at(["bracelet", "gems", 0, "color"], 6), "the bracelet's blueGem is missing in"),
    ("bracelet", set_at(["end"], "2026-01-14T00:00:00Z"), "only one bracelet runs at a time:"),
    ("bracelet", set_at(["id"], 1000112922), "two events have the same id"),
    ("bracelet", lambda event: event.pop("id"), 'its "id" must be at least 1'),
    ("piggy", set_at(["pass"], "2026-01-09T00:00:00Z"), "must not have pass"),
    ("piggy", set_at(["tpe"], "piggybank"), 'unknown event type "piggybank"'),
    ("segmentOffer", set_at(["segmentOffer", "rows", 0, "products", 1, "productId"], "so_1"), "Unknown product, its row is left out: so_1"),
    ("segmentOffer", set_at(["segmentOffer", "rows", 0, "payer"], "mit"), "Unknown segment offer payer type: mit"),
    ("segmentOffer", set_at(["segmentOffer", "rows", 0, "products", 1, "productId"], "zensquarry.coins_for_1"),
     "the house can't sell zensquarry.coins_for_1"),
    ("segmentOffer", set_at(["segmentOffer", "rows", 0, "products", 1, "productID"], "zensquarry.so_1"), 'unknown key "productID"'),
    ("segmentOffer", lambda event: event["segmentOffer"]["rows"][0]["products"][1].pop("productId"), "without one it is free"),
    ("tournament", set_at(["end"], "2026-01-12T00:00:00Z"), "less than a day to collect its prizes"),
    ("levelOfTheDay", set_at(["levelOfTheDay", "levels", 0, "num"], 1), "level 1 has a tutorial lesson"),
    ("levelOfTheDay", set_at(["levelOfTheDay", "levels", 0, "num"], 2100), "level 2100 has something that not every player has learnt"),
    ("firstTry", set_at(["tpe"], "bracelet"), '"bracelet" is missing'),
    ("tournament", set_at(["pass"], "2026-01-05T20:00:00Z"), "on, a player who has won 7 levels can't begin any event"),
    ("tournament", set_at(["tournament", "groupSize"], 0), '"groupSize" is 0, not 2 to 1000'),
    ("tournament", set_at(["tournament", "target"], "redGem"), "the tournament's redGem is missing in"),
    ("tournament", set_at(["tournament", "target"], "specialGem"), "the tournament's specialGem is missing in"),
    ("tournament", lambda event: event["tournament"]["personalGoals"][0].update(event["tournament"]["minGoal"]), "only one of them gives its prize"),
    ("tournament", set_at(["tournament", "leagues", 7, "rewards", 0, "rewards"], seven), "a prize has 7 rewards, but its box shows only 6"),
    ("bracelet", set_at(["bracelet", "gems", 0, "rewards"], seven), "a prize has 7 rewards, but its box shows only 6"),
    ("bracelet", set_at(["bracelet", "gems", 0, "rewards"], [{"weighted": {"itemId": "bomb", "group": 1, "weight": 1, "min": 1}}]),
     "a random prize has a weight of 1, and 1 to 0 of bomb"),
    ("bracelet", set_at(["bracelet", "gems", 0, "rewards"], [{"simple": {"itemId": "coin"}}]), "a prize gives 0 of coin"),
    ("firstTry", set_at(["firstTry", "steps", 0, "rewards"], [{"simple": {"itemId": "life", "count": -1}}]), "a prize gives -1 of life"),
    ("segmentOffer", set_at(["segmentOffer", "rows", 0, "soldOutRewards"], [{"simple": {"itemId": "coin"}}]), "a prize gives 0 of coin"),
    ("piggy", lambda event: event.update(end=event["start"]), "it ends before it begins"),
    ("bracelet", set_at(["duration", "minutes"], -60), "it ends before it begins"),
    ("piggy", lambda event: event.update({"tpe": "boatRace", "pass": "2026-01-11T00:00:00Z"}), "6 events on one side of the screen, which has room for 5:"),
    ("happyTimes", set_at(["tpe"], "boatRace"), "boatRace must have pass < end!"),
]
for tpe, spoil, wanted in cases:
    file = json.loads(json.dumps(good))
    spoil(of(file["events"], tpe))
    path = folder + "/bad.json"
    json.dump(file, open(path, "w"), indent=1)
    run = subprocess.run([os.environ["BIN"] + "/calendar", "check", path, "--from", "2026-01-05"], capture_output=True, text=True)
    if run.returncode != 1 or wanted not in run.stdout or (path + ":" not in run.stdout and "can't begin" not in wanted):
        sys.exit(f"{tpe}: {wanted!r} was expected, not\n{run.stdout[:600]}")
    if wanted.startswith("Unknown") and wanted.split(": ")[1] not in open(path).readlines()[int(run.stdout.split(":")[1]) - 1]:
        sys.exit(f"this doesn't name the line of the unknown word: {run.stdout}")
END
