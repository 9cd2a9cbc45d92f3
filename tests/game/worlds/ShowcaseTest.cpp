// After a round: who stands where, who goes under, and that the next race finds everything as it was.
#include "engine/picture/Camera.h"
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
    }
    Loop::RunFor(6);
    for (const Ref<EliminationRacePlayerSpot>& spot : spots) EXPECT_EQ(spot->Owner().IsActive(), spot->Index() < 16);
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
                    spot->character3Dgroup->LocalScale() == Vector3::One() && !spot->FxSplash->IsActive());
}

}  // namespace
