#include "game/race/track/TrackCoins.h"

#include "engine/space/Collider.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/CollectableSpawnManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

std::vector<Ref<SceneObject>> CoinsOn(const TubeList& slides) {
    std::vector<Ref<SceneObject>> coins;
    for (const Ref<TubeSceneController>& tube : slides)
        if (tube)
            for (const Ref<CoinController>& coin : tube->Owner().FindAllBelow<CoinController>(true))
                coins.push_back(&coin->Owner());
    return coins;
}

}  // namespace

void TrackCoins::Remember(const TubeList& slides) {
    if (!places.empty()) return;
    for (const Ref<SceneObject>& coin : CoinsOn(slides))
        places.push_back({coin, coin->Parent(), coin->LocalPosition(), coin->LocalRotation()});
}

void TrackCoins::PutBack(const TubeList& slides) {
    for (const Ref<SceneObject>& coin : CoinsOn(slides))
        if (!std::ranges::count(places, coin, &Place::coin)) Destroy(coin);
    for (Place& place : places) {
        if (!place.parent) continue;
        const bool isTaken = !place.coin || !place.coin->GetComponent<Collider>()->IsEnabled();
        if (isTaken) {
            Destroy(place.coin);  // it may still be fading
            place.coin = &Copy(*CoinSpawnManager::Instance()->coinPrefab, place.parent.Get());
        }
        place.coin->SetLocalPosition(place.position);  // a magnet may have drawn it away
        place.coin->SetLocalRotation(place.rotation);
    }
}

}  // namespace flumeway
