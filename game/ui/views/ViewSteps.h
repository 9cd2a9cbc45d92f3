// What scripts know of screens and popups: {"until": "screen MainMenuScreen"}, {"until": "popup SettingsPopup"},
// {"open": "SettingsPopup"}, {"cover": 2}, the loading cover for some seconds, {"language": "JA"},
// {"gain": "Coins", "amount": 500, "from": "Play"}, which flies from that object, and in a race
// {"notify": "Land", "text": "Landing", "amount": 50}, a message. {"print": "views"}
// shows where everything stands, {"print": "boot"} how long the boot took.
#pragma once

namespace flumeway {

struct ViewSteps {
    static void Add();
};

}  // namespace flumeway
