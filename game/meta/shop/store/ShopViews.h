// What the shop's views have in common: ways back into the menus, some motions, and the answer to a price that is too high.
#pragma once

#include "engine/async/Tween.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"
#include "game/foundation/CurrencyType.h"

namespace flumeway {

struct ShopViews {
    using Part = engine::Ref<engine::SceneObject>;

    // Also where that tab was the active one before a pack or a popup took its place.
    static void GoToShop();
    static void GoToMainMenu();

    static engine::Tween Scale(Part part, engine::Vector3 from, engine::Vector3 to, float seconds);
    static engine::Tween PopIn(Part part, float seconds);  // it is of no size from now on, and grows to 1
    static engine::Tween MoveY(Part part, float by, float seconds);
    static engine::Tween Fade(engine::Ref<engine::Graphic> graphic, float from, float to, float seconds);

    static std::string NotEnough(CurrencyType lacking);
    static int RaceIndex();  // of the coming race, from 1: offers count in it
};

}  // namespace flumeway
