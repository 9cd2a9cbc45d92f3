// All cups of this pass as a list of cards, the first one at the bottom. The current one wears the player's badge, and
// a press on it starts its race.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/ScrollView.h"
#include "engine/interface/Selectable.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class CupData;
class CupProgressView;
class Grayscale;
class MultiText;

class CupView : public engine::Component {
    COMPONENT_TYPE(CupView, engine::Component)

public:
    using Part = engine::Ref<engine::SceneObject>;

    engine::Ref<engine::Image> _worldImage;
    engine::Ref<MultiText> _cupTitle;
    Part _activeState;
    Part _completedState;
    Part _lockedState;
    Part _reward;
    engine::Ref<engine::Button> _cupButton;
    engine::Ref<CupProgressView> _progressView;
    Part _playersTop;
    Part _playerProfileAnchor;
    engine::Ref<Grayscale> _grayscale;
    engine::Ref<engine::Label> _contentDescText;

    void SetCup(const CupData& cup, int playersPercent);
    void UpdateCup(const CupData& cup);
    void Select(engine::SceneObject& profileBadge);
    void Callback_OnCupButtonClicked();

private:
    engine::Task<> LoadWorldImageWhenReady(std::string worldId, engine::CancelToken life);
    engine::Task<> UpdateRewardPosition(engine::CancelToken life);
};

class CupScreen : public UIScreen {
    COMPONENT_TYPE(CupScreen, UIScreen)

public:
    engine::Ref<CupView> _cupViewPrefab;
    engine::Ref<engine::ScrollView> _scrollRect;
    engine::Ref<engine::SceneObject> _playerProfileView;

    static int PlayersPercent(int cupIndex, int cupCount);  // how many players come so far
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void OpenWithoutNavBar();
    void Callback_OnBackButtonClicked();

protected:
    void OnStart() override;
    void OnOpened() override;

private:
    void Initialize();
    void UpdateView();
    void OnCupChanged(const CupData&) { UpdateView(); }
    engine::Task<> FocusOnCurrentCup(engine::CancelToken life);

    std::vector<engine::Ref<CupView>> _cupViews;
};

}  // namespace flumeway
