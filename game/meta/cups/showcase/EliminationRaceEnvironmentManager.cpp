#include "game/meta/cups/showcase/EliminationRaceEnvironmentManager.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/meta/cups/results/EliminationRaceScreen.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/cups/rounds/SharksManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/effects/UiShowcaseAnimatorUtility.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/profiles/PlayerProfileGenerator.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(EliminationRaceEnvironmentManager, content, cameraContainer, smallFieldCamera, sharksManager,
       fakeWaitForQualificationDuration, eliminationDuration, eliminationRacePlayerSpots)

namespace {

Ref<EliminationRaceScreen> EndScreen() { return UIManager::Instance()->GetScreen<EliminationRaceScreen>(); }

void ShowRemaining(int count, int target) {
    if (const Ref<EliminationRaceScreen> screen = EndScreen()) screen->UpdateRemainCount(count, target);
}

}  // namespace

void EliminationRaceEnvironmentManager::OnCreate() {
    cameraOriginalPosition = cameraContainer->Position();
    content->SetLayerOfTree(content->Layer());
}

void EliminationRaceEnvironmentManager::OnEnable() {
    Listen(EventBus::OnEnterPool, &EliminationRaceEnvironmentManager::OnEnterPool);
    Listen(EventBus::OnCountDownStart, &EliminationRaceEnvironmentManager::OnCountDownStart);
}

void EliminationRaceEnvironmentManager::Show(int playerPosition) {
    StopWarming();
    ClearAllSpots();
    SetGameplayRaceCharacterVisible(false);
    content->SetActive(true);
    sharksManager->ShowAllSharks();
    sequence = UIManager::Instance()->StartRoutine(WaitForQualificationEnd(playerPosition));
    if (FeatureManager::Configuration().PerformanceConfig.Config().IsRuntimeBatchingEnabled)
        CameraController::Instance()->camera->SetEnabled(false);
}

void EliminationRaceEnvironmentManager::Hide() {
    StopWarming();
    ReleaseWarmedAvatars();
    content->SetActive(false);
    ClearAllSpots();
    SetGameplayRaceCharacterVisible(true);
    CameraController::Instance()->camera->SetEnabled(true);
}

void EliminationRaceEnvironmentManager::ClearAllSpots() {
    sequence.Stop();
    zoom.Cancel();
    for (const Ref<EliminationRacePlayerSpot>& spot : eliminationRacePlayerSpots) spot->Reset();
    cameraContainer->SetPosition(cameraOriginalPosition);
}

void EliminationRaceEnvironmentManager::SetGameplayRaceCharacterVisible(bool visible) {
    const Ref<CharController> rider = PlayerController::Rider();
    if (!rider || !rider->charVisualController || !rider->charVisualController->humanoidController) return;
    UiShowcaseAnimatorUtility::SetSkinnedMeshRenderersEnabled(&rider->charVisualController->humanoidController->Owner(),
                                                              visible);
}

Routine EliminationRaceEnvironmentManager::WaitForQualificationEnd(int playerPosition) {
    const Ref<EliminationRaceManager> round = EliminationRaceManager::Instance();
    const int target = round->EliminationScreenQualificationTarget();
    const std::vector<Ref<PlayerProfile>> players = round->GetAllPlayers();
    const int shown = int(Min(players.size(), eliminationRacePlayerSpots.size()));
    ShowRemaining(int(players.size()), target);
    for (int i = 0; i < shown; ++i) {
        EliminationRacePlayerSpot& spot = *eliminationRacePlayerSpots[size_t(i)];
        spot.ShowFloatie(i, i < target);
        spot.Show(*players[size_t(i)], {.isPlayer = i == playerPosition, .isQualified = i < target});
    }
    ReleaseWarmedAvatars();
    FrameSpots(shown);
    co_await Seconds(2 * fakeWaitForQualificationDuration);
    sequence = UIManager::Instance()->StartRoutine(DoEliminationSequence(shown, target, playerPosition));
}

void EliminationRaceEnvironmentManager::FrameSpots(int shown) {
    if (!smallFieldCamera || shown < 1) return;
    const auto depth = [this](size_t spot) { return eliminationRacePlayerSpots[spot]->Owner().Position().z; };
    const float share = InverseLerp(depth(0), depth(eliminationRacePlayerSpots.size() - 1), depth(size_t(shown - 1)));
    cameraContainer->SetPosition(Lerp(smallFieldCamera->Position(), cameraOriginalPosition, share));
}

Routine EliminationRaceEnvironmentManager::DoEliminationSequence(int shown, int target, int playerPosition) {
    constexpr float Quicker = 0.01f, ShortestPause = 0.01f, BeforeZoom = 0.25f;  // seconds
    float pause = eliminationDuration;
    for (int i = shown - 1; i >= Max(target, 0); --i) {
        co_await Seconds(pause);
        pause = Max(pause - Quicker, ShortestPause);
        eliminationRacePlayerSpots[size_t(i)]->Hide();
        ShowRemaining(i, target);
    }
    Object view;
    if (playerPosition >= 0 && playerPosition < Min(target, shown)) {
        co_await Seconds(BeforeZoom);
        view = eliminationRacePlayerSpots[size_t(playerPosition)]->GetCameraPosTransform();
    }
    DoCameraZoomIn(view, [this] { SequenceEnded(); });
}

void EliminationRaceEnvironmentManager::DoCameraZoomIn(Object target, std::function<void()> then) {
    HideNames();
    sharksManager->HideAllSharks();
    KeepQualifiedSpotAnimatorsAlive();
    if (!target) return then();
    const float behindHim = target->Parent()->Position().z + CLEARED_DEPTH;
    for (const Ref<EliminationRacePlayerSpot>& spot : eliminationRacePlayerSpots)
        if (spot->IsQualified() && !spot->IsMainPlayer() && !spot->IsOnPodium() &&
            spot->Owner().Position().z < behindHim)
            spot->GiveWay();
    zoom = Tween(cameraContainer->Position(), target->Position(), CAMERA_ZOOM_DURATION,
                 [this](Vector3 place) { cameraContainer->SetPosition(place); })
               .Ease(Ease::OutSine)
               .OnComplete(std::move(then))
               .Link(*this)
               .Start();
}

void EliminationRaceEnvironmentManager::SequenceEnded() {
    if (!content->IsActive()) return;
    KeepQualifiedSpotAnimatorsAlive();
    for (const Ref<EliminationRacePlayerSpot>& spot : eliminationRacePlayerSpots)
        if (spot->IsQualified() && (spot->IsMainPlayer() || spot->IsOnPodium()))
            spot->PlayAnimation(AvatarAnimations::Cheering, 0);
    if (const Ref<EliminationRaceScreen> screen = EndScreen()) screen->ShowScoreAndButtons(true);
}

void EliminationRaceEnvironmentManager::HideNames() {
    for (const Ref<EliminationRacePlayerSpot>& spot : eliminationRacePlayerSpots) spot->HideName();
}

void EliminationRaceEnvironmentManager::KeepQualifiedSpotAnimatorsAlive() {
    for (const Ref<EliminationRacePlayerSpot>& spot : eliminationRacePlayerSpots)
        if (spot->IsQualified()) spot->KeepShowcaseAnimatorAlive();
}

// Figures, made ahead.

bool EliminationRaceEnvironmentManager::IsEliminationScreenExpected() {
    const Ref<EliminationRaceManager> round = EliminationRaceManager::Registered();
    return round && round->IsEnabled() && LevelManager::Registered() && LevelManager::IsNormalMode();
}

void EliminationRaceEnvironmentManager::OnEnterPool() {
    if (_avatarsWarmed || !IsEliminationScreenExpected()) return;
    _avatarsWarmed = true;
    _warmRoutine = StartRoutine(WarmAvatars());
}

void EliminationRaceEnvironmentManager::OnCountDownStart() {
    StopWarming();
    ReleaseWarmedAvatars();
}

Routine EliminationRaceEnvironmentManager::WarmAvatars() {
    int warmed = PlayerController::Registered() && TryWarmAvatar(PlayerProfileGenerator::PlayersProfile()) ? 1 : 0;
    const Ref<BotManager> rivals = BotManager::Registered();
    for (size_t i = 0; rivals && i < rivals->Bots.size(); ++i) {
        if (!rivals->Bots[i] || !TryWarmAvatar(rivals->Bots[i]->Profile)) continue;
        if (++warmed % WARM_AVATARS_PER_FRAME == 0) co_await NextFrame();
    }
}

bool EliminationRaceEnvironmentManager::TryWarmAvatar(Ref<PlayerProfile> profile) {
    const std::string cardId = profile ? profile->CharacterCardId() : std::string();
    if (!cardId.empty()) _avatarPool.Warm(cardId, Owner());
    return !cardId.empty();
}

void EliminationRaceEnvironmentManager::ReleaseWarmedAvatars() {
    _avatarPool.Clear();
    _avatarsWarmed = false;
}

}  // namespace flumeway
