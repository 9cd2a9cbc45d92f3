#!/usr/bin/env python3
"""Every way out of a round's screen, with its video watched, refused, crossed by a second press and never answered,
and with the game killed along the way: the coins are paid once, and the cup moves once.
Each road takes one of the cases in turn; with --all it takes every one."""
import collections
import sys
import tempfile
import unittest
from pathlib import Path

sys.path.insert(0, str(Path(__file__).resolve().parent.parent / "tools"))
from running_game import PROGRAM, RunningGame

IS_THOROUGH = "--all" in sys.argv
sys.argv = [word for word in sys.argv if word != "--all"]
PROGRAM = sys.argv.pop(1) if len(sys.argv) > 1 and Path(sys.argv[1]).is_file() else PROGRAM

# `wins` rounds are won before the one that counts. Where the player stands is (cup, round): after the road, and after
# a kill, which sets an ordinary cup back to its first round.
Road = collections.namedtuple("Road", "profile cup round wins place button after after_kill")
ROADS = {
    "next round": Road("live", 3, 1, 0, 2, "MeterNext", (3, 2), (3, 1)),
    "next round, without the meter": Road("defaults", 3, 1, 0, 2, "Next", (3, 2), (3, 1)),
    "next round of the first cup": Road("live", 1, 1, 0, 2, "MeterNext", (1, 2), (1, 2)),
    "eliminated": Road("live", 3, 2, 0, 9, "MeterNextTry", (3, 1), (3, 1)),
    "cup won": Road("live", 3, 3, 0, 2, "MeterClaim", (4, 1), (4, 1)),
    "first cup won": Road("live", 1, 3, 0, 2, "MeterClaim", (2, 1), (2, 1)),
    "area race won": Road("map", 1, 1, 0, 2, "Continue", (1, 2), (1, 2)),
    "area race lost": Road("map", 1, 1, 0, 20, "MeterNextTry", (1, 1), (1, 1)),
    "area unlocked": Road("map", 1, 1, 3, 1, "MeterClaim", (2, 1), (2, 1)),
}
PLACE_COINS = {1: 100, 2: 60}
VIDEOS = {"watched": {}, "refused": {"success": False}, "never answered": {"times": 0}}


def cases(all_cases):
    for turn, (name, road) in enumerate(ROADS.items()):
        for case in all_cases if IS_THOROUGH else [all_cases[turn % len(all_cases)]]:
            yield name, road, case


class RoundExits(unittest.TestCase):
    def launch(self, road):
        self.game = RunningGame("--data", self.data.name, "--profile", road.profile, "--seed", 1, "--frame-rate", 20,
                                program=PROGRAM)
        self.addCleanup(self.game.kill)
        self.game.do(until="ready", within=60)

    def reach_result(self, road):
        self.data = tempfile.TemporaryDirectory()
        self.addCleanup(self.data.cleanup)
        self.launch(road)
        self.game.do(cup=road.cup, round=road.round)
        for place in [1] * road.wins + [road.place]:
            self.game.do(onward="menu")
            self.before = self.game.state("payments")
            self.game.do(tap="Play")
            self.game.do(finish=place)
        self.coins = PLACE_COINS.get(road.place, 10)

    def control(self, is_wanted):
        for _ in range(40):
            if found := [control for control in self.game.state("controls") if is_wanted(control)]:
                return found[0]
            self.game.do(wait=0.5)
        self.fail("no such control")

    def leave_button(self, road):
        return self.control(lambda control: control["name"] == road.button)["place"]

    def paid(self):
        """Coins of this round's end since the last look: without a video, and with one."""
        now = self.game.state("payments")
        return [now.get(key, 0) - self.before.get(key, 0) for key in ("level_end", "level_end_rv")]

    def arrive(self, where):
        self.game.do(onward="race")
        cup = self.game.state("cup")
        self.assertEqual((cup["cup"], cup["round"]), where)

    def end(self):
        self.assertEqual(self.game.errors(), [])
        self.assertEqual(self.game.quit(), 0)

    def test_each_road_pays_once_and_moves_once(self):
        for name, road, video in cases([None, *VIDEOS]):
            with self.subTest(road=name, video=video):
                self.reach_result(road)
                leave, offer = self.leave_button(road), self.control(lambda control: control["video"])["place"]
                if video:
                    self.game.do(answer="rewarded", after=1, **VIDEOS[video])
                    self.game.do(tap=offer)
                    self.game.do(tap=leave)  # while the video is on its way
                    self.game.do(wait=605 if video == "never answered" else 3)  # until the game gives it up
                if video != "watched":  # while one is on its way, "Next" may have led on and paid
                    self.assertIn(self.paid(), ([0, 0], [self.coins, 0]) if video else ([0, 0],))
                    self.game.do(tap=leave)
                    self.game.do(tap=offer)  # too late
                self.arrive(road.after)
                plain, multiplied = self.paid()
                if video == "watched":
                    self.assertIn(plain, (0, self.coins))  # who leaves during the video gets the rest at its end
                    self.assertIn((plain + multiplied) / self.coins, (2, 3, 5))
                else:
                    self.assertEqual([plain, multiplied], [self.coins, 0])
                self.end()

    def test_a_kill_at_any_wait_loses_nothing_and_doubles_nothing(self):
        for name, road, seconds_after_press in cases([None, 0.1, 1.7, 4]):
            with self.subTest(road=name, killed=seconds_after_press):
                self.reach_result(road)
                if seconds_after_press:
                    self.game.do(tap=self.leave_button(road))
                self.game.do(wait=seconds_after_press or 0.1)
                paid_before_kill = self.paid()[0]
                balance = self.game.state("balances")["Coins"]
                self.game.kill(once_written=True)
                self.launch(road)
                self.before = {}
                self.assertEqual(self.paid(), [self.coins - paid_before_kill, 0])
                self.assertGreaterEqual(self.game.state("balances")["Coins"], balance + self.paid()[0])
                self.arrive(road.after_kill)
                self.end()


if __name__ == "__main__":
    unittest.main(warnings="ignore")
