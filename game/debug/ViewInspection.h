// Script steps with which tools/views looks at every screen and popup.
//
//     {"print": "viewTypes"}          the types of screens and popups, by whether anything shows them
//     {"longestTexts": true}          from now on every key answers with its longest text of all languages
//     {"inspect": "SettingsPopup"}    logs an error for each label of that open view whose text has no room
#pragma once

#include "engine/scene/SceneObject.h"

namespace flumeway {

struct ViewInspection {
    static void AddSteps();
    // A line for each visible label below `view` whose text is larger than its rectangle, leaves the surface that it
    // stands on, or leaves the screen.
    static std::vector<std::string> LabelsWithoutRoom(const engine::SceneObject& view);
};

}  // namespace flumeway
