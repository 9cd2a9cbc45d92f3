#!/usr/bin/env python3
"""Advertisements and the store answer when the player has long gone on, or never: nothing pulls him away from where he
is, no page locks him in, and he has what he paid for, once."""
import collections
import sys
import tempfile
import unittest
from datetime import datetime
from pathlib import Path

sys.path.insert(0, str(Path(__file__).resolve().parent.parent / "tools"))
from running_game import PROGRAM, RunningGame

PROGRAM = sys.argv.pop(1) if len(sys.argv) > 1 and Path(sys.argv[1]).is_file() else PROGRAM

RIDE = [dict(tap="Play"), dict(until="screen InGameScreen", within=20)]
FALL = [*RIDE, dict(wait=2), dict(fall="off"), dict(until="screen ReviveScreen", within=8), dict(wait=1)]
RESULT = [dict(tap="Play"), dict(finish=2), dict(until="screen EliminationRaceScreen", within=20)]
SHOP = [dict(tap="Shop"), dict(wait=1)]
HOME = [dict(tap="Home"), dict(wait=3)]
SHOT = [dict(tap="Slingshot"), dict(until="slingshot Idle", within=20), dict(pull=1),
        dict(until="slingshot Landed", within=60), dict(onward="menu")]
PACK = [dict(leave="race"), dict(until="screen CardPackScreen", within=20)]

# A way to a button, the way on before its answer comes, where the player is by then, and what proves that he was paid:
# coins and gems, and further steps.
Late = collections.namedtuple("Late", "profile way button question onward there gain proof")
LATE_SECONDS = 160
LATE = {
    "a revival": Late("defaults", FALL, "Video", "rewarded",
                      [dict(wait=2), dict(tap="Refuse"), dict(onward="menu")], [], (0, 0), RIDE),
    "a pack for a video": Late("defaults", SHOP, "dealcommoncardpack/Claim", "rewarded",
                               [dict(wait=3), *HOME], RIDE, (0, 0), PACK),
    "an offer": Late("offer", [dict(open="SpecialOfferPromptPopup"), dict(wait=1)], "Buttons/Buy", "purchase",
                     [dict(tap="NoThanks", within=5)], RIDE, (3500, 550), []),
    "a bundle": Late("live", SHOP, "mediumbundle/Buy", "purchase", [dict(wait=125), *HOME], RESULT, (0, 1600), PACK),
    "a start with the shark": Late("live", [], "Shark start video", "rewarded", [dict(wait=3)], SHOP, (0, 0),
                                   [*HOME, *SHOT, dict(answer="rewarded", success=False), dict(tap="Shark start video"),
                                    dict(until="power shark", within=20)]),
}

# What is never answered, and what the player still reaches.
NEVER = {
    "a result": ("live", [dict(tap="Play"), dict(finish=20), dict(wait=6), dict(answer="rewarded", after=1, times=0),
                          dict(tap="MeterVideo"), dict(tap="MeterNextTry"), dict(wait=4), dict(tap="MeterNextTry"),
                          dict(until="ready", within=20)]),
    "gems for a revival": ("defaults", [dict(powers={}, gems=-10), *FALL,
                                        dict(answer="rewarded", after=1, success=False), dict(tap="Video"),
                                        dict(answer="purchase", times=0), dict(tap="Gems", within=6), dict(wait=121),
                                        dict(tap="Refuse"), dict(until="ready", within=20)]),
    "a video before the race": ("defaults", [dict(powers={}, gems=500), dict(answer="rewarded", after=1, times=0),
                                             dict(tap="Bubble video"), dict(wait=3), *FALL, dict(tap="Gems", within=1),
                                             dict(until="screen InGameScreen", within=5)]),
    "the studio's own network": ("adnetwork", [dict(answer="rewarded", after=1, times=0), dict(tap="Bubble video"),
                                               dict(wait=605), *SHOP, *HOME, dict(tap="Bubble video")]),
}


class Answers(unittest.TestCase):
    def launch(self, profile):
        data = tempfile.TemporaryDirectory()
        self.addCleanup(data.cleanup)
        self.game = RunningGame("--data", data.name, "--profile", profile, "--seed", 1, "--frame-rate", 20,
                                program=PROGRAM)
        self.addCleanup(self.game.kill)
        self.play([dict(answer="notifications"), dict(until="ready", within=60), dict(cup=4, round=1),
                   dict(onward="menu")])

    def play(self, steps):
        for step in steps:
            self.game.do(**step)

    def look(self):
        now = self.game.state("screen")
        return datetime.fromisoformat(now["date"]), (now["screen"], now["popup"], now["phase"])

    def balances(self):
        balances = self.game.state("balances")
        return balances["Coins"], balances["Gems"]

    def place(self, button):
        return next(one["place"] for one in self.game.state("controls") if one["path"].endswith("/" + button))

    def test_a_late_answer_leaves_the_player_where_he_is(self):
        for name, late in LATE.items():
            with self.subTest(name):
                self.launch(late.profile)
                self.play(late.way)
                button = self.place(late.button)
                self.game.do(answer=late.question, after=1, late=LATE_SECONDS)
                asked, before = self.look()[0], self.balances()
                self.game.do(tap=button)
                self.play(late.onward)
                self.game.do(wait=LATE_SECONDS - 20 - (self.look()[0] - asked).seconds)
                self.play(late.there)
                places = []
                while (self.look()[0] - asked).seconds < LATE_SECONDS + 8:
                    places.append(self.look()[1])
                    self.game.do(wait=0.5)
                self.assertEqual(len(set(places)), 1, places)
                for now, then, gain in zip(self.balances(), before, late.gain):
                    self.assertIn(now - then, range(gain, gain + 100))  # some lie on the way
                self.play(late.proof)

    def test_a_video_pays_where_the_player_waits(self):
        for seconds, late in (70, 0.5), (5, 3):
            with self.subTest(seconds=seconds, late=late):
                self.launch("defaults")
                self.play([*SHOP, dict(answer="rewarded", after=seconds, late=late)])
                self.game.do(tap=self.place("dealcommoncardpack/Claim"))
                self.game.do(until="screen CardPackScreen", within=75)

    def test_silence_locks_nobody_in(self):
        for name, (profile, steps) in NEVER.items():
            with self.subTest(name):
                self.launch(profile)
                self.play(steps)


if __name__ == "__main__":
    unittest.main(warnings="ignore")
