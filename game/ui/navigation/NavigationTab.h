// One tab of the navigation bar: its icon grows and its title shows while it is the active one; a badge calls for the
// player while it is not; a padlock stands on it while its screen is out of reach. The bar decides all that.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/foundation/motion/MotionGroup.h"

namespace flumeway {

class NavigationTab : public engine::Component {
    COMPONENT_TYPE(NavigationTab, engine::Component)

public:
    engine::Ref<engine::Image> image;         // its icon
    engine::Ref<engine::Image> notification;  // its badge
    engine::Ref<engine::Label> title;
    engine::Ref<engine::SceneObject> unlockedState, lockedState, activeState;  // may be none

    void Initialize(const std::string& tabName, bool isUnlocked);
    void SetTabActive(bool active);
    void SetNotificationActive(bool active);
    void SetUnlockedState(bool isUnlocked);

    bool IsActive() const { return isActive; }
    bool IsUnlocked() const { return isUnlocked; }
    engine::Ref<engine::Toggle> GetToggle() const { return GetComponent<engine::Toggle>(); }

protected:
    void OnCreate() override;
    void OnDestroy() override { _motions.Kill(); }

private:
    void ShowNotification();
    void PlayActive();
    void PlayInactive();

    MotionGroup _motions;
    bool isActive = false, isUnlocked = false, isNotificationActive = false;
};

}  // namespace flumeway
