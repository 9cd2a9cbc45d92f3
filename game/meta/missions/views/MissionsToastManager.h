// A mission that is done says so at the top of the screen, in a race too; several follow each other.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "game/foundation/SingletonMB.h"
#include "game/meta/missions/MissionsData.h"
#include "game/ui/views/UIView.h"

#include <deque>

namespace flumeway {

class MissionsToastView : public UIView {
    COMPONENT_TYPE(MissionsToastView, UIView)

public:
    void Show(const MissionsData& mission, std::function<void()> callback);  // called when it has left again
    void SetBackGroundVisibility(float alpha);

private:
    void UpdateView(const MissionsData& mission);
    engine::Ref<engine::RectTransform> FreePlace() const;

    engine::Ref<engine::Graphic> _topGrayBackGround;  // stands outside it
    engine::Ref<engine::Label> _titleText, _progressText;
    engine::Ref<engine::SceneObject> _completeIcon;
    engine::Ref<engine::Image> _icon, _fillBar;
    float _showDuration = 2;  // seconds
    engine::Ref<engine::RectTransform> _inPosition, _besideHome, _belowPurse, _outPosition;
    engine::TweenHandle fade;
};

class MissionsToastManager : public SingletonMB<MissionsToastManager> {
    COMPONENT_TYPE(MissionsToastManager, SingletonMB<MissionsToastManager>)

public:
    void Show(Mission mission, bool isSpecial);
    engine::Ref<MissionsToastView> GetToastView(bool isSpecial) const {
        return isSpecial ? _specialMissionsToastView : _missionsToastView;
    }

private:
    struct Entry {
        Mission mission;
        bool isSpecial = false;
    };
    engine::Routine ShowWhenUncovered();
    void ShowNextToast();
    void OnToastComplete();

    engine::Ref<MissionsToastView> _missionsToastView, _specialMissionsToastView;
    std::deque<Entry> _toastQueue;  // the first is being shown
};

}  // namespace flumeway
