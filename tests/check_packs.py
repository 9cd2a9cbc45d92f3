"""Kills the game at every stage of opening two packs. After the restart the player has what they held, once."""
import sys
import tempfile
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

sys.path.insert(0, str(Path(__file__).resolve().parent.parent / "tools"))
from running_game import RunningGame

# Two packs without a rarity: each holds the next promised skin, a copy of the first rider, one card of coins and one of
# gems.
CARDS, COINS, GEMS = {"character_3": 1, "character_13": 1, "character_1": 2}, (100, 250, 600), (5, 10, 25)
STAGES = (0.1, 1.5, 2.5, 3.5, 4.3, 5.2, 6.2, 7.2, 8.2, 12)  # seconds


def start(data):
    return RunningGame("--seed", 1, "--data", data, program=sys.argv[1])


def gains(seconds):
    with tempfile.TemporaryDirectory() as data:
        game = start(data)
        game.do(until="ready")
        game.do(cup=3, round=1)
        game.do(onward="menu")
        game.do(wait=6)
        cards, balances = game.state("cards")["owned"], game.state("balances")
        game.do(pack="None")
        game.do(pack="None")
        game.do(background=0)  # waits for the disk, which may be seconds behind; any later state must do as well
        game.do(wait=seconds)
        game.kill(once_written=True)

        game = start(data)
        game.do(until="ready")
        for _ in range(3):
            game.do(onward="menu")
            game.do(wait=2)
        now, after = game.state("cards"), game.state("balances")
        assert game.quit() == 0 and now["owed"] == 0, (seconds, game.errors(), now)
    won = {card: count - cards.get(card, 0) for card, count in now["owned"].items() if count != cards.get(card, 0)}
    return seconds, won, after["Coins"] - balances["Coins"], after["Gems"] - balances["Gems"]


with ThreadPoolExecutor(2) as pool:
    for seconds, won, coins, gems in pool.map(gains, STAGES):
        print(seconds, won, coins, gems)
        assert won == CARDS
        assert coins in {a + b for a in COINS for b in COINS} and gems in {a + b for a in GEMS for b in GEMS}
