#!/usr/bin/env python3
"""The game is killed while a page still shows a purchase: price and gain are stored together, once."""
import sys
import tempfile
import unittest
from pathlib import Path

sys.path.insert(0, str(Path(__file__).resolve().parent.parent / "tools"))
from running_game import PROGRAM, RunningGame

PROGRAM = sys.argv.pop(1) if len(sys.argv) > 1 and Path(sys.argv[1]).is_file() else PROGRAM

# By profile: the button, its price, and how many purchases the powers show.
PAGES = {
    "defaults": ("Upgrade", 500, lambda powers: sum(level + 1 for level in powers["levels"].values())),
    "live": ("Buy", 700, lambda powers: powers["progress"]["Level"]),
    "sharks": ("Upgrade", 65, lambda powers: powers["progress"]["SharkSpeedLevel"]),
}


class PowerPurchases(unittest.TestCase):
    def launch(self, data, profile):
        game = RunningGame("--data", data, "--profile", profile, "--seed", 1, "--frame-rate", 20, program=PROGRAM)
        self.addCleanup(game.kill)
        game.do(until="ready", within=60)
        return game

    def test_a_kill_loses_nothing_and_doubles_nothing(self):
        for profile, (button, price, count) in PAGES.items():
            with self.subTest(profile), tempfile.TemporaryDirectory() as data:
                game = self.launch(data, profile)
                game.do(cup=4, round=1)
                game.do(onward="menu")
                game.do(powers={"Level": 1}, coins=5000)
                game.do(tap="Powers")
                game.do(wait=1.5)
                coins, bought = game.state("balances")["Coins"], count(game.state("powers"))
                game.do(tap=button)
                game.do(wait=0.2)
                self.assertEqual(game.errors(), [])
                game.kill(once_written=True)
                game = self.launch(data, profile)
                self.assertEqual((coins - game.state("balances")["Coins"], count(game.state("powers")) - bought), (price, 1))


if __name__ == "__main__":
    unittest.main(warnings="ignore")
