// After a round: who stands where, who goes under, and that the next race finds everything as it was.
#include "engine/input/Screen.h"
#include "engine/interface/Canvas.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/cups/showcase/EliminationRaceEnvironmentManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/EventBus.h"
#include "tests/support/Ride.h"

#include <gtest/gtest.h>

using namespace flumeway;
using namespace engine;

namespace {

TEST(ShowcaseTest, TheEliminatedGoUnderAndTheCameraFindsThePlayer) {
    const Ride ride(0);
    ride.Start();
    Loop::RunFor(1);
    EliminationRaceManager& round = *EliminationRaceManager::Instance();
    EliminationRaceEnvironmentManager& showcase = *round.eliminationEnvironment;
    const auto& spots = showcase.eliminationRacePlayerSpots;
    const auto waiting = [&] {
        const Ref<SceneObject> pool = showcase.Owner().Find(EliminationRaceAvatarPool::ROOT_NAME);
        return pool ? pool->ChildCount() : 0;
    };
    EventBus::OnEnterPool.Raise();
    EventBus::OnEnterPool.Raise();
    EXPECT_EQ(waiting(), 2);
    Loop::RunFrames(20);
    EXPECT_EQ(waiting(), 32);

    round.ForceCompleteRace(5);
    GameManager::Instance()->GameCompleted();
    ride.Until([&] { return showcase.content->IsActive(); }, 20);
    EXPECT_EQ(waiting(), 0);
    for (const Ref<EliminationRacePlayerSpot>& spot : spots) {
        EXPECT_TRUE(spot->Avatar() && spot->Avatar()->IsActiveInTree()) << spot->Index();
        EXPECT_EQ(spot->youTag->IsActive(), spot->Index() == 5);
        EXPECT_TRUE(spot->sign->GetComponent<Canvas>()->GetCamera());  // or the race's, where it stays on, takes it
    }
    Loop::RunFor(6);
    for (const Ref<EliminationRacePlayerSpot>& spot : spots) {
        EXPECT_EQ(spot->Owner().IsActive(), spot->Index() < 16);
        EXPECT_EQ(spot->calmWater->IsActive(), spot->IsMainPlayer()) << spot->Index();
        if (spot->IsQualified()) EXPECT_EQ(spot->character3Dgroup->IsActive(), spot->IsMainPlayer()) << spot->Index();
    }
    EXPECT_NEAR(Distance(showcase.cameraContainer->Position(), spots[5]->GetCameraPosTransform()->Position()), 0,
                1e-3f);

    // Left in the middle of its sequence, it takes nothing along into the next.
    showcase.Show(20);
    ride.Until([&] { return spots[31]->FxSplash->IsActive(); }, 5);
    Loop::RunFor(0.2f);
    showcase.Hide();
    Loop::RunFor(4);
    EXPECT_TRUE(CameraController::Instance()->camera->IsEnabled());
    for (const Ref<EliminationRacePlayerSpot>& spot : spots)
        EXPECT_TRUE(!spot->Avatar() && spot->character3Dgroup->LocalPosition() == Vector3() &&
                    spot->character3Dgroup->IsActive() && spot->character3Dgroup->LocalScale() == Vector3::One() &&
                    !spot->FxSplash->IsActive());
}

TEST(ShowcaseTest, WhateverThePicturesShapeAllAreInItAndTheWinnerHasHisWholeTrophy) {
    const Ride ride(0);
    ride.Start();
    EliminationRaceManager& round = *EliminationRaceManager::Instance();
    round.ForceCompleteRace(0);
    EliminationRaceEnvironmentManager& showcase = *round.eliminationEnvironment;
    const Camera& camera = *showcase.cameraContainer->GetComponent<Camera>();
    const auto isShown = [&](Vector3 point) {
        const Vector3 place = camera.WorldToViewport(point);
        return place.x > 0 && place.x < 1 && place.y > 0 && place.y < 0.85f;  // the cup's panel lies above
    };
    for (const auto& [width, height] : {std::pair{540, 960}, {1080, 2400}, {768, 1024}}) {
        Screen::Set(width, height);
        showcase.Show(0);
        Loop::RunFrames(2);
        constexpr float Ring = 1;  // metres
        for (const Ref<EliminationRacePlayerSpot>& spot : showcase.eliminationRacePlayerSpots)
            for (const float side : {-Ring, Ring})
                EXPECT_TRUE(isShown(spot->Owner().Position() + Vector3(side, 0, 0))) << spot->Index() << " " << height;
        Loop::RunFor(6);
        for (const Ref<MeshRenderer>& part : showcase.trophy->FindAllBelow<MeshRenderer>())
            for (const Vector3 corner : {part->WorldBounds().Min(), part->WorldBounds().Max()})
                EXPECT_TRUE(isShown(corner)) << height;
        showcase.Hide();
    }
}

}  // namespace
