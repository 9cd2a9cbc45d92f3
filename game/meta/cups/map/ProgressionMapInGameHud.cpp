/*
 * Shows a race's star result as a number and as copies of a template star. ShowResult clears the
 * panel, writes what needs no motion and starts one of two coroutines, which fill _spawnedStars
 * through SpawnStar. That list keeps the copies until Stop cancels the coroutine and destroys
 * them, so a new result begins on an empty panel.
 */
#include "game/meta/cups/map/ProgressionMapInGameHud.h"

#include "engine/async/Tween.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/interface/Label.h"
#include "game/foundation/texts/Localization.h"

namespace flumeway {

using namespace engine;

FIELDS(ProgressionMapInGameHud, _raceStar, _raceStarsCount, _areaName, _raceStarsSpawnArea)

namespace {

Tween ScaleStar(Ref<SceneObject> star, float from, float to) {
    Tween tween(from, to, ProgressionMapInGameHud::StarScaleDuration,
                [star](float scale) { star->SetLocalScale(Vector3::One() * scale); });
    tween.Unscaled().Link(star);
    return tween;
}

void ShrinkStarAway(Ref<SceneObject> star) {
    ScaleStar(star, 1, 0).Ease(Ease::InBack).OnComplete([star] { star->SetActive(false); }).Start();
}

}  // namespace

void ProgressionMapInGameHud::ShowResult(int amount, bool gained, const std::string& areaName) {
    ResetView();
    if (_areaName) _areaName->SetText(Localization::TranslationOr(areaName, areaName));
    // A gain with a template leaves the number to PlayGainAsync, which counts it up. Other cases
    // write it at once, such as "-3" for a loss of 3.
    const bool countsUp = amount >= 1 && gained && _raceStar;
    if (_raceStarsCount && !countsUp)
        _raceStarsCount->SetText(amount <= 0 || gained ? Format("{0}", Max(amount, 0)) : Format("-{0}", amount));
    if (amount < 1 || !_raceStar) return;
    // Stop has just cancelled the old source, so the new run needs a fresh one.
    _animationCancellation = {};
    if (gained) PlayGainAsync(amount, _animationCancellation.Token());
    else PlayLossAsync(amount, _animationCancellation.Token());
}

void ProgressionMapInGameHud::Stop() {
    _animationCancellation.Cancel();
    for (const Ref<SceneObject>& star : std::exchange(_spawnedStars, {})) Destroy(star);
}

void ProgressionMapInGameHud::ResetView() {
    Stop();
    for (const Ref<Label>& label : {_areaName, _raceStarsCount})
        if (label) label->SetText("");
}

Task<> ProgressionMapInGameHud::PlayGainAsync(int amount, CancelToken) {
    // For 3 stars the steps come at 0, 0.05 and 0.1 seconds; nothing waits after the last.
    for (int count = 1; count <= amount; ++count) {
        if (_raceStarsCount) _raceStarsCount->SetText(Format("{0}", count));
        ScaleStar(SpawnStar(0), 0, 1).Ease(Ease::OutBack).Start();
        if (count < amount) co_await UnscaledSeconds(StarStagger);
    }
}

Task<> ProgressionMapInGameHud::PlayLossAsync(int amount, CancelToken) {
    for (int i = 0; i < amount; ++i) SpawnStar(1);
    co_await UnscaledSeconds(StarLossHold);
    for (int i = 0; i < amount; ++i) {
        // A shrunken star is only made inactive and keeps its place in the list, so the index
        // holds until Stop.
        ShrinkStarAway(_spawnedStars[size_t(i)]);
        if (i + 1 < amount) co_await UnscaledSeconds(StarStagger);
    }
}

Ref<SceneObject> ProgressionMapInGameHud::SpawnStar(float scale) {
    SceneObject& star = Copy(*_raceStar, _raceStarsSpawnArea ? &_raceStarsSpawnArea->Owner() : &Owner());
    star.SetActive(true);
    star.SetLocalScale(Vector3::One() * scale);
    if (RectTransform* const rect = RectTransform::Of(star)) {
        // Half of the free space: an area 300 wide and a star 60 wide give offsets of up to 120
        // either way. A star larger than the area stays in the middle, through Max below.
        const Vector2 room = _raceStarsSpawnArea ? (_raceStarsSpawnArea->Size() - rect->Size()) * 0.5f : Vector2();
        const float x = Random::Range(-1.0f, 1.0f) * Max(room.x, 0.0f);
        const float y = Random::Range(-1.0f, 1.0f) * Max(room.y, 0.0f);
        rect->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
        rect->SetAnchoredPosition({x, y});
    }
    return _spawnedStars.emplace_back(&star);
}

}  // namespace flumeway
