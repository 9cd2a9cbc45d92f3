// The player's name, the id for support, and what the player has done so far.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class ProfileStatView : public engine::Component {
    COMPONENT_TYPE(ProfileStatView, engine::Component)

public:
    void SetValue(int value) { SetValue(std::to_string(value)); }
    void SetValue(const std::string& value);
    void SetIcon(engine::Ref<engine::Sprite> icon);  // none: it keeps its own

private:
    engine::Ref<engine::Label> _valueText;
    engine::Ref<engine::Image> _icon;
};

class ProfilePopup : public UIPopup {
    COMPONENT_TYPE(ProfilePopup, UIPopup)

public:
    using UIPopup::Close;
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void OnEditNameClicked();  // the pencil

protected:
    void OnEnable() override;

private:
    static std::string GetUserId();  // empty: not known
    void RefreshStats();
    void OnNameEndEdit(const std::string& name);
    void OnCopyUserIdClicked();

    engine::Ref<engine::InputField> _nameInputField;
    engine::Ref<engine::Label> _userIdText;
    engine::Ref<engine::Button> _copyUserIdButton;
    engine::Ref<engine::RectTransform> _userIdTooltipAnchor;
    engine::Ref<ProfileStatView> _leagueStat, _cupsStat, _kosStat, _racesStat, _slingStat, _heroesStat;
};

}  // namespace flumeway
