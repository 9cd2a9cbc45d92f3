// What the player feels.
#pragma once

namespace flumeway {

enum class HapticEvent {
    PlayerImpact = 0, PlayerStartJump = 1, PlayerFinishJump = 2, PlayerLanded = 3, PlayerKilledSomeone = 4, GameOver = 5, BoosterPickUp = 7
};

struct HapticManager {
    static void Apply(HapticEvent event);
};

}  // namespace flumeway
