// What scripts know of screens and popups: {"until": "screen MainMenuScreen"}, {"until": "popup SettingsPopup"},
// {"open": "SettingsPopup"}, and {"cover": 2}, the loading cover for some seconds.
#pragma once

namespace flumeway {

struct ViewSteps {
    static void Add();
};

}  // namespace flumeway
