// The main menu's current mission, beside the play button. One that was completed unseen keeps the progress that the
// player last saw until its reveal fills the bar. The navigation bar shows and hides it.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "game/foundation/texts/Translator.h"

namespace flumeway {

class MainMenuMissionProgress;
class UIFloatingAnimation;

class SkinMissionPreview : public engine::Component {
    COMPONENT_TYPE(SkinMissionPreview, engine::Component)

public:
    void Setup();  // hides it where there is no mission
    void Hide() { Owner().SetActive(false); }
    engine::Task<> PlayCompletionRevealAsync();  // over at once where none waits for it

protected:
    void OnEnable() override;

private:
    void Show(MainMenuMissionProgress& mission);
    void ShowProgress(float fill, int count, int goal);

    // Each may be none.
    engine::Ref<engine::Image> _skinMissionProgressFill;
    engine::Ref<engine::SceneObject> _missionFillerBar, _cardPackIcon;
    engine::Ref<engine::Label> _missionAmount, _missionDescrption;
    engine::Ref<UIFloatingAnimation> _floating;
    float _completionFillDuration = 1;  // seconds
};

// On the label of the mission's text, which so follows the language.
class SkinMissionTranslator : public Translator {
    COMPONENT_TYPE(SkinMissionTranslator, Translator)

public:
    void Translate(std::string_view languageCode = {}, bool forceAutoSize = false) override;
};

}  // namespace flumeway
