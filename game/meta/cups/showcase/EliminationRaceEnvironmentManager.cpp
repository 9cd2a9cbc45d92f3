#include "game/meta/cups/showcase/EliminationRaceEnvironmentManager.h"

#include "engine/picture/Camera.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/meta/cups/results/EliminationRaceScreen.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/cups/rounds/SharksManager.h"
#include "game/meta/cups/showcase/CrowdView.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/camera/FovManager.h"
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

FIELDS(EliminationRaceEnvironmentManager, content, cameraContainer, trophy, sharksManager,
       fakeWaitForQualificationDuration, eliminationDuration, eliminationRacePlayerSpots)

namespace {

Ref<EliminationRaceScreen> EndScreen() { return UIManager::Instance()->GetScreen<EliminationRaceScreen>(); }

void ShowRemaining(int count, int target) {
    if (const Ref<EliminationRaceScreen> screen = EndScreen()) screen->UpdateRemainCount(count, target);
}

}  // namespace

void EliminationRaceEnvironmentManager::OnCreate() {
    cameraOriginalPosition = cameraContainer->Position();
    trophyPlace = trophy->Position();
    trophyScale = trophy->LocalScale();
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
    for (const TweenHandle& motion : {zoom, prize}) motion.Cancel();
    for (const Ref<EliminationRacePlayerSpot>& spot : eliminationRacePlayerSpots) spot->Reset();
    cameraContainer->SetPosition(cameraOriginalPosition);
    trophy->SetPosition(trophyPlace);
    trophy->SetLocalScale(trophyScale);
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

// All of them and the trophy below the cup's panel, whatever the picture's shape. The trophy stands in its middle, also
// where one side has more of them.
void EliminationRaceEnvironmentManager::FrameSpots(int shown) {
    constexpr float FieldOfView = 50, Panel = 0.19f;  // vertical degrees; of the picture's height
    // Of who sits there, with his ring and name.
    constexpr std::array Outline{Vector3(-1.2f, -0.6f, -1), Vector3(1.2f, -0.6f, -1), Vector3(0, 2.3f, 0)};
    constexpr std::array Podium{Vector3(-1.9f, -0.5f, 0), Vector3(1.9f, -0.5f, 0),
                                Vector3(1.7f, 2.3f, 0)};  // and medal
    constexpr float TrophyHeight = 1.87f;                 // at its own size
    const Ref<Camera> camera = cameraContainer->GetComponent<Camera>();
    if (!camera || shown < 1) return;
    camera->fieldOfView = FieldOfViewIn(camera->Aspect(), FieldOfView);
    CrowdView view(*camera, Panel);
    const auto add = [&](Vector3 point) {
        view.Add(point);
        view.Add({2 * trophyPlace.x - point.x, point.y, point.z});
    };
    for (int i = 0; i < shown; ++i) {
        const Vector3 place = eliminationRacePlayerSpots[size_t(i)]->Owner().Position();
        for (const Vector3 point : Outline) add(place + point);
        if (i < EliminationRacePlayerSpot::Podium)
            for (const Vector3 point : Podium) add(place + point);
    }
    view.Add(trophy->Position() + Vector3::Up() * TrophyHeight * trophyScale.y);
    cameraContainer->SetPosition(view.Place());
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
    Ref<EliminationRacePlayerSpot> player;
    if (playerPosition >= 0 && playerPosition < Min(target, shown)) {
        co_await Seconds(BeforeZoom);
        player = eliminationRacePlayerSpots[size_t(playerPosition)];
    }
    DoCameraZoomIn(player, [this] { SequenceEnded(); });
}

// The buttons will cover the lower part of the picture, less of it where that is slim.
bool EliminationRaceEnvironmentManager::IsBehindButtons(const EliminationRacePlayerSpot& spot) const {
    constexpr float Buttons = 0.37f, Shape = 9.0f / 16;  // of the picture's height, in this shape
    const Ref<Camera> camera = cameraContainer->GetComponent<Camera>();
    return camera && camera->WorldToViewport(spot.Owner().Position()).y < Buttons * Min(camera->Aspect() / Shape, 1.0f);
}

// From close by the picture is the player's alone, in calm water. Without him nobody moves but those whose heads would
// stick out behind the buttons.
void EliminationRaceEnvironmentManager::DoCameraZoomIn(Ref<EliminationRacePlayerSpot> player,
                                                       std::function<void()> then) {
    HideNames();
    sharksManager->HideAllSharks();
    KeepQualifiedSpotAnimatorsAlive();
    for (const Ref<EliminationRacePlayerSpot>& spot : eliminationRacePlayerSpots)
        if (spot->IsQualified() && spot != player && (player || IsBehindButtons(*spot)))
            spot->GiveWay(player ? player->Owner().Position() : trophyPlace);
    if (!player) return then();
    player->FloatAlone();
    BringTrophy(player->prizePlace);
    zoom = Tween(cameraContainer->Position(), player->GetCameraPosTransform()->Position(), CAMERA_ZOOM_DURATION,
                 [this](Vector3 place) { cameraContainer->SetPosition(place); })
               .Ease(Ease::OutSine)
               .OnComplete(std::move(then))
               .Link(*this)
               .Start();
}

// To its place, or out of the picture.
void EliminationRaceEnvironmentManager::BringTrophy(Object place) {
    const Vector3 from = trophy->Position(), to = place ? place->Position() : from;
    const Vector3 large = trophy->LocalScale(), small = place ? place->LocalScale() : Vector3();
    prize = Tween(0.0f, 1.0f, CAMERA_ZOOM_DURATION,
                  [this, from, to, large, small](float part) {
                      trophy->SetPosition(Lerp(from, to, part));
                      trophy->SetLocalScale(Lerp(large, small, part));
                  })
                .Ease(Ease::OutSine)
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
