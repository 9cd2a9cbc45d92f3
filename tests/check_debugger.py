#!/usr/bin/env python3
"""Presses every button of every page of the debugger, in the menu and in a race; then wipes everything."""
import sys
import tempfile
from pathlib import Path

sys.path.insert(0, str(Path(__file__).resolve().parent.parent / "tools"))
from running_game import Failure, RunningGame

PROGRAM = sys.argv[1]
TYPED = {"Load Seed": "7"}  # elsewhere what the field suggests


def check(holds, what):
    if not holds:
        raise Failure(what)


def start(*options):
    game = RunningGame(*options, program=PROGRAM)
    game.do(until="ready")
    game.do(wait=1)
    return game


def errors_of(game):
    return [line for line in game.errors() if "Applied Preset" not in line]


def finish(game):
    game.quit()
    errors = errors_of(game)
    check(not errors, "\n".join(dict.fromkeys(errors)))


def press_everything(in_race):
    game = start("--debugger")
    game.do(cup=5)
    for page in game.state("debugger")["pages"]:
        game.do(debugger=page)
        for number, row in enumerate(game.state("debugger")["rows"]):
            if not row.keys() & {"placeholder", "on", "copies"} or row["label"] == "Reset All":
                continue
            try:
                game.do(debugger=False)
                now = game.state("screen")
                if not in_race and (now["phase"] != "menu" or now["popup"]):
                    game.do(onward="menu")
                elif in_race and (now["phase"] != "riding" or now["popup"]):
                    game.do(onward="race")
                    while game.state("screen")["phase"] == "menu":
                        game.do(tap="Play")
                        game.do(wait=1)
                        game.do(onward="race")
                    game.do(wait=4)
                for _ in range(2 if "on" in row else 1):  # a switch is turned back
                    game.do(debugger=page)
                    game.do(debug=number, text=TYPED.get(row["label"], row.get("placeholder", "")))
                    game.do(wait=0.1 if game.state("debugger")["rows"] else 1.5)
                check(not errors_of(game), "errors were logged")
                if row["label"] == "Complete Race":
                    game.do(until="screen EliminationRaceScreen")
            except Failure as failure:
                raise Failure(f"{row['label']} (in a race: {in_race}): {failure}\n" + "\n".join(game.errors()))
    finish(game)


def restart_anywhere():
    """A level that a cheat restarts leaves nothing of the race that ran: the next one begins and ends as ever."""
    game = start("--debugger")
    game.do(debugger="Cheats")
    game.do(debug="Set Target Frame Rate", text="20")
    for moment in "CupRouletteScreen", "PreRunScreen", "EliminationRaceScreen":
        game.do(cup=5, roulette=moment == "CupRouletteScreen")
        game.do(onward="menu")
        game.do(tap="Play")
        if moment == "EliminationRaceScreen":
            game.do(finish=1)
        game.do(until=f"screen {moment}")
        game.do(wait=1)
        game.do(debugger="Cheats")
        game.do(debug="Load Seed", text="7")
        game.do(wait=8)
        check(game.state("screen")["screen"] != "InGameScreen", "the race that was left goes on")
        game.do(onward="menu")
        game.do(tap="Play")
        game.do(finish=1)
        game.do(until="screen EliminationRaceScreen")
        game.do(onward="menu")
    game.do(debugger="Cheats")
    labels = [row["label"] for row in game.state("debugger")["rows"]]
    check("Target Frame Rate: 20" in labels, "the frame rate that was set is to hold")
    game.do(debug="Complete Race", text="1")
    game.do(debugger="Cheats")
    game.do(debug="Load Seed", text="7")
    game.do(wait=3)
    game.do(onward="menu")
    game.do(tap="Play")
    game.do(until="screen InGameScreen", within=60)
    game.do(wait=5)
    check(game.state("screen")["phase"] == "riding", "a cheat for the race that was left ended the next one")
    game.do(debugger="Cheats")
    game.do(debug="Skip To Next Looped Beach")
    game.do(wait=3)
    check(game.state("screen")["phase"] != "riding", "the race of a cup that was skipped goes on")
    finish(game)


def hide_and_wipe():
    with tempfile.TemporaryDirectory() as data:
        game = start("--data", data, "--debugger")
        new_player = game.state("balances"), game.state("cup")
        game.do(cup=5)
        game.do(debugger="Cheats")
        coins = game.state("balances")["Coins"]
        for text in "", " +25 ", "2x", "99999999999":
            game.do(debug="Add Coins", text=text)
        check(game.state("balances")["Coins"] == coins + 125, "typed amounts")
        game.do(debug="Hide normal race gameplay UI")
        check(game.state("debugger")["button"], "the menu hides nothing")
        game.do(debugger=False)
        game.do(onward="menu")
        game.do(tap="Play")
        game.do(wait=10)
        check(not game.state("controls") and not game.state("debugger")["button"], "the race is to be bare")
        game.do(debugger="Cheats")
        game.do(debug="Hide normal race gameplay UI")
        check(game.state("controls") and game.state("debugger")["button"], "the race's interface is to come back")
        game.do(debug="Hide revive UI on death (timer still runs)")
        game.do(fall=True)
        game.do(until="screen ReviveScreen")
        game.do(wait=1)
        check(not game.state("controls"), "the fall is to be bare")
        game.do(debugger="Cheats")
        game.do(debug="Reset All")
        check(not list(Path(data).iterdir()), "files are left")
        game.do(wait=8)
        finish(game)

        game = start("--data", data, "--debugger")
        check((game.state("balances"), game.state("cup")) == new_player, "it is no first launch")
        finish(game)

        game = start("--data", data)
        check(not game.state("debugger")["button"], "stored values alone open the debugger")
        finish(game)


try:
    hide_and_wipe()
    restart_anywhere()
    press_everything(in_race=False)
    press_everything(in_race=True)
except Failure as failure:
    sys.exit(str(failure))
