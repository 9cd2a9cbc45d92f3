"""Kills the game at every stage of opening two packs. After the restart the player has what they held, once."""
import json
import sys
import tempfile
from concurrent.futures import ThreadPoolExecutor
from itertools import combinations_with_replacement, product
from pathlib import Path

sys.path.insert(0, str(Path(__file__).resolve().parent.parent / "tools"))
from running_game import RunningGame

CONTENT = Path(__file__).resolve().parent.parent / "content/cards"
# An Epic pack holds these for certain, and three cards by chance: new ones, at most one of coins and one of gems.
CERTAIN = {"Coins": 600, "Gems": 25}
BY_CHANCE = {currency: {card["_value"] for card in json.loads((CONTENT / "Catalogue.json").read_text())["_currencies"]
                        if card["_currencyType"] == currency} for currency in CERTAIN}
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
        game.do(pack="Epic")
        game.do(pack="Epic")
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
    return seconds, won, {currency: after[currency] - balances[currency] for currency in CERTAIN}


def can_be_sum(amount, currency, cards):
    more = amount - 2 * CERTAIN[currency]
    return any(sum(values) == more for values in combinations_with_replacement(BY_CHANCE[currency], cards))


def can_be_two_packs(new_cards, paid):
    return any(new_cards + coins + gems == 6 and can_be_sum(paid["Coins"], "Coins", coins)
               and can_be_sum(paid["Gems"], "Gems", gems) for coins, gems in product(range(3), repeat=2))


with ThreadPoolExecutor(2) as pool:
    for seconds, won, paid in pool.map(gains, STAGES):
        print(seconds, won, paid)
        assert set(won.values()) <= {1}
        assert can_be_two_packs(len(won), paid), "a card was lost, or given twice"
