// The badge on the cards' tab: it shows while the player owns a skin that he has not yet seen in the skin shop.
#pragma once

namespace flumeway {

struct NewSkinNotificationService {
    static void Initialize();  // what is owned at the very first call counts as seen
    static void Refresh();     // tells the navigation bar again
    static void MarkAllUnlockedAsSeen();
};

}  // namespace flumeway
