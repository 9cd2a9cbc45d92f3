// Lays a key for the chest room on the track of a race, where one is due, and takes it when the player touches it.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class ChestRoomManager : public SingletonMB<ChestRoomManager> {
    COMPONENT_TYPE(ChestRoomManager, SingletonMB<ChestRoomManager>)
public:
    bool IsActive = false;  // these three of the current race
    bool KeySpawned = false;
    bool KeyCollected = false;

    bool CanCollectKey() const;
    void CollectKey();
    void OnReadyToRace();
    void OnChestRoomPopupClosed() { OnReadyToRace(); }

protected:
    void OnStart() override;

private:
    void OnRaceStart();
    void SpawnStaticKeyInTrack();
    void ClearSpawnedTrackCollectables();

    std::vector<engine::Ref<engine::SceneObject>> placed;
};

}  // namespace flumeway
