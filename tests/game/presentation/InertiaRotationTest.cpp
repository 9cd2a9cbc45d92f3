/*
 * Checks a rig that swings with the turns of a body and comes back to its own pose, and a spray
 * that streams by the square of a rate. The first test steps a whole ride and reads after each
 * stretch of turning how far the rig stands from its rest angle. The second calls its controller
 * directly, since the result is there without a frame.
 */
#include "engine/core/Log.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/scene/Scene.h"
#include "game/presentation/effects/InertiaRotation.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/EmissionRateController.h"
#include "tests/support/Ride.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;

namespace {

TEST(InertiaRotationTest, SwingsIntoTurnsAndComesToRest) {
    const Ride ride(7, 0.02f);
    ride.Start();
    const Ref<SceneObject> body = &SceneObject::Create("Body"), rig = &SceneObject::Create("Rig");
    rig->SetLocalEuler({10, 30, 0});
    InertiaRotation& inertia = rig->AddComponent<InertiaRotation>();
    inertia.rig = rig;
    const LogCapture log;
    inertia.Init(&Ride::Player(), body, nullptr);
    // Without a config, Init reports it and leaves the component switched off; calling Init again
    // once the config is set is enough to switch it on.
    EXPECT_TRUE(log.Has("defaultRotationConfig is not assigned in the Inspector"));
    EXPECT_FALSE(inertia.IsEnabled());
    const Ref<IntertiaRotationConfig> settings = new IntertiaRotationConfig;
    inertia.defaultRotationConfig = settings;
    inertia.Init(&Ride::Player(), body, nullptr);
    EXPECT_TRUE(inertia.IsEnabled());

    const auto turn = [&](float rate, float seconds) {
        for (float passed = 0; passed < seconds; passed += 0.02f) {
            body->SetLocalEuler({0, body->LocalEuler().y + rate * 0.02f, 0});
            ride.Frame();
        }
        // 30 is the yaw the rig was given before Init, so 0 means that it is at rest.
        return DeltaAngle(30, rig->LocalEuler().y);
    };
    const float soon = turn(40, 0.1f);
    EXPECT_GT(soon, 0);
    EXPECT_LT(soon, 30);
    // At 40 degrees a second the swing settles at 40 degrees. After the first 0.1 seconds it is
    // still below 30, so it is approached gradually and not taken at once.
    EXPECT_NEAR(turn(40, 2), 40, 0.5f);
    EXPECT_NEAR(turn(0.4f, 2), 0, 0.5f) << "too slow to be a turn";
    EXPECT_NEAR(rig->LocalEuler().x, 10, 1e-3);
    turn(40, 1);
    // The end of the game puts the rig back at once: no frame runs between the event and the
    // check.
    EventBus::OnGameCompleted.Raise();
    EXPECT_NEAR(rig->LocalEuler().y, 30, 1e-3);
    Destroy(settings);
}

TEST(EmissionRateTest, StreamsByTheSquareOfTheRate) {
    const Ref<ParticleSystem> spray = &SceneObject::Create("Spray").AddComponent<ParticleSystem>();
    spray->rateOverTime = 40;
    EmissionRateController controller({spray, nullptr});
    // 40 * 0.5 * 0.5 = 10. A rate of 0.2 would give 1.6 but is held at 10 too, while 0 stops the
    // stream. That 1.0 gives 40 again shows that the first rate is kept and not the last one
    // written.
    for (const auto& [rate, expected] : {std::pair(0.5f, 10.0f), {0.2f, 10.0f}, {1.0f, 40.0f}, {0.0f, 0.0f}}) {
        controller.SetEmissionRate(rate);
        EXPECT_FLOAT_EQ(spray->rateOverTime, expected) << rate;
    }
}

}  // namespace
