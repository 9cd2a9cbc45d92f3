#include "game/meta/cards/views/SkinMissionPreview.h"

#include "engine/core/Time.h"
#include "game/meta/cards/views/CardViewParts.h"
#include "game/meta/missions/skins/MainMenuMissionsService.h"
#include "game/meta/missions/skins/SkinMissionsService.h"
#include "game/ui/animation/LoopingAnimations.h"

namespace flumeway {

using namespace engine;

FIELDS(SkinMissionPreview, _skinMissionProgressFill, _missionFillerBar, _missionAmount, _missionDescrption, _floating,
       _cardPackIcon, _completionFillDuration)
FIELDS(SkinMissionTranslator)

void SkinMissionPreview::OnEnable() { Listen(MainMenuMissionsService::ProgressChanged, &SkinMissionPreview::Setup); }

void SkinMissionPreview::Setup() {
    if (!SkinMissionsService::IsSkinMissionsActive()) return Hide();
    auto mission = MainMenuMissionsService::GetMissionAwaitingCompletionReveal();
    if (!mission) mission = MainMenuMissionsService::GetNextMission();
    if (mission) Show(*mission);
    else Hide();
}

void SkinMissionPreview::Show(MainMenuMissionProgress& mission) {
    const bool awaitsReveal = mission.NeedsCompletionReveal();
    if (awaitsReveal) ShowProgress(mission.SeenFillAmount(), mission.SeenProgress(), mission.Goal());
    else ShowProgress(mission.FillAmount(), mission.Progress(), mission.Goal());
    ShowPart(_missionFillerBar, true);
    ShowPart(_cardPackIcon, true);
    CardViewParts::Write(_missionDescrption, mission.GetDescription());
    if (!awaitsReveal) mission.MarkProgressSeen();
    Owner().SetActive(true);
    if (_floating) _floating->Play();
}

void SkinMissionTranslator::Translate(std::string_view, bool) {
    if (const Ref<SkinMissionPreview> mission = Owner().FindAbove<SkinMissionPreview>()) mission->Setup();
}

void SkinMissionPreview::ShowProgress(float fill, int count, int goal) {
    if (_skinMissionProgressFill) _skinMissionProgressFill->SetFillAmount(fill);
    CardViewParts::Write(_missionAmount, Format("{0}/{1}", count, goal));
}

Task<> SkinMissionPreview::PlayCompletionRevealAsync() {
    if (!SkinMissionsService::IsSkinMissionsActive()) co_return;
    const auto mission = MainMenuMissionsService::GetMissionAwaitingCompletionReveal();
    if (!mission) co_return;
    Show(*mission);
    const float from = mission->SeenFillAmount();
    const int goal = mission->Goal();
    for (float elapsed = 0; elapsed < _completionFillDuration;) {
        co_await NextFrame();
        if (!IsAlive()) co_return;
        elapsed += Time::UnscaledDelta();
        const float fill = Lerp(from, 1.0f, Clamp01(elapsed / _completionFillDuration));
        ShowProgress(fill, Clamp(FloorToInt(float(goal) * fill), 0, goal), goal);
    }
    ShowProgress(1, goal, goal);
    mission->MarkCompletionSeen();
}

}  // namespace flumeway
