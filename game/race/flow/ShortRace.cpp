/*
 * Runs the whole game as one endless routine: menu, countdown, race, and back to the menu behind a
 * loading view. Play waits on flags which events and callbacks set, and calls Prepare whenever the
 * level is marked as not loaded; clearing that mark is therefore how a new course is asked for,
 * both after a race and by a script. A fall is handled beside it, by a routine of its own that
 * revives the player.
 */
#include "game/race/flow/ShortRace.h"

#include "engine/data/Assets.h"
#include "engine/interface/Label.h"
#include "engine/system/Script.h"
#include "game/foundation/ABTestLoader.h"
#include "game/meta/shop/MainMenuScreen.h"
#include "game/presentation/AudioLibrary.h"
#include "game/presentation/AudioManager.h"
#include "game/presentation/CameraController.h"
#include "game/presentation/CameraFOVAdjustment.h"
#include "game/presentation/HapticManager.h"
#include "game/presentation/SoundEffect.h"
#include "game/presentation/Surroundings.h"
#include "game/race/flow/BotManager.h"
#include "game/race/flow/ColorManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/GameManager.h"
#include "game/race/flow/LevelMechanics.h"
#include "game/race/flow/RaceManager.h"
#include "game/race/flow/ScoreManager.h"
#include "game/race/riders/BotCharController.h"
#include "game/race/riders/BotController.h"
#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/DotsRaceSimulation.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/SceneManager.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(ShortRace, floor, seed, hasScenery)

namespace {

std::string DescribeRace() {
    const CharController& rider = *PlayerController::Instance()->characterController;
    const PathFollower& path = *rider.pathFollower;
    return Format("{0:F2} s: {1:F1} of {2:F0} m, rank {3}, {4} {5}, speed {6:F1}, roll {7:F0}, height {8:F1}",
                  RaceDeterminism::Time(), path.FollowerDistancePassed, path.SequenceTotalLength(),
                  rider.CurrentRacePos + 1, EnumName(rider.GetCharacterStatus()),
                  rider.CharacterAlive ? "alive" : "fallen", rider.CurrentSpeed(), rider.GetCurrentRotation(),
                  rider.GetCurrentPosition().y);
}

// Both are needed: the level counts as loaded during a race too, and the menu is active while its
// course is still being built.
bool IsReady() {
    return LevelManager::Registered() && LevelManager::Registered()->IsLoaded() && GameManager::IsMainMenuActive();
}

// Waits for the menu with a finished course, so that it does not change the settings while Prepare
// is at work. Taking back the loaded mark then makes Play's menu loop build the chosen course. A
// race number of 0 gives the ordinary course.
Task<> ChooseTrack(Json step) {
    while (!ShortRace::Registered() || !IsReady()) co_await NextFrame();
    ShortRace& race = *ShortRace::Registered();
    race.seed = int(step["race"].AsInteger());
    race.mechanics = int(step["mechanics"].AsInteger());
    race.hasObstacles = step["obstacles"].AsBoolean();
    LevelManager::Registered()->SetLevelLoaded(false);
}

}  // namespace

// Lets scripts choose a course, set the player's place along it, and ask for the state of the
// race.
void ShortRace::AddSteps() {
    Script::AddStep("race", ChooseTrack);
    Script::AddStep("place", [](Json step) -> Task<> {
        PlayerController::Instance()->characterController->SetFollowOffset(step["place"].AsSingle());
        co_return;
    });
    Script::AddState("race", DescribeRace);
    Script::AddCondition("ready", [](std::string_view) { return IsReady(); });
}

void ShortRace::OnStart() {
    RaceDeterminism::StepStarted().Add(this, &ShortRace::SteerRivals);
    EventBus::OnGameCompleted.Add(this, &ShortRace::Over);
    EventBus::OnDie.Add(this, &ShortRace::Fallen);
    EventBus::OnFinishPosition.Add(&SoundEffect::Play_WinPosition);
    EventBus::OnEnterPool.Add(this, &ShortRace::Cheer);
    StartRoutine(Play());
}

// Has to mirror OnStart. The sound's handler belongs to no object, so if it stayed, the next
// ShortRace would add it a second time.
void ShortRace::OnDestroy() {
    RaceDeterminism::StepStarted().Remove(this, &ShortRace::SteerRivals);
    EventBus::OnGameCompleted.Remove(this, &ShortRace::Over);
    EventBus::OnDie.Remove(this, &ShortRace::Fallen);
    EventBus::OnFinishPosition.Remove(&SoundEffect::Play_WinPosition);
    EventBus::OnEnterPool.Remove(this, &ShortRace::Cheer);
}

// The menu's picture: the player has turned round to whoever looks; before it lies the course.
void ShortRace::ShowRider() {
    const Ref<CameraController> rig = CameraController::Instance();
    const CharController& rider = *PlayerController::Instance()->characterController;
    rig->PrepareForMainMenuView();
    rig->SetFoV(46);
    // Takes only the yaw, so that the slope of the slide does not tilt the picture. The camera
    // stands 2.6 up and 8 back and looks down by 7 degrees.
    rig->Owner().SetPlace(rider.charRigidContainer->Position(), YawOnly(rider.charRigidContainer->Rotation()));
    rig->camera->Owner().SetLocalPlace({0, 2.6f, -8}, Quaternion::Euler(7, 0, 0));
    // Turns only the visible figure, not the body that rides; TurnToCourse turns it back.
    rider.CharVisualContainer->SetLocalEuler({0, 180, 0});
}

void ShortRace::Cheer() {
    constexpr int Medals = 3;
    // Counted from 0: the first place gets the win sound, 1 and 2 the cheering, and from 3 on
    // there is none.
    const int position = RaceManager::Instance()->GetPlayerFinishPosition();
    if (position == 0) SoundEffect::Play_Win();
    else if (position < Medals) SoundEffect::Play_Cheering();
}

// Out of the menu: the player turns round, and the camera moves to where it begins the race.
void ShortRace::TurnToCourse() {
    constexpr float TurnSeconds = 0.5f, MoveSeconds = 1;
    const Ref<CameraController> rig = CameraController::Instance();
    const Ref<Camera> camera = rig->camera;
    const Ref<SceneObject> eye = &camera->Owner(),
                           figure = PlayerController::Instance()->characterController->CharVisualContainer;
    // The view of the menu has to be noted in world space before the start button's work, which
    // sets up the race's camera.
    const Pose before{eye->Position(), eye->Rotation()};
    const float width = camera->fieldOfView;
    GameManager::Instance()->InitializeGameWithStartButton();
    // The same view, now seen from the rig as it stands for the race. Moving in the rig's own
    // space lets the camera follow the rig during the tween.
    const Pose from{rig->Owner().ToLocal(before.position), rig->Owner().Rotation().Inverse() * before.rotation};
    const Pose to{eye->LocalPosition(), eye->LocalRotation()};
    const Ref<CameraFOVAdjustment> lens = rig->cameraFOVAdjustment;
    // Otherwise two would write the field of view at once; it is given back when the move is done.
    lens->SetFOVAdjustmentEnabled(false);
    const auto move = [=](float part) {
        eye->SetLocalPlace(Lerp(from.position, to.position, part), Slerp(from.rotation, to.rotation, part));
        camera->fieldOfView = Lerp(width, lens->TargetFOV(), part);
    };
    // Puts the camera back to the menu's view at once, so that the race's view does not flash up
    // before the tween begins.
    move(0);
    Tween(0.0f, 1.0f, MoveSeconds, move)
        .Ease(Ease::InOutSine)
        .Link(eye)
        .OnComplete([=] { lens->SetFOVAdjustmentEnabled(true); })
        .Start();
    Tween(180.0f, 0.0f, TurnSeconds,
          [=](float yaw) {
              figure->SetLocalEuler({0, yaw, 0});
          })
        .Ease(Ease::InOutSine)
        .Link(figure)
        .Start();
}

// Over the riders on the grid.
void ShortRace::Say(const char* words) {
    constexpr float AboveRiders = 190;
    const Ref<UIManager> interface = UIManager::Registered();
    // The label is made at the first call and used again for all later words. Without a UIManager
    // nothing is shown and the countdown runs on.
    if (!text && interface) {
        RectTransform& place = RectTransform::Create("Count-down", interface->OverlayLayer().Get());
        text = &place.Owner().AddComponent<Label>();
        text->SetFont(Assets::Get<Font>("ui/fonts/display"));
        text->SetStyle(Assets::Get<TextStyle>("ui/fonts/outlined"));
        text->SetFontSize(170);
        text->SetWrap(false);
        place.SetAnchoredPosition({0, AboveRiders});
    }
    if (text) text->SetText(words);
}

// Each turn of the outer loop is one visit to the menu and one race. The steps of the start keep
// their order: leave the menu, turn the camera, count down, start the game, wake the bots, then
// tell the listeners.
Routine ShortRace::Play() {
    constexpr float CountDownStep = 0.6f, AfterPool = 8.5f, QuietWater = 0.08f;
    while (ABTestLoader::Registered() && !ABTestLoader::IsLoadingComplete()) co_await NextFrame();
    const Ref<GameManager> game = GameManager::Instance();
    const Ref<UIManager> interface = UIManager::Instance();
    for (;;) {
        GameManager::BeginMainMenu();
        if (const Ref<NavigationBar> tabs = NavigationBar::Instance()) tabs->OpenTab<MainMenuScreen>();
        for (isPlayPressed = false; !isPlayPressed;) {
            // Tested in each frame of the menu and not just once, because ChooseTrack can throw
            // the course away while the menu is open.
            if (!LevelManager::Instance()->IsLoaded()) {
                co_await Prepare();
                // The figure must be active during the short wait, for ShowRider aims the camera
                // by where its body then stands.
                PlayerController::Instance()->characterController->Owner().SetActive(true);
                co_await Seconds(0.1);  // it finds its place on the slide
                ShowRider();
                // The loading view from the race before asks for this, so it may go only now that
                // the picture is complete.
                isMenuReady = true;
            }
            co_await NextFrame();
        }
        GameManager::ExitMainMenu();
        TurnToCourse();
        EventBus::OnCountDownStart.Raise();
        const Ref<AudioManager> audio = AudioManager::Registered();
        // Without an AudioManager the handle is -1, and it is not used, as each later use tests
        // audio as well.
        const int water = audio ? audio->AcquireLoop(this, EAudioBus::Ambient) : -1;
        if (audio) audio->PlayLoop(water, AudioLibrary::GetSFXAudioClip(SFXAudioType::slideWaterLoop), QuietWater, 1);
        for (const char* const number : {"3", "2", "1"}) {
            Say(number);
            SoundEffect::Play_Countdown();
            HapticManager::Apply(HapticEvent::ButtonUI);
            co_await Seconds(CountDownStep);
        }
        if (audio) audio->ReleaseLoop(water);
        Say("GO!");
        SoundEffect::Play_CountdownGo();
        HapticManager::Apply(HapticEvent::ButtonUI);
        // Cleared before the start, so that the end of the last race does not end this one, and an
        // end raised during the start is not lost.
        isOver = false;
        game->StartGame();
        BotManager::Registered()->ActivateBots(true, true);  // here they are steered from outside
        EventBus::OnCountDownFinish.Raise();
        EventBus::OnRaceStart.Raise();
        co_await Seconds(CountDownStep);
        Say("");
        while (!isOver) co_await NextFrame();
        // Only a race with a finish position counts. The number decides in Prepare how hard the
        // next course is, so an unfinished first race leaves the next one as easy.
        if (RaceManager::Instance()->GetPlayerFinishPosition() >= 0) ++races;
        co_await Seconds(AfterPool);
        // Must be taken back before the view is shown, or the view would find the old true and
        // could go before the new course is there.
        isMenuReady = false;
        isCovered = !interface;  // then nobody looks
        if (interface)
            LoadingView::Show([this] { isCovered = true; }, [this] { return isMenuReady; }, true, true, "LeaveRace");
        while (!isCovered) co_await NextFrame();
        // Only now that the screen is covered may the course be given up; the menu loop then
        // builds the next.
        LevelManager::Instance()->SetLevelLoaded(false);
    }
}

void ShortRace::Fallen() { StartRoutine(BringBack()); }

Routine ShortRace::BringBack() {
    constexpr float AfterFall = 1.8f;
    co_await Seconds(AfterFall);
    // Asked again after the wait, as the player may have been revived in the meantime.
    if (!PlayerController::Instance()->characterController->CharacterAlive) GameManager::Instance()->DoRevive();
}

// Builds the next course from nothing to the riders on the grid. A seed other than 0, set by a
// script, fixes the course, its mechanics and its obstacles; otherwise the number of finished
// races decides.
Routine ShortRace::Prepare() {
    constexpr int FirstGenerated = 2;  // the tracks of the races before are recorded
    constexpr int AllMechanics = 63;
    const Ref<RaceManager> race = RaceManager::Instance();
    const Ref<SceneManager> track = LevelManager::Instance()->DefaultLevelGenerator;
    const Ref<GameManager> game = GameManager::Instance();
    // Comes first, because steering goes by it: ScriptedRivals does nothing while no game is
    // started, and so does not touch riders whose track is being cleared.
    GameManager::SetGameStarted(false);
    game->GameInitialized = false;
    if (!track->Tubes().empty()) track->Clear();
    race->LoadData();
    race->CalculateRaceHardness();
    race->SetRaceNumber(seed ? FirstGenerated : races);
    // Without a seed, races 0 and 1 have neither obstacles nor boosters; both come with race 2.
    race->ObstaclesEnabled = race->BoostersEnabled = seed ? hasObstacles : races >= FirstGenerated;
    // Has to be set before Generate, which is to draw the course from it.
    if (seed) LevelRandom::Set(uint32_t(seed));
    // Without a seed, race 0 has no mechanics and from race 1 on all are allowed: 63 sets the six
    // lowest bits of the mask.
    const int mask = seed ? mechanics : races > 0 ? AllMechanics : 0;
    LevelMechanicsManager::Instance()->ForceMechanic(LevelMechanicType(mask));
    CharsIteractionManager::Instance()->Init();
    ColorManager::Instance()->Init();
    DotsRaceSimulation::PrepareForRace();
    track->Generate();
    while (!track->IsTrackComplete()) co_await NextFrame();
    // The pool is looked for only when the track is complete, and the floor is then laid where the
    // pool stands.
    game->poolController = Scenes::FindComponent<PoolController>();
    floor->SetPlace(game->poolController->Owner().Position(), game->poolController->Owner().Rotation());
    if (hasScenery) Surroundings::Surround(*track);
    race->SaveData();
    game->EnableTouch();
    ScoreManager::Instance()->InitScore(true);
    game->StartGameIntro();
    // Comes after the intro, since Play and IsReady take this mark to mean that riders and track
    // are in place.
    LevelManager::Instance()->SetLevelLoaded(true);
    GameManager::NotifyHubEnvironmentReady();
}

}  // namespace flumeway
