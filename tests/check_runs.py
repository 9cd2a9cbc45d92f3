#!/usr/bin/env python3
"""What tools rely on when they run the game: typed steps, exit codes, dates and frame rates."""
import os
import subprocess
import sys
import tempfile
import unittest
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent
sys.path.insert(0, str(ROOT / "tools"))
from running_game import Failure, RunningGame

PROGRAM = sys.argv.pop(1)
SIGHT = "DISPLAY", "VIDEODRIVER", "RUNTIME_DIR"  # in the last one a desktop is found that nobody has named
BLIND = {name: value for name, value in os.environ.items() if not name.endswith(SIGHT)}


class Runs(unittest.TestCase):
    def test_a_failed_step_says_why_and_the_run_goes_on(self):
        game = RunningGame(program=PROGRAM)
        for step, why in [({"wait": "x"}, "must be number"), ({"tap": []}, "must be text|pair"),
                          ({"wait": 1, "secs": 2}, "takes no 'secs'"), ({"until": "screen Mainmenu"}, "no such view"),
                          ({"dance": 1}, "no step 'dance'")]:
            with self.subTest(step), self.assertRaises(Failure) as failure:
                game.do(**step)
            self.assertIn(why, str(failure.exception))
        game.do(wait=1)
        self.assertEqual(game.quit(), 0)

    def test_only_an_expected_error_leaves_the_run_sound(self):
        for profile, expected, code in [("nonsense", None, 1), ("nonsense", "named nonsense", 0),
                                        ("nonsense", "something else", 1), ("live", "never logged", 1)]:
            with self.subTest(profile=profile, expected=expected):
                game = RunningGame("--profile", profile, program=PROGRAM)
                if expected:
                    game.do(expect=expected)
                game.do(wait=2)
                self.assertEqual(game.quit(), code)

    def test_the_date_moves_with_frames_clock_and_background(self):
        game = RunningGame("--date", "2026-11-30T23:59:00Z", "--frame-rate", 1, program=PROGRAM)
        game.do(clock=-3600)  # each of these takes a frame
        game.do(background=7200)
        self.assertEqual(game.state("screen")["date"], "2026-12-01 00:59:02")
        game.kill()

    def test_nobody_waits_for_a_game_that_no_display_shows(self):
        for display in {}, {"DISPLAY": ":no-such"}, {"SDL_VIDEODRIVER": ""}:
            with tempfile.TemporaryDirectory() as data:
                run = subprocess.run([PROGRAM, "--data", data], env=BLIND | display, capture_output=True, text=True, timeout=60)
            self.assertIn("there is no display", run.stderr)
            self.assertEqual(run.returncode, 1)

    def test_pictures_need_no_display_though_a_driver_for_one_is_chosen(self):
        run = subprocess.run([PROGRAM, "--offscreen", "--script", "-"], env=BLIND | {"SDL_VIDEODRIVER": "x11"}, input="",
                             capture_output=True, text=True)
        self.assertEqual(run.returncode, 0, run.stderr)

    def test_content_and_recordings_that_cannot_be_reached_fail_the_run(self):
        with tempfile.TemporaryDirectory() as empty:
            for options, why in [(["--content", empty, "--check-assets"], "there is no game in"),
                                 (["--sound", empty, "--script", "-"], "cannot be recorded")]:
                with self.subTest(options):
                    run = subprocess.run([PROGRAM, "--headless", *options], input="", capture_output=True, text=True)
                    self.assertIn(why, run.stderr)
                    self.assertEqual(run.returncode, 1)

    def test_the_options_can_be_read_before_the_first_build(self):
        told = [subprocess.run([program, "--help"], capture_output=True).stdout for program in (ROOT / "play", PROGRAM)]
        self.assertEqual(*told)


unittest.main(warnings="ignore")
