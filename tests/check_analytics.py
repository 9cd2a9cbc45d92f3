#!/usr/bin/env python3
"""A new player's day against a gateway on this machine, with the game killed twice in the middle of things: every event
that was flushed arrives once, in order and signed, with the keys and kinds of values that analytics_events.txt lists.
Further arguments: the races of a day, the days, the profile and the first date."""
import argparse
import base64
import collections
import hmac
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
SIGNED = "id name type session_id created_at advertising_id bundle_id platform developer_device_id".split()
FLUSH_BATCH = 10  # a kill may cost fewer events than this
KINDS = {"int": int, "float": float, "text": str, "bool": bool}
ATTRIBUTION = json.loads((ROOT / "content/settings/AttributionSettings.json").read_text())
TOKENS = {event["token"] for event in ATTRIBUTION["events"]} | {
    one["androidToken"] for one in ATTRIBUTION["CupCompleteAdjustTokens"] + ATTRIBUTION["ReachPoolAdjustTokens"]}
EXPECTED = set("""game_start game_finish render_perf start_boost_touch free_revive_shown free_revive_used gem_revive_shown
                  gem_revive_used""".split())
OF_HAND_MADE_RACE = {"ftue_jump_death", "ftue_level_complete"}


def read_catalogue():
    """Gives each name its forms: lists of (key, kind, is optional)."""
    forms = collections.defaultdict(list)
    text = (ROOT / "tests/analytics_events.txt").read_text().replace("\n ", " ")
    for name, *words in (line.split() for line in text.splitlines() if line and not line.startswith("#")):
        form = []
        for word in words:
            key, _, kind = word.partition(":")
            form += [(key.rstrip("?"), KINDS[kind], key.endswith("?"))] if kind else forms[word][0]
        forms[name].append(form)
    return forms


def fits(values, form):
    wanted = [(key, kind) for key, kind, is_optional in form if not is_optional or key in values]
    return [(key, type(value)) for key, value in values.items()] == wanted


def signature(event):
    text = json.dumps({key: event[key] for key in SIGNED}, separators=(",", ":"), ensure_ascii=False)
    return base64.b64encode(hmac.digest(KEY.encode(), base64.b64encode(text.encode()), "sha256")).decode()


class Gateway(http.server.BaseHTTPRequestHandler):
    batches, repeated = [], 0

    def do_POST(self):
        body = self.rfile.read(length := int(self.headers["Content-Length"]))
        if len(body) < length:  # killed while it was sending
            return
        if body in Gateway.batches:  # killed between the answer and the file's removal
            Gateway.repeated += 1
        else:
            Gateway.batches.append(body)
        self.send_response(200)
        self.send_header("Content-Length", "0")
        self.end_headers()

    def log_message(self, *_):
        pass

    @staticmethod
    def events():
        return [event for batch in Gateway.batches for event in json.loads(batch)]


class KilledTwice(Career):
    def __init__(self, *arguments):
        super().__init__(*arguments)
        self.launches = []  # the names that each has tracked, and whether it was killed
        self.has_fallen = False

    def start(self):
        super().start()
        if self.starts == 1:
            self.game.do(answer="privacy")
            self.game.do(ask="privacy")

    def stop(self, killed):
        super().stop(killed)
        assert not any(KEY in line for line in self.game.logged("")), "the key is logged"
        log = Path(self.data) / "analytics.log"
        names = [line.split()[1] for line in log.read_text().splitlines()]
        self.launches.append(([name for name in names if name not in TOKENS], killed))
        log.unlink()

    def mishap(self):
        if self.launches and sum(killed for _, killed in self.launches) < 2:
            self.game.do(wait=self.chance.uniform(0, 8))
            self.stop(killed=True)
            self.start()

    def ride(self):
        """The first cup's hand-made race is measured, its falls too."""
        cup = self.game.state("cup")
        if (cup["cup"], cup["round"]) == (1, 4) and not self.has_fallen:
            self.has_fallen = True
            self.game.do(wait=6)
            self.game.do(fall="off")
            self.game.do(until="screen ReviveScreen")
        else:
            super().ride()

    def first_cup(self):
        """In its very first race he falls and comes back: for free, then for gems."""
        self.start()
        self.game.do(until="screen InGameScreen", within=60)
        self.game.do(powers={}, gems=100)
        for way in "Free", "Gems":
            self.game.do(hand="aim", background=True)
            self.game.do(wait=6)
            self.game.do(fall="off")
            self.game.do(until="screen ReviveScreen")
            self.game.do(wait=1)
            self.game.do(tap=next(one["place"] for one in self.game.state("controls") if one["name"] == way))
            self.game.do(until="screen InGameScreen")
        self.game.do(hand="aim")
        while self.game.state("cup")["cup"] == 1:
            assert len(self.outcomes) < 15, "the first cup is never won"
            self.race()
        self.stop(killed=False)


def play(program, races="2", days="1", profile="cups", date="2026-01-15T12:00:00"):
    with tempfile.TemporaryDirectory() as data:
        career = KilledTwice(argparse.Namespace(seed=1, date=date, profile=profile, pictures=None, verbose=False,
                                                program=program, hand="aim", races=int(races)), data)
        career.first_cup()
        for day in range(1, int(days) + 1):
            career.day(day)
        launches = list(career.launches)
        career.start()  # sends what is left, at its first tick
        career.game.do(wait=1)
        deadline = time.monotonic() + 60
        while not any(event["app_open_count"] > len(launches) for event in Gateway.events()):
            assert time.monotonic() < deadline, "the last start sent nothing"
            time.sleep(0.2)
        career.stop(killed=False)
        return launches, EXPECTED | OF_HAND_MADE_RACE if profile == "cups" else EXPECTED


server = http.server.HTTPServer(("127.0.0.1", 0), Gateway)
threading.Thread(target=server.serve_forever, daemon=True).start()
os.environ.update(FLUMEWAY_ANALYTICS_GATEWAY=f"http://127.0.0.1:{server.server_port}/", FLUMEWAY_TRACKING_KEY=KEY,
                  no_proxy="127.0.0.1")
launches, expected = play(*sys.argv[1:])
events = [event for event in Gateway.events() if event["app_open_count"] <= len(launches)]

assert sum(killed for _, killed in launches) == 2 and Gateway.repeated <= 2
assert [event["app_open_count"] for event in events] == sorted(event["app_open_count"] for event in events)
for number, (tracked, killed) in enumerate(launches, 1):
    arrived = [event["name"] for event in events if event["app_open_count"] == number]
    assert arrived == tracked[:len(arrived)], (number, arrived, tracked)
    assert len(tracked) - len(arrived) < (FLUSH_BATCH if killed else 1), (number, tracked[len(arrived):])
    races = [event for event in events if event["app_open_count"] == number and event["name"] in ("game_start", "game_finish")]
    left = [pair for pair in zip(races, races[1:]) if pair[0]["name"] == pair[1]["name"] == "game_finish"]
    assert not any(after["data"]["status"] for _, after in left), "a race is won twice"
    experiments = [[event["context"]["ab_context"] for event in pair] for pair in left]
    assert all(before == after for before, after in experiments), experiments
assert len({event["id"] for event in events}) == len(events)
assert len({event["user_id"] for event in events}) == 1 and events[0]["user_id"]

forms = read_catalogue()
for event in events:
    name, context = event["name"], event.get("context", {})
    assert event["tracking_id"] == signature(event), event
    assert fits({key: event[key] for key in event if key not in ("data", "context")}, forms["RECORD"][0]), event
    if name in forms:
        assert any(fits(context, form) for form in forms[name]), (name, context)
        assert event["type"] == ("app" if name in ("game_start", "game_finish") else "custom"), event
    if name == "game_finish":
        assert fits(json.loads(context["ab_context"]), forms["EXPERIMENTS"][0]), context["ab_context"]

finish = [event for event in events if event["name"] == "game_finish" and not event["data"]["egps_used"]][0]
ridden = finish["context"]["time_on_tube"] + finish["context"]["time_in_air"]
assert ridden > 5 and abs(finish["data"]["game_duration"] / 1000 - ridden) < 0.2 * ridden, finish
seen = collections.Counter(event["name"] for event in events)
assert expected <= seen.keys(), expected - seen.keys()
print(len(events), "events:", dict(seen))
print("never seen:", *(name for name in forms if name not in seen and not name.isupper()))
