// Arranges the game for recordings: which parts of the interface are seen, how many bots race, the slide's colour.
#pragma once

#include "engine/interface/Canvas.h"
#include "engine/picture/Sprite.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

enum class UIVisibility { Visible = 0, Hidden = 1, HUDAndFooter = 2, FooterOnly = 3 };
ENUM_NAMES(UIVisibility, Visible, Hidden, HUDAndFooter, FooterOnly)

struct UIGroup {
    UIVisibility Visibility = UIVisibility::Visible;
    std::vector<engine::Ref<engine::CanvasGroup>> VisibleElements;
    std::vector<engine::Ref<engine::CanvasGroup>> HiddenElements;  // they still take touches
    static const engine::FieldTable& Fields();
};

class UACustomizationManager : public SingletonMB<UACustomizationManager> {
    COMPONENT_TYPE(UACustomizationManager, SingletonMB<UACustomizationManager>)

public:
    engine::Ref<engine::Sprite> MenuIcon;
    std::vector<UIGroup> _uiGroups;

    void ApplyUIVisibility(UIVisibility visibility) const;

    // These hold from the next race on.
    static void OverrideBotsCount(int count);
    static void ResetBotsCount() { OverrideBotsCount(-1); }
    static void SetNextTubeColor();
    static void SetPreviousTubeColor();
    static void ResetTubeColor();
};

}  // namespace flumeway
