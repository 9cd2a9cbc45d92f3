#include "game/meta/missions/leagues/LeaguesManager.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/interface/FormatUtils.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/missions/leagues/LeaguesScreen.h"
#include "game/meta/missions/leagues/LeaguesWidgetController.h"
#include "game/meta/missions/leagues/tower/LeaguesSceneView.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/menu/MainMenuTurns.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(LeaguesManager, _configuration, _sceneView)

const LeaguesRemoteConfig& LeaguesManager::Config() { return FeatureManager::Configuration().Leagues.Config(); }
bool LeaguesManager::IsUiEnabled() {
    return FeatureManager::HasConfiguration() && Config().IsUiEnabled(FeatureManager::CurrentLevel());
}
LeaguesXpRewardDefinition LeaguesManager::XpRewards() { return Instance()->Configuration().XpRewards; }
int LeaguesManager::CurrentXpBalance() { return CurrencyManager::Instance()->GetBalance(CurrencyType::XP); }

std::string LeaguesManager::FormatXp(int xp) { return FormatUtils::FormatAmount(xp); }

void LeaguesManager::Initialize() {
    if (std::exchange(_isInit, true)) return;
    _configuration->Initialize(Config());
    ValidateCurrentRank();
    ReportLeagueMissionProgress();
    CheckStepsCompletion();
    LeaguesWidgetController::Instance()->Initialize();
    CurrencyManager::Instance()->CurrencyBalanceChanged.Add(this, &LeaguesManager::OnCurrencyBalanceChanged);
}

void LeaguesManager::ValidateCurrentRank() {
    const int xp = CurrentXpBalance();
    std::string rankId = DefaultRankId;
    int passed = DefaultStepIndex;
    for (const LeaguesStepData& step : _configuration->Steps) {
        if (xp < step.TotalXpRequired) break;
        passed = step.Index;
        if (step.IsRankStep()) rankId = step.RankId;
    }
    if (passed != _currentStep.Value()) _currentStep.SetValue(passed);
    if (rankId == _currentRank.Value()) return;
    _currentRank.SetValue(rankId);
    ReportLeagueMissionProgress();
}

void LeaguesManager::CheckStepsCompletion() {
    const int xp = CurrentXpBalance();
    completedSteps.clear();
    for (const LeaguesStepData& step : _configuration->Steps)
        if (xp >= step.TotalXpRequired && !step.IsCompleted().Value()) completedSteps.push_back(&step);
}

void LeaguesManager::UpdateState(bool isXpChange) {
    ValidateCurrentRank();
    CheckStepsCompletion();
    StateUpdated.Raise(isXpChange);
}

void LeaguesManager::OnCurrencyBalanceChanged(CurrencyType type, int, Ref<SceneObject>) {
    if (type != CurrencyType::XP) return;
    UpdateState(true);
    AskForTurn();
}

void LeaguesManager::AskForTurn() {
    MainMenuTurns::Instance()->Ask(MenuTurn::LeagueStep, {.open = [this] {
                                       if (!ShouldAutoOpenForPendingRank()) return false;
                                       OpenLeaguesScreen(true, nullptr);
                                       return true;
                                   }});
}

void LeaguesManager::ReportLeagueMissionProgress() {
    const LeaguesRankData* const rank = CurrentRank();
    if (rank && !PlainText::IsBlank(rank->RankName))
        MissionsReportController::ReportMission(MissionsType::Reach_League, MissionsReportParamType::League_Name,
                                                rank->RankName);
}

std::optional<std::string> LeaguesManager::TryGetNextRankName() const {
    const std::vector<LeaguesRankData>& ranks = _configuration->Ranks;
    const size_t next = CurrentRank() ? size_t(CurrentRank() - ranks.data()) + 1 : 0;
    if (next >= ranks.size() || PlainText::IsBlank(ranks[next].RankName)) return std::nullopt;
    return ranks[next].RankName;
}

int LeaguesManager::RankCount() { return int(Instance()->Configuration().Ranks.size()); }

int LeaguesManager::CurrentRankIndex() {
    const LeaguesRankData* const rank = Instance()->CurrentRank();
    return rank ? int(rank - Instance()->Configuration().Ranks.data()) : 0;
}

Ref<Sprite> LeaguesManager::RankIcon(int index) {
    return index >= 0 && index < RankCount() ? Instance()->Configuration().Ranks[size_t(index)].SmallIcon : nullptr;
}

float LeaguesManager::GetTotalProgress(int xp) const {
    const float count = float(_configuration->Steps.size());
    for (const LeaguesStepData& step : _configuration->Steps) {
        if (xp < step.XpRequired) return Clamp01((float(step.Index - 1) + float(xp) / float(step.XpRequired)) / count);
        xp -= step.XpRequired;
    }
    return 1;
}

float LeaguesManager::CurrentStepProgress() const {
    const LeaguesStepData* const reached = _configuration->GetStepData(_currentRank.Value());
    const LeaguesStepData* const next = _configuration->NextRankStep(_currentStep.Value());
    if (!next) return reached ? 1 : 0;
    return InverseLerp(reached ? float(reached->TotalXpRequired) : 0, float(next->TotalXpRequired),
                       float(CurrentXpBalance()));
}

bool LeaguesManager::IsPendingCompletedRank() const {
    return std::ranges::any_of(completedSteps, &LeaguesStepData::IsRankStep);
}
bool LeaguesManager::IsPendingCompletedReward() const {
    return !std::ranges::all_of(completedSteps, &LeaguesStepData::IsRankStep);
}

void LeaguesManager::CompleteStep(const LeaguesStepData& step, Ref<SceneObject> origin, Action afterPack) {
    if (step.IsCompleted().Value() || !std::erase(completedSteps, &step)) return;
    step.IsCompleted().SetValue(true);
    AnalyticsController::TrackLeaguesStepCompleted(step);
    const auto pay = [&](CurrencyType currency) {
        CurrencyManager::Instance()->AddBalance(currency, step.RewardAmount(), TransactionPlacement::leagues_reward,
                                                origin);
    };
    if (step.GetRewardType() == RewardType::Coins) pay(CurrencyType::Coins);
    else if (step.GetRewardType() == RewardType::Gems) pay(CurrencyType::Gems);
    else if (step.GetRewardType() == RewardType::CardPack)
        CardPackManager::Instance()->OpenCardPack(CardRarity::Epic, std::move(afterPack), ScreenPlacement::leagues);
}

void LeaguesManager::ResetProgress() {
    CurrencyManager::Instance()->RemoveBalance(CurrencyType::XP, CurrentXpBalance(), TransactionPlacement::Null);
    _isFirstTimeUserExperienceComplete.SetValue(false);
    for (const LeaguesStepData& step : _configuration->Steps) step.IsCompleted().SetValue(false);
    UpdateState(false);
    _sceneView->ResetRewardViews();
}

void LeaguesManager::OpenLeaguesScreen(bool showLoadingView, Action onFinish) {
    Initialize();
    if (std::exchange(_isOpeningScreen, true)) return;
    const Action open = [self = Ref(this), onFinish] { self->OpenScreenAsync(onFinish); };
    if (showLoadingView)
        LoadingView::Show(
            open, [self = Ref(this)] { return !self->_isOpeningScreen; }, true, true, "OpenLeaguesScreen");
    else open();
}

Task<> LeaguesManager::OpenScreenAsync(Action onFinish) {
    try {
        UIManager::Instance()->Clean();
        NavigationBar::Instance()->Hide(true);
        const Task<Ref<LeaguesScreen>> opening = UIManager::Instance()->OpenScreenAsync<LeaguesScreen>();
        const Ref<LeaguesScreen> screen = co_await opening;
        if (screen) screen->SetCloseCallback(std::move(onFinish));
    } catch (...) { Log::CurrentException("opening the leagues"); }
    _isOpeningScreen = false;
}

void LeaguesManager::ShowScene() {
    _sceneView->Enable();
    _sceneView->UpdateProgress();
    _sceneView->ReFocusCamera(true);
    _sceneView->StartStepCompletionSequence(completedSteps);
    if (!IsFirstTimeUserExperienceComplete()) _isFirstTimeUserExperienceComplete.SetValue(true);
}

void LeaguesManager::ShowFirstTimeUserExperience() {
    ShowScene();
    _sceneView->ShowFirstTimeUserExperience();
}

void LeaguesManager::HideScene() { _sceneView->Disable(); }

}  // namespace flumeway
