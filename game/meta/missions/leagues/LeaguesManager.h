// The player's place on the leagues' tower. Experience is an ordinary balance, and rank and step follow it at once. A
// step that was reached is pending until the leagues' screen has paid its reward or shown its rank.
#pragma once

#include "engine/async/Task.h"
#include "engine/core/Event.h"
#include "game/foundation/CurrencyType.h"
#include "game/foundation/SingletonMB.h"
#include "game/meta/missions/leagues/LeaguesConfiguration.h"

namespace flumeway {

class LeaguesSceneView;

class LeaguesManager : public SingletonMB<LeaguesManager> {
    COMPONENT_TYPE(LeaguesManager, SingletonMB<LeaguesManager>)

public:
    using StepList = std::vector<const LeaguesStepData*>;
    using Action = std::function<void()>;
    static constexpr const char* DefaultRankId = "rank_0";
    static constexpr int DefaultStepIndex = 0;

    engine::Event<bool> StateUpdated;  // true: because the experience has changed

    void Initialize();
    LeaguesConfiguration& Configuration() const { return *_configuration; }
    engine::Ref<LeaguesSceneView> SceneView() const { return _sceneView; }
    static const LeaguesRemoteConfig& Config();
    static bool IsUiEnabled();  // for this player; nothing gives experience before
    static LeaguesXpRewardDefinition XpRewards();
    static std::string FormatXp(int xp);

    // Where the player stands.
    // Either may be null: a new player has reached no step.
    const LeaguesRankData* CurrentRank() const { return _configuration->GetRankData(_currentRank.Value()); }
    const LeaguesStepData* CurrentStep() const { return _configuration->GetStepData(_currentStep.Value()); }
    static int CurrentXpBalance();
    std::optional<std::string> TryGetNextRankName() const;
    float CurrentStepProgress() const;  // towards the next rank, 0 to 1
    float TotalProgress() const { return GetTotalProgress(CurrentXpBalance()); }
    float GetTotalProgress(int xp) const;  // the share of the tower's height; all steps are equally high

    // Ranks by their place in the list.
    static int RankCount();
    static int CurrentRankIndex();  // 0 without one
    static engine::Ref<engine::Sprite> RankIcon(int index);

    // Pending steps.
    const StepList& CompletedSteps() const { return completedSteps; }  // from below
    bool IsPendingCompletedSteps() const { return !completedSteps.empty(); }
    bool IsPendingCompletedRank() const;
    bool IsPendingCompletedReward() const;
    bool ShouldAutoOpenForPendingRank() const { return IsPendingCompletedRank() && IsUiEnabled(); }
    void AskForTurn();  // the tower opens by itself in the main menu, where that holds
    // Marks it and gives its reward, in one call and only once. A
    // pack opens on its own screen, and `afterPack` follows.
    void CompleteStep(const LeaguesStepData& step, engine::Ref<engine::SceneObject> origin = nullptr,
                      Action afterPack = nullptr);

    void UpdateState(bool isXpChange);
    void ReportLeagueMissionProgress();
    void ResetProgress();

    // The screen.
    void OpenLeaguesScreen(bool showLoadingView, Action onFinish);  // `onFinish`: when the player has left it
    bool IsFirstTimeUserExperienceComplete() const { return _isFirstTimeUserExperienceComplete.Value(); }
    void ShowScene();
    void ShowFirstTimeUserExperience();
    void HideScene();

protected:
    void OnStart() override { Initialize(); }

private:
    void ValidateCurrentRank();
    void CheckStepsCompletion();
    void OnCurrencyBalanceChanged(CurrencyType type, int quantity, engine::Ref<engine::SceneObject> origin);
    engine::Task<> OpenScreenAsync(Action onFinish);

    engine::Ref<LeaguesConfiguration> _configuration;
    engine::Ref<LeaguesSceneView> _sceneView;
    const PlayerPrefsString _currentRank{"Trellis.Features.Leagues.CurrentRank", DefaultRankId};
    const PlayerPrefsInt _currentStep{"Trellis.Features.Leagues.CurrentStep", DefaultStepIndex};
    const PlayerPrefsBool _isFirstTimeUserExperienceComplete{
        "Trellis.Features.Leagues.IsFirstTimeUserExperienceComplete"};
    StepList completedSteps;
    bool _isInit = false;
    bool _isOpeningScreen = false;
};

}  // namespace flumeway
