#!/usr/bin/env python3
"""The slingshot through the finger: what a shot costs and pays, the end of the event, and the races around it."""
import sys
import tempfile
import unittest
from pathlib import Path

sys.path.insert(0, str(Path(__file__).resolve().parent.parent / "tools"))
from running_game import PROGRAM, RunningGame

PROGRAM = sys.argv.pop(1) if len(sys.argv) > 1 and Path(sys.argv[1]).is_file() else PROGRAM


class Slingshot(unittest.TestCase):
    def launch(self, *options, profile="live", date="2027-12-10T12:00:00Z"):
        self.game = RunningGame("--data", self.data.name, "--profile", profile, "--seed", 1, "--frame-rate", 25,
                                "--date", date, *options, program=PROGRAM)
        self.addCleanup(self.game.kill)
        self.do, self.state = self.game.do, self.game.state
        self.do(until="ready", within=60)

    def begin(self, cup_round=1, **options):
        self.data = tempfile.TemporaryDirectory()
        self.addCleanup(self.data.cleanup)
        self.launch(**options)
        self.do(cup=4, round=cup_round)

    def tearDown(self):
        self.assertEqual(self.game.errors(), [])

    def shoot(self, share=1, **aim):
        self.do(pull=share, **aim)
        self.do(until="slingshot Landed")
        self.do(wait=1)
        return self.state("slingshot")

    def balance(self, currency):
        return self.state("balances")[currency]

    def test_only_a_real_pull_costs_a_ticket_and_a_video_brings_more(self):
        self.begin()
        self.do(slingshot=5, stats=15, tickets=2, steady=True)
        self.do(pull=3.2 / 6)
        self.assertEqual((self.state("slingshot")["phase"], self.balance("SlingshotTicket")), ("Idle", 2))
        weak = self.shoot(3.3 / 6)["distance"]
        self.do(tap="Next")
        self.assertGreater(self.shoot()["distance"], 1.5 * weak)
        self.do(tap="Next")
        self.do(pull=1)
        self.do(wait=1)
        self.do(tap="Close")
        self.do(pull=1)
        self.do(wait=1)
        self.do(tap="Video")
        self.do(tap="Reward", within=60)
        self.shoot()
        self.assertEqual(self.balance("SlingshotTicket"), 1)

    def test_a_run_is_paid_once_whatever_follows_the_video_button(self):
        self.begin()
        self.do(slingshot=5, tickets=9)
        for then, multipliers in (("Next", [1]), ("Reward", [2, 3, 5])):
            before = self.balance("SlingCoin")
            reward = self.shoot()["reward"]
            self.do(wait=4)
            self.do(tap="Video")
            self.do(tap=then, within=60)
            self.do(until="slingshot Idle")
            self.do(wait=3)
            self.assertIn((self.balance("SlingCoin") - before) / reward, multipliers)
            self.assertEqual(self.balance("owed"), 0)

    def test_a_shot_is_paid_although_the_game_is_killed_as_its_result_comes(self):
        self.begin()
        self.do(slingshot=5)
        reward = self.shoot()["reward"]
        self.game.kill(once_written=True)
        self.launch()
        self.assertEqual((self.balance("SlingCoin"), self.balance("owed")), (reward, 0))

    def test_the_last_pool_pays_and_closes_the_mode_although_the_game_is_killed(self):
        self.begin()
        coins, cards = self.balance("Coins"), self.state("progress")["cards"]
        self.do(slingshot=14, stats=105, tickets=1, steady=True)
        self.assertTrue(self.shoot()["reached"])
        self.do(wait=6)
        self.game.kill(once_written=True)
        self.launch(date="2027-12-13T11:50:00Z")
        self.do(onward="menu")
        now, balances = self.state("slingshot"), self.state("balances")
        self.assertEqual((now["pool"], now["levels"]), (1, [1, 1, 1]))
        self.assertEqual((balances["SlingCoin"], balances["SlingshotTicket"], balances["owed"]), (0, 6, 0))
        self.assertGreaterEqual(balances["Coins"], coins + 2100)
        self.assertGreater(self.state("progress")["cards"], cards)
        self.do(tap="Slingshot")
        self.do(wait=3)
        self.assertEqual(self.state("screen")["phase"], "menu")
        self.do(clock=660)
        self.do(onward="menu")  # the shop's prompt is due too
        self.do(link="flumeway://slingshot")
        self.do(until="slingshot Idle")

    def test_a_video_upgrades_once_after_a_bought_level(self):
        def upgrade_speed():
            self.do(wait=1)
            button = [one for one in self.state("controls") if one["path"].endswith("Speed/Upgrade")]
            if button:
                self.do(tap=button[0]["place"])
            return button and button[0]["video"]
        self.begin(profile="slingshot-endless")
        self.do(slingshot=5, stats=5)
        self.shoot()
        self.do(tap="Next")
        self.do(until="slingshot Idle")
        while (is_video := upgrade_speed()) is False:
            pass
        self.assertTrue(is_video)
        level, coins = self.state("slingshot")["levels"][0], self.balance("SlingCoin")
        self.do(tap="Reward", within=60)
        self.assertEqual(upgrade_speed(), [])
        self.assertEqual((self.state("slingshot")["levels"][0], self.balance("SlingCoin")), (level + 1, coins))

    def test_rivals_are_beaten_by_the_furthest_shot(self):
        self.begin(profile="defaults")
        self.do(slingshot=3, stats=1, tickets=9)
        self.do(pull=1)
        self.do(tap="Next", within=30)
        self.assertEqual([self.state("slingshot")[key] for key in ("place", "pool")], [9, 3])
        self.do(slingshot=3, stats=30)
        self.do(pull=1)
        self.do(tap="Next", within=30)
        self.assertEqual([self.state("slingshot")[key] for key in ("place", "pool")], [1, 4])

    def test_a_race_after_the_mode_is_the_same_race(self):
        def race():
            self.do(onward="menu")
            self.do(race=7)
            self.do(onward="menu")
            self.do(tap="Play")
            self.do(hand="idle")
            return self.state("hand"), self.state("cup")
        self.begin()
        alone = race()
        self.begin()
        self.do(slingshot=1, stats=9)
        self.assertTrue(self.shoot()["reached"])
        self.assertEqual(race(), alone)

    def test_a_shot_after_a_race_is_the_same_shot(self):
        def distance():
            self.do(slingshot=5, stats=15, tickets=1, steady=True)
            return self.shoot()["distance"]
        self.begin()
        alone = distance()
        self.begin()
        self.do(onward="menu")
        self.do(tap="Play")
        self.do(hand="idle")
        self.do(onward="menu")
        self.assertEqual(distance(), alone)

    def test_a_link_at_launch_opens_it(self):
        self.begin()
        self.do(onward="menu")
        self.game.quit()
        self.launch("--link", "flumeway://slingshot")
        self.do(tap="Later")  # a second launch asks about notifications, and the game stands still for that
        self.do(until="slingshot Idle", within=10)

    def test_the_next_pool_waits_for_the_interstitial(self):
        self.begin(profile="slingshot-endless")
        self.do(slingshot=1, stats=9, tickets=1, steady=True)
        reward = self.shoot()["reward"]
        self.do(tap="Claim")
        self.do(wait=1)
        self.do(tap="Close")
        before = self.balance("SlingCoin")
        self.do(answer="interstitial", after=8)
        self.do(tap="Next")
        self.do(wait=6)
        self.assertEqual(self.state("slingshot")["phase"], "Landed")
        self.do(until="slingshot Idle", within=10)
        self.assertEqual(self.balance("SlingCoin"), before + reward)

    def test_it_opens_after_a_cup_and_restarts_leave_nothing_behind(self):
        self.begin(cup_round=3)
        self.do(onward="menu")
        self.do(tap="Play")
        self.do(finish=1)
        self.do(onward="menu")
        self.assertEqual(self.state("slingshot")["shots"], 1)
        counts = []
        for _ in range(8):
            self.do(slingshot=2, tickets=1)
            self.shoot(0.6)
            self.do(wait=3)
            counts.append(self.state("slingshot")["objects"])
        self.assertLessEqual(counts[-1], max(counts[:4]) + 10, counts)  # chance decides between coins and gems
        self.do(link="flumeway://slingshot")  # leads to where the player is
        self.do(tap="Back")
        self.do(wait=10)
        self.assertEqual(self.state("screen")["phase"], "menu")


if __name__ == "__main__":
    unittest.main(warnings="ignore")
