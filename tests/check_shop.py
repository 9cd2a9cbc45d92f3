"""Buys through the finger and kills the game at every wait. After the restart the player has what was paid for, once.
Then the prompts and the bubble are followed through time."""
import sys
import tempfile
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

sys.path.insert(0, str(Path(__file__).resolve().parent.parent / "tools"))
from running_game import RunningGame


def start(data, profile):
    game = RunningGame("--seed", 1, "--data", data, "--profile", profile, program=sys.argv[1])
    game.do(answer="notifications")
    game.do(until="ready")
    return game


def settle(game):
    for _ in range(3):
        game.do(onward="menu")
        game.do(wait=2)


def holdings(game):
    balances = game.state("balances")
    return balances["Coins"], balances["Gems"], sum(game.state("cards")["owned"].values())


def play(game, *steps):
    for step in steps:
        game.do(**step)


def come_home(game):
    play(game, dict(tap="Shop"), dict(wait=1), dict(tap="Home"), dict(wait=4))


def buy(game, product, taps=1, **answer):
    game.do(answer="purchase", **answer)
    place = next(one["place"] for one in game.state("controls") if one["path"].endswith(f"{product}/Buy"))
    play(game, *[dict(tap=place)] * taps)


def bundle(product, **answer):
    def pay(game):
        play(game, dict(tap="Shop"), dict(wait=1))
        buy(game, product, **answer)
    return pay


def offer(game):
    play(game, dict(open="SpecialOfferPromptPopup"), dict(wait=1))
    buy(game, "Buttons")


def chest(game):
    game.do(keys=3)
    come_home(game)
    game.do(tap="Chest 5")


CHEST_PRIZES = [(coins, 0, 0) for coins in (50, 75, 100, 150, 300)] + [(0, gems, 0) for gems in (3, 5, 10)]
PURCHASES = [  # profile, the way to pay, seconds until the kill, what is right for (coins, gems, cards)
    ("live", bundle("starterbundle", times=0), (0.5,), lambda gain: gain == (3000, 300, 0)),
    ("live", bundle("starterbundle", times=2), (0.1, 0.8, 3), lambda gain: gain == (3000, 300, 0)),
    ("live", bundle("mediumbundle"), (0.1, 2, 6), lambda gain: 1200 <= gain[0] <= 3000 and 1650 <= gain[1] <= 1720),
    ("offer", offer, (0.1, 1, 4), lambda gain: gain == (3500, 550, 0)),
    ("live", chest, (0.2, 2, 5), lambda gain: gain in CHEST_PRIZES),
]


def at_the_menu(data, profile):
    game = start(data, profile)
    game.do(cup=4, round=1)
    settle(game)
    return game


def check_kill(profile, pay, seconds, is_right):
    with tempfile.TemporaryDirectory() as data:
        game = at_the_menu(data, profile)
        before = holdings(game)
        pay(game)
        game.do(wait=seconds)
        game.kill(once_written=True)
        game = start(data, profile)
        kept_key = game.state("keys") == 3
        if not kept_key:  # else the room opens again
            settle(game)
        gain = tuple(now - then for now, then in zip(holdings(game), before))
        if pay is chest and kept_key:  # the key is stored as spent with its prize, or neither is
            is_right = lambda gain: gain == (0, 0, 0)
        assert is_right(gain) and game.state("cards")["owed"] == 0, (profile, pay, seconds, gain)
        assert game.quit() == 0, game.errors()


def check_prompts():
    with tempfile.TemporaryDirectory() as data:
        game = at_the_menu(data, "live")
        gems = holdings(game)[1]
        play(game, dict(answer="rewarded"), dict(tap="Bubble video"), dict(wait=3))
        assert holdings(game)[1] == gems + 10
        come_home(game)
        assert not any(control["name"] == "Bubble video" for control in game.state("controls"))
        assert not game.state("met")["ShopPromptPopup"]
        game.do(cup=7, round=1)
        settle(game)
        for minutes, popup in ((600, "ShopPromptPopup"), (598, ""), (-60, ""), (62, "ShopPromptPopup")):
            play(game, dict(clock=60 * minutes), dict(wait=4))
            assert game.state("screen")["popup"] == popup, minutes
            if minutes == 600:  # left open for longer than the pause, and refused once
                play(game, dict(clock=60 * 601), dict(wait=1), dict(tap="NoThanks"))
        cards = holdings(game)[2]
        buy(game, "starterbundle", taps=2)
        play(game, dict(tap="Continue", within=10), dict(wait=4))  # a card: it is the second day in a row
        assert holdings(game)[1:] == (gems + 310, cards + 1)
        assert game.state("screen")["screen"].endswith("MainMenuScreen")
        assert game.quit() == 0, game.errors()


def check_special_offer():
    with tempfile.TemporaryDirectory() as data:
        game = start(data, "offer")
        game.do(cup=7, round=1)  # the nineteenth race
        play(game, dict(onward="menu"), dict(tap="Play"), dict(wait=1), dict(onward="race"), dict(wait=5), dict(finish=1))
        settle(game)
        assert game.state("met")["SpecialOfferPromptPopup"]
        play(game, dict(tap="Shop"), dict(wait=1))
        for hours, is_shown in ((7, True), (1, False)):
            play(game, dict(clock=hours * 3600), dict(wait=1))
            assert any("/Offer/" in control["path"] for control in game.state("controls")) == is_shown, hours
        assert game.quit() == 0, game.errors()


with ThreadPoolExecutor(2) as pool:
    runs = [pool.submit(check_prompts), pool.submit(check_special_offer)]
    runs += [pool.submit(check_kill, profile, pay, seconds, is_right)
             for profile, pay, stages, is_right in PURCHASES for seconds in stages]
    for run in runs:
        run.result()
