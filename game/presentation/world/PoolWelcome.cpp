#include "game/presentation/world/PoolWelcome.h"

#include "engine/core/Time.h"
#include "engine/picture/Environment.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/camera/DiveArc.h"
#include "game/presentation/camera/ThinsNearby.h"
#include "game/presentation/effects/FoamCurtain.h"
#include "game/presentation/world/Surroundings.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/CharacterBody.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/RaceGemManager.h"
#include "game/race/track/SceneManager.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(PoolWelcome, splash, party, bullseye, target, stage, prize, pedestals, seats, openings, curtain, sky,
       splashSeconds, depth)

void PoolWelcome::OnEnable() {
    Listen(EventBus::OnFinishJumpStart, &PoolWelcome::Jumped);
    Listen(EventBus::OnEnterPool, &PoolWelcome::Entered);
    Listen(EventBus::OnRestartLevel, &PoolWelcome::Leave);
    Listen(EventBus::OnMainMenu, &PoolWelcome::Leave);
    Listen(EventBus::OnCountDownStart, &PoolWelcome::Leave);
}

void PoolWelcome::OnDisable() { Leave(); }

void PoolWelcome::Jumped() {
    OpenTheWay(false);
    dive.Stop();
    dive = StartRoutine(ClearTheWay());
}

// What the player will not touch any more would only stand before the picture of his dive.
Routine PoolWelcome::ClearTheWay() {
    constexpr float TakeOff = 0.2f, Step = 0.1f;  // seconds
    constexpr float Reach = 1, WholeTarget = 3;   // metres
    constexpr const char* Gem = "gem";            // so large that even one on his way would hide him
    co_await Seconds(TakeOff);
    ClearTheSky(false);  // the camera looks down at the pool, and will turn round
    TurnGiants(false);
    CharController& player = *PlayerController::Rider();
    if (const Ref<RaceGemManager> gems = RaceGemManager::Registered())
        for (const Ref<RaceGemController>& gem : gems->CurrentGems) Hide(*gem->VisualGO);
    std::vector<Object> items = ItemsInTheAir();
    while (!player.enteredPool()) {
        const DiveArc arc{player.GetCurrentPosition(), player.charRigidController->Body().LinearVelocity()};
        const float flight = arc.SecondsTo(Owner().Position().y);
        std::erase_if(items, [&](const Object& item) {
            if (!item) return true;
            for (float seconds = 0; seconds < flight && !item->HasTag(Gem); seconds += Step / 2)
                if (Distance(arc.After(seconds), item->Position()) < Reach) return false;
            Hide(*item);
            return true;
        });
        if (target && Distance(arc.After(flight), Owner().Position()) > WholeTarget) target->SetActive(false);
        co_await Seconds(Step);
    }
}

void PoolWelcome::Entered() {
    bullseye->SetActive(false);
    reception.Stop();
    reception = StartRoutine(Receive());
}

// The crown of water would rise through it.
Routine PoolWelcome::SinkTarget() {
    constexpr float Sinking = 0.15f, Deep = 0.8f;  // seconds; metres
    if (!target) co_return;
    targetAfloat = target->LocalPosition();
    for (float since = 0; since < Sinking; since += Time::Delta()) {
        target->SetLocalPosition(*targetAfloat + Vector3::Down() * (Deep * since / Sinking));
        co_await NextFrame();
    }
    target->SetActive(false);
}

float PoolWelcome::DepthOfPlayer() const {
    const Ref<CharController> rider = PlayerController::Rider();
    return rider ? Owner().Position().y - rider->charRigidContainer->Position().y : 0;
}

Routine PoolWelcome::Receive() {
    constexpr float Above = -2;  // metres: who is shot over the pool has reached it, however high he is
    if (DepthOfPlayer() < Above) {
        const Ref<SceneObject> ownSplash = PlayerController::Rider()->charRigidController->PoolWaterEffects;
        ownSplash->SetActive(false);
        while (DepthOfPlayer() < 0) co_await NextFrame();
        ownSplash->SetActive(true);
    }
    dive.Stop();
    dive = StartRoutine(SinkTarget());
    co_await Seconds(splashSeconds);
    curtain->Sweep(FoamCurtain::Way::Up, [this] {
        OpenTheWay(false);  // until now the camera may stand in the podium
        CrownWinner();
        CameraController::Instance()->DiveAfterRider();
    });
    while (DepthOfPlayer() < depth) co_await NextFrame();
    while (DepthOfPlayer() > depth) co_await NextFrame();
    curtain->Sweep(FoamCurtain::Way::Down, [this] { Greet(); });
}

// As the board will show them: the first cup may have lifted the player to a better place.
std::vector<Ref<CharController>> PoolWelcome::RidersInOrder() {
    std::vector<Ref<CharController>> riders = RaceManager::Instance()->FinishedCharacters();
    if (const Ref<EliminationRaceManager> rounds = EliminationRaceManager::Registered())
        std::ranges::stable_sort(riders, {}, [&board = rounds->GetAllPlayers()](const Ref<CharController>& rider) {
            return std::ranges::find(board, rider->GetProfile()) - board.begin();
        });
    return riders;
}

// In a race the display gives the crown, but a rival may have come before whoever led in the air.
void PoolWelcome::CrownWinner() {
    const std::vector<Ref<CharController>> order = RidersInOrder();
    for (const Ref<CharController>& rider : order)
        rider->charVisualController->UpdateFirst3Effects(rider == order.front() ? 0 : 1);
}

void PoolWelcome::Greet() {
    const Ref<CharController> player = PlayerController::Rider();
    if (!player) return;
    const Ref<EliminationRaceManager> rounds = EliminationRaceManager::Registered();
    isCelebrating = !rounds || !rounds->IsPlayerOut();
    guests.Seat(*player, stage, isCelebrating ? PoolGuests::Mood::Cheers : PoolGuests::Mood::Sighs);
    SeatRivals();
    if (target) target->SetActive(false);
    for (const Object& item : ItemsInTheAir()) Hide(*item);
    // The last slide with its striped arch would stand right behind the trophy.
    if (const Ref<SceneManager> track = LevelManager::Instance()->DefaultLevelGenerator) Hide(track->Owner());
    ClearTheSky(true);
    TurnGiants(true);

    prize->SetActive(true);
    party->SetActive(isCelebrating);
    splash->SetPlace(stage->Position(), stage->Rotation());
    splash->SetActive(true);
    const Ref<CameraController> camera = CameraController::Instance();
    camera->WatchStage(stage);
    if (!isCelebrating) camera->ShakeCameraOnImpact(0.35f, 0.1f, 9);
}

static bool IsSeen(const SceneObject& thing) {
    return std::ranges::any_of(thing.FindAllBelow<Renderer>(), [](const auto& part) { return part->WasSeen(); });
}

// Seen from its foot, all that a long slide has passed would crowd above the podium. The nearest few stay, but for what
// drifts before a giant's face, and for boats behind the podium: their masts would stand on its steps.
void PoolWelcome::ClearTheSky(bool isCovered) {
    constexpr float Sky = 60, Face = 15, Near = 230, Beside = 16;  // metres above the pool, and from it; degrees
    constexpr float Steps = 22;                                    // degrees, to each side of the podium's middle
    const Vector3 podium = prize->Position() - Owner().Position();
    for (const Ref<Surroundings>& decor : Scenes::FindComponents<Surroundings>()) {
        const std::vector<Object> giants = decor->Giants(), boats = decor->Boats();
        for (const Object& thing : decor->SolidThings()) {
            const Vector3 way = thing->Position() - Owner().Position();
            const auto isBefore = [&](const Object& giant) {
                const Vector3 behind = giant->Position() - Owner().Position();
                return way.Length() < behind.Length() && Angle(way.XZ(), behind.XZ()) < Beside;
            };
            const bool isGiant = std::ranges::find(giants, thing) != giants.end();
            const bool isBoat = std::ranges::find(boats, thing) != boats.end();
            const bool isInTheWay = (way.y > Sky && way.XZ().Length() > Near) ||
                                    (isBoat && Angle(way.XZ(), podium.XZ()) < Steps) ||
                                    (way.y > Face && !isGiant && std::ranges::any_of(giants, isBefore));
            if (isInTheWay && (isCovered || !IsSeen(*thing))) Hide(*thing);
        }
    }
}

// They face the riders who come down the slide, and would show their backs to who looks up from the pool.
void PoolWelcome::TurnGiants(bool isCovered) {
    for (const Ref<Surroundings>& decor : Scenes::FindComponents<Surroundings>()) {
        const std::vector<Object> giants = decor->Giants();
        std::vector<Vector3> seen;  // a top and its stem stand at one place, and turn together
        for (const Object& giant : giants)
            if (!isCovered && IsSeen(*giant)) seen.push_back(giant->Position());
        for (const Object& giant : giants) {
            if (std::ranges::find(seen, giant->Position()) != seen.end()) continue;
            const Vector3 way = stage->Position() - giant->Position();
            turned.emplace_back(giant, giant->Rotation());
            giant->SetRotation(Quaternion::LookRotation({way.x, 0, way.z}));
        }
    }
}

// The first places have their pedestals. Of the others, those who came in last are still about.
void PoolWelcome::SeatRivals() {
    const std::vector<Ref<CharController>> order = RidersInOrder();
    const auto mayTakeSeat = [this](CharController& rider) { return rider.enteredPool() && !guests.Has(rider); };
    for (size_t place = 0; place < Min(pedestals.size(), order.size()); ++place)
        if (mayTakeSeat(*order[place]))
            guests.Seat(*order[place], pedestals[place],
                        place == 0 ? PoolGuests::Mood::Cheers : PoolGuests::Mood::Claps);
    size_t taken = 0;
    for (size_t place = order.size(); place-- > 0 && taken < seats.size();)
        if (mayTakeSeat(*order[place])) guests.Seat(*order[place], seats[taken++], PoolGuests::Mood::Claps);
    for (const Ref<BotController>& bot : BotManager::Instance()->Bots)
        if (!guests.Has(*bot->characterController)) guests.SendAway(*bot->characterController);
}

std::vector<PoolWelcome::Object> PoolWelcome::ItemsInTheAir() const {
    constexpr float Near = 70;  // metres
    std::vector<Object> items;
    for (const Ref<CollectableController>& item : Scenes::FindComponents<CollectableController>())
        if (Distance(item->Owner().Position(), Owner().Position()) < Near) items.push_back(&item->Owner());
    return items;
}

void PoolWelcome::Hide(const SceneObject& item) {
    for (const Ref<ThinsNearby>& thinning : item.FindAllBelow<ThinsNearby>()) {  // it would show parts again
        if (!thinning->IsEnabled()) continue;
        thinning->SetEnabled(false);
        thinned.push_back(thinning);
    }
    for (const Ref<Renderer>& renderer : item.FindAllBelow<Renderer>(true))
        if (!std::exchange(renderer->forceOff, true)) hidden.push_back(renderer);
}

void PoolWelcome::OnLateFrame() {
    if (guests.IsEmpty()) return;
    guests.Hold();
    // In every frame: the camera brings the sky of before along when it comes up.
    if (isCelebrating) Environment::Current().skybox = sky;
}

void PoolWelcome::OpenTheWay(bool isOpen) {
    for (const Ref<ThinsNearby>& thing : openings)
        if (thing) thing->SetEnabled(isOpen);
}

void PoolWelcome::Leave() {
    OpenTheWay(true);
    dive.Stop();
    reception.Stop();
    curtain->Clear();
    guests.Leave();
    for (const Ref<Renderer>& renderer : std::exchange(hidden, {}))
        if (renderer) renderer->forceOff = false;
    for (const Ref<ThinsNearby>& thinning : std::exchange(thinned, {}))
        if (thinning) thinning->SetEnabled(true);
    for (; !turned.empty(); turned.pop_back())  // the latest first: some have turned twice
        if (const auto& [giant, rotation] = turned.back(); giant) giant->SetRotation(rotation);
    splash->SetActive(false);
    prize->SetActive(false);
    bullseye->SetActive(true);
    if (target) target->SetActive(true);
    if (const std::optional<Vector3> afloat = std::exchange(targetAfloat, {}); afloat && target)
        target->SetLocalPosition(*afloat);
    if (Environment::Current().skybox == sky) Environment::Current().skybox = nullptr;
}

}  // namespace flumeway
