/*
 * Sends coins of the interface from a source to a target and calls back when the time is up. One
 * Animate reuses the coins found below the owner and hides them afterwards; the other copies a
 * prefab and destroys the copies. Both pass through Fly, which starts the movements of each coin
 * and one separate tween that times the ending.
 */
#include "game/presentation/effects/CoinAnimator.h"

#include "engine/async/Tween.h"
#include "engine/core/Random.h"

namespace flumeway {

using namespace engine;

FIELDS(CoinAnimator, coinPrefab, Duration, SpreadDistance, Curve)

void CoinAnimator::OnCreate() {
    for (SceneObject* const child : Owner().Children()) {
        // Children without a RectTransform are no coins and stay as they are.
        const Place coin = child->GetComponent<RectTransform>();
        if (!coin) continue;
        coins.push_back(coin);
        child->SetActive(false);
    }
}

void CoinAnimator::Animate(Place source, Place target, Callback callback) {
    currentCallback = std::move(callback);
    Fly(coins, source, target, [this] {
        for (const Place& coin : coins)
            if (coin) coin->Owner().SetActive(false);
        Over();
    });
}

void CoinAnimator::Animate(int amount, Place source, Place target, Callback callback) {
    Coins made;
    // Without a prefab, or with an amount of zero or less, no coin is made, but the callback still
    // comes after Duration.
    for (int i = 0; i < amount && coinPrefab; ++i) {
        SceneObject& coin = Copy(*coinPrefab, &Owner());
        coin.SetActive(false);
        coin.SetLocalScale(Vector3::One());
        made.push_back(coin.GetComponent<RectTransform>());
    }
    currentCallback = std::move(callback);
    // The list is captured by value, since the local one is gone when the ending runs.
    Fly(made, source, target, [this, made] {
        for (const Place& coin : made)
            if (coin) Destroy(&coin->Owner());
        Over();
    });
}

void CoinAnimator::Over() const {
    // Calls a copy, because the callback may call Animate, which overwrites the member while the
    // function is still running.
    if (const Callback callback = currentCallback) callback();  // it may begin the next one
}

void CoinAnimator::Fly(const Coins& wanted, const Place& source, const Place& target, std::function<void()> then) {
    for (const Place& coin : wanted)
        if (coin) Fly(coin, source, target);
    // Moves nothing and serves as a clock, so the ending doesn't depend on there being a coin.
    Tween(0.0f, 1.0f, Duration, [](float) {}).Link(*this).OnComplete(std::move(then)).Start();
}

// First it spreads, then it flies.
void CoinAnimator::Fly(const Place& coin, const Place& source, const Place& target) const {
    // With a Duration of 1, the spread takes the first 0.5 seconds and the delayed flight the
    // second, ending with the clock.
    const float half = Duration / 2;
    const Vector3 from = source->Owner().Position(), to = target->Owner().Position();
    // Must come before AnchoredPosition is read, for the spread starts from that value.
    coin->Owner().SetPosition(from);
    const Vector2 start = coin->AnchoredPosition(), spread = start + Random::InsideUnitCircle() * SpreadDistance;
    Tween(start, spread, half, [coin](Vector2 at) { coin->SetAnchoredPosition(at); }).Link(coin).Start();
    coin->Owner().SetActive(true);
    Tween(from, to, half, [coin](Vector3 at) { coin->Owner().SetPosition(at); })
        .Delay(half)
        .Ease(Curve)
        .Link(coin)
        .Start();
}

}  // namespace flumeway
