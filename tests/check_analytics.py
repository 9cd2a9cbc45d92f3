#!/usr/bin/env python3
"""A player's races, with the game killed twice, against a gateway on this machine: every event that was flushed arrives
once, in order, signed, and with values of the right kinds. A second argument is the number of races between kills."""
import argparse
import collections
import http.server
import json
import os
import runpy
import sys
import tempfile
import threading
import time
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent
sys.path.insert(0, str(ROOT / "tools"))
Career = runpy.run_path(str(ROOT / "tools/career"))["Career"]

KEY = "a-key-for-this-test"
TOKENS = {event["token"] for event in json.loads((ROOT / "content/settings/AttributionSettings.json").read_text())["events"]}
DEFAULT = {"coin_balance": int, "gem_balance": int, "xp_balance": int, "character": str, "glider": str, "floatie": str,
           "level": str, "cup_index": int, "race_number": str}
RACE = {**DEFAULT, "total_races": int, "level_seed": str, "slingshot_tickets_balance": str}
KINDS = {"game_start": {**RACE, "levelNumber": int, "race_slot": int, "seed_source": str, "camera_mode": str},
         "game_finish": {**RACE, "qualified_position": int, "kills": int, "powerups_used": str, "gameCount": int,
                         "cupCount": int, "ab_context": str},
         "start_boost_touch": {**DEFAULT, "is_successful": bool}}
batches = []


class Gateway(http.server.BaseHTTPRequestHandler):
    def do_POST(self):
        body = self.rfile.read(int(self.headers["Content-Length"]))
        if body not in batches:  # a kill between the answer and the file's removal repeats that file
            batches.append(body)
        self.send_response(200)
        self.send_header("Content-Length", "0")
        self.end_headers()

    def log_message(self, *_):
        pass


def arrived():
    return [event for batch in batches for event in json.loads(batch)]


server = http.server.HTTPServer(("127.0.0.1", 0), Gateway)
threading.Thread(target=server.serve_forever, daemon=True).start()
os.environ.update(FLUMEWAY_ANALYTICS_GATEWAY=f"http://127.0.0.1:{server.server_port}/", FLUMEWAY_TRACKING_KEY=KEY,
                  no_proxy="127.0.0.1")
races = int(sys.argv[2]) if len(sys.argv) > 2 else 1

with tempfile.TemporaryDirectory() as data:
    career = Career(argparse.Namespace(seed=1, date="2026-01-15T12:00:00", profile="live", pictures=None, verbose=False,
                                       program=sys.argv[1], hand="aim"), data)
    career.mishap = lambda: None
    for _ in range(2):
        career.start()
        for _ in range(races):
            career.race()
        career.to_menu()
        career.wander(5 * races)
        career.game.do(background=1)
        career.stop(killed=True)
    lines = (Path(data) / "analytics.log").read_text().splitlines()
    flushed = [line.split(" (")[0].split()[-1] for line in lines if " (" in line]
    flushed = [name for name in flushed if name not in TOKENS]
    career.start()
    career.game.do(wait=1)
    deadline = time.monotonic() + 40
    while len(arrived()) < len(flushed) and time.monotonic() < deadline:
        time.sleep(0.2)
    career.stop(killed=False)
    assert not any(KEY in line for line in career.game.logged("")), "the key is logged"

events = arrived()[:len(flushed)]
assert [event["name"] for event in events] == flushed, ([event["name"] for event in events], flushed)
assert len({event["id"] for event in events}) == len(events)
assert len({event["tracking_id"] for event in events}) == len(events) and all(event["user_id"] for event in events)
for event in events:
    for key, kind in KINDS.get(event["name"], {}).items():
        assert type(event["context"].get(key)) is kind, (event["name"], key, event["context"])
starts = [event["context"]["levelNumber"] for event in events if event["name"] == "game_start"]
assert len(starts) >= 2 * races and starts == list(range(1, len(starts) + 1)), starts
records = [event["name"] for event in events if event["name"] in ("game_start", "game_finish")]
assert ("game_finish", "game_finish") not in zip(records, records[1:]), "a race is reported twice"
finish = next(event for event in events if event["name"] == "game_finish")
ridden = finish["context"]["time_on_tube"] + finish["context"]["time_in_air"]
assert ridden > 5 and abs(finish["data"]["game_duration"] / 1000 - ridden) < 0.2 * ridden, finish
print(dict(collections.Counter(flushed)))
