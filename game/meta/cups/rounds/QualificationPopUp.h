// Two counts that slide in at the edge of the screen: who has qualified during a race, and who is left in the showcase
// after it.
#pragma once

#include "engine/interface/Label.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

// Each count shows it at once. It leaves by itself a while after the last one.
class QualificationPopUp : public UIView {
    COMPONENT_TYPE(QualificationPopUp, UIView)

public:
    static constexpr float AUTO_HIDE_DELAY = 2;  // seconds

    engine::Ref<engine::RectTransform> inPosition;
    engine::Ref<engine::RectTransform> outPosition;
    engine::Ref<engine::Label> qualifiedText;
    engine::Ref<engine::Label> qualifiedCountText;
    engine::Ref<engine::Label> totalPlayersCountText;

    void Init();
    void Show();
    void Hide();
    void ResetView();
    void UpdateView(int value);

protected:
    void OnStart() override;

private:
    TransitionParams Sides() const;
    void StartAutoHide();

    bool isShowing = false;
    bool isInitialized = false;
    int shownInFrame = -1;
    engine::TweenHandle _hideHandle;
    engine::TweenHandle _punchHandle;
};

class RemainPopUp : public UIView {
    COMPONENT_TYPE(RemainPopUp, UIView)

public:
    engine::Ref<engine::RectTransform> inPosition;
    engine::Ref<engine::RectTransform> outPosition;
    engine::Ref<engine::Label> remainCountText;
    engine::Ref<engine::Label> remainText;
    engine::Color greenColorMaterial;  // no more are left than may go on
    engine::Color redColorMaterial;

    void Show();
    void Hide();
    void UpdateView(int value, int qualifiedTarget);
    void Reset() { UpdateView(0, 999); }

protected:
    void OnStart() override;

private:
    TransitionParams Sides() const;
    engine::TweenHandle _punchHandle;
};

}  // namespace flumeway
