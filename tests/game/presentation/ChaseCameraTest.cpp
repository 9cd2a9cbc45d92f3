/*
 * Checks the chase camera's parts with plain values, without a scene or a running loop. The rig
 * turns an input into a pose and remembers what it has eased so far, while its slide and air
 * targets and its turn after the rider are asked for without a rig. The session answers each frame
 * with a step such as Seed, Hold or Snap, and the gate says whether a race is chased and in which
 * mode. Time is handed in by the tests, so the order of the calls on one rig or session is part of
 * what is tested.
 */
#include "engine/picture/Camera.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/presentation/camera/ChaseCamera.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;

namespace {

constexpr float Frame = 0.02f;

// A rider on the slide who heads along +x, as a yaw of 90 turns forward from +z to +x. The preset
// and the normal preset are equal, so it makes no difference which of them a target is taken from.
ChaseInput Sliding() {
    ChaseInput input;
    input.Anchor = input.RiderPosition = {10, 5, 20};
    input.RigYawDeg = 90;
    input.PresetPosition = input.NormalPresetPosition = {0, 4, -6};
    input.PresetPitchDeg = input.NormalPresetPitchDeg = 20;
    return input;
}
ChaseInput Flying(Vector3 place) {
    ChaseInput input;
    input.State = ChaseRiderState::Air;
    input.Anchor = input.RiderPosition = place;
    return input;
}

TEST(ChaseCameraRigTest, StandsBehindTheRiderAndEasesToNewTargets) {
    const ChaseCameraRemoteConfig config;
    ChaseCameraRig rig;
    ChaseInput input = Sliding();
    const ChasePose first = rig.Step(input, config, Frame, 1);
    // The preset offset (0, 4, -6), turned by the yaw of 90, becomes (-6, 4, 0); added to the
    // anchor (10, 5, 20) it gives (4, 9, 20).
    EXPECT_TRUE(NearlyEqual(first.position, Vector3(4, 9, 20))) << "at its target at once";
    EXPECT_NEAR(first.rotation.ToEuler().x, 20, 1e-3);

    input.TrackPitchDeg = 30;
    input.Anchor.x += 1;
    // The last argument scales time. At 0 nothing is eased, but the move of the anchor is passed
    // on whole.
    const ChasePose still = rig.Step(input, config, Frame, 0);
    EXPECT_TRUE(NearlyEqual(still.position, first.position + Vector3(1, 0, 0))) << "moves along, but time stands still";
    const float before = still.rotation.ToEuler().x, after = rig.Step(input, config, Frame, 1).rotation.ToEuler().x;
    EXPECT_GT(after, before);
    // The new target is the preset's 20 degrees plus the track's 30. One frame must cover only a
    // part of the way there.
    EXPECT_LT(after, 50);

    const ChasePose elsewhere{{0, 8, 14}, Quaternion::Euler(5, 80, 0)};
    rig.Seed(input, config, elsewhere);
    // A step of no length shows the seeded state itself: the pose has to come back unchanged
    // although the target lies elsewhere.
    const ChasePose seeded = rig.Step(input, config, 0, 1);
    EXPECT_TRUE(NearlyEqual(seeded.position, elsewhere.position));
    EXPECT_TRUE(NearlyEqual(seeded.rotation, elsewhere.rotation));
}

TEST(ChaseCameraRigTest, TurnsWithTheRiderAndTheFlight) {
    ChaseCameraRemoteConfig config;
    ChaseInput closed = Sliding();
    closed.IsClosedTube = true;
    const ChaseCameraRig::Target over = ChaseCameraRig::SlideTarget(closed, config, 120);
    // At 90 degrees the 4 metres above the rider become 4 metres to the side. The full 120 would
    // give about (-3.5, -2, -6), below him.
    EXPECT_TRUE(NearlyEqual(over.offset, Vector3(-4, 0, -6))) << "no further round than 90 degrees";
    const Vector3 forward = over.rotation * Vector3::Forward(), level = ProjectOnPlane(Vector3::Up(), forward);
    // The camera itself rolls less than its place swings round: 35 degrees against 90. The roll is
    // measured between its own up and the world's up, laid into the plane across its view.
    EXPECT_NEAR(Angle(level, over.rotation * Vector3::Up()), 35, 0.01);

    ChaseInput downward = Sliding();
    downward.IsDownwardTube = true;
    downward.TrackPitchDeg = 60;
    EXPECT_FLOAT_EQ(ChaseCameraRig::SlideTarget(downward, config, 0).framePitchDeg, 60);
    config.DownwardChase = false;
    EXPECT_EQ(ChaseCameraRig::SlideTarget(downward, config, 0).framePitchDeg, 0);

    ChaseInput air = Flying({});
    EXPECT_EQ(ChaseCameraRig::AirTarget(air, config, {0, -2.9f, 0}).framePitchDeg, 0) << "too slow to tell";
    // A fall straight down is 90 degrees steep, but the frame pitches by 50 at most. The speed
    // from which it pitches at all lies between 2.9 and 10.
    EXPECT_FLOAT_EQ(ChaseCameraRig::AirTarget(air, config, {0, -10, 0}).framePitchDeg, 50);
    // The expected view looks 3 down for every 8 ahead and is then rolled. A rate of 55 rolls it
    // by 4 degrees; four times that rate gives only 8, not 16, so the roll is limited.
    const auto bank = [&](float rate) {
        air.AirYawRateDegPerSec = rate;
        const Quaternion turn = ChaseCameraRig::AirTarget(air, config, {}).rotation;
        return NearlyEqual(
            turn, Quaternion::LookRotation({0, -3, 8}, Quaternion::Euler(0, 0, rate > 100 ? -8 : -4) * Vector3::Up()));
    };
    EXPECT_TRUE(bank(55));
    EXPECT_TRUE(bank(220));
}

TEST(ChaseCameraRigTest, KeepsWhoeverSwingsAsideWholeInThePicture) {
    constexpr float Width = 0.4f, Ring = 0.85f;  // half the picture's, a metre before the eye; half the ring's
    const ChasePose camera{{3, 4, 5}, Quaternion::Euler(20, 70, 10)};
    EXPECT_FLOAT_EQ(ChaseCameraRig::TurnAfterRider(camera, camera.Point({0.5f, -2, 7}), Width, 0), 0) << "no need";
    // At a depth of 7 the picture reaches 7 * 0.4 = 2.8 to either side. With half the ring, 2.2
    // becomes 3.05 and is just cut off, while the 0.5 above comes to 1.35 and needs no turn.
    for (const float aside : {-3.0f, -2.2f, 2.2f, 3.0f})
        for (const float turned : {-5.0f, 0.0f, 5.0f}) {
            const Vector3 rider = camera.Point({aside, -2, 7});
            const float turn = ChaseCameraRig::TurnAfterRider(camera, rider, Width, turned);
            const ChasePose after{camera.position, camera.rotation * Quaternion::Euler(0, turn, 0)};
            const Vector3 seen = after.LocalPoint(rider);
            EXPECT_LE(Abs(seen.x) + Ring, seen.z * Width) << aside << " m aside, turned by " << turned;
        }
}

TEST(CameraFrustumTest, SeesWhatACameraThereWouldSee) {
    const ChasePose pose{{3, 5, 7}, Quaternion::Euler(20, 40, 0)};
    const auto planes = CameraFrustum::CalculatePlanes(Matrix4::Perspective(60, 0.5f, 0.3f, 100), pose);
    EXPECT_TRUE(IsInFrustum(planes, {pose.Point({0, 0, 10}), {}}));
    // At a depth of 10 the picture reaches about 5.8 up and 2.9 aside, as it is half as wide as
    // high. The four points lie behind the eye, above, to the right and beyond the far plane at
    // 100.
    for (const Vector3 outside : {Vector3(0, 0, -1), Vector3(0, 7, 10), Vector3(4, 0, 10), Vector3(0, 0, 120)})
        EXPECT_FALSE(IsInFrustum(planes, {pose.Point(outside), {}})) << outside.x << " " << outside.y;
}

TEST(ChaseCameraSessionTest, BridgesGapsAndBlendsOut) {
    ChaseCameraSession session;
    EXPECT_EQ(session.Advance(true, false, Frame, 1), ChaseSessionStep::Seed);
    EXPECT_EQ(session.SeedBlendWeight(), -1);
    EXPECT_EQ(session.Advance(true, false, Frame, 1.02), ChaseSessionStep::Continue);
    // A gap of 0.05 seconds is bridged; the next frame makes it 0.07, which is too long, and the
    // blend out begins at 1.09.
    EXPECT_EQ(session.Advance(false, false, 0.05f, 1.07), ChaseSessionStep::Hold);
    EXPECT_EQ(session.Advance(false, false, Frame, 1.09), ChaseSessionStep::Inactive);
    // The blend lasts 0.35 seconds, from 1.09 to 1.44. These questions look ahead and must not
    // change the session, which goes on at 1.19 below.
    EXPECT_TRUE(session.IsBlendingOut(1.43));
    EXPECT_FALSE(session.IsBlendingOut(1.45));
    EXPECT_EQ(session.Advance(true, false, Frame, 1.19), ChaseSessionStep::Seed);
    // The chase returns 0.1 seconds into the blend out, so the weight is about 0.2. The -1 further
    // up stands for no blend to take over from.
    EXPECT_NEAR(session.SeedBlendWeight(), SmoothStep(0, 1, 0.1f / 0.35f), 1e-4);
    EXPECT_EQ(session.Advance(true, true, Frame, 1.21), ChaseSessionStep::Inactive) << "handed over: no grace";
    session.Reset(true);
    EXPECT_EQ(session.Advance(true, false, Frame, 1.23), ChaseSessionStep::Snap);
}

TEST(ChaseCameraGateTest, SaysWhyARaceIsNotChased) {
    const ChaseGateInput on{.ConfigEnabled = true, .FirstTimeAppearance = 1, .CurrentLevel = 1, .IsNormalMode = true};
    const auto with = [&](auto change) {
        // Each case changes a copy of an input that passes, so one condition alone accounts for
        // the answer.
        ChaseGateInput input = on;
        change(input);
        std::string mode;
        const bool isChased = ChaseCameraGate::Decide(input, mode);
        EXPECT_EQ(isChased, mode == ChaseCameraModes::Chase);
        return mode;
    };
    EXPECT_EQ(with([](ChaseGateInput&) {}), "chase");
    EXPECT_EQ(with([](ChaseGateInput& input) { input.ForceOff = true; }), "");
    EXPECT_EQ(with([](ChaseGateInput& input) { input.ConfigEnabled = false; }), "");
    // Level 0 comes before the first level with the chase, which is 1 here.
    EXPECT_EQ(with([](ChaseGateInput& input) { input.CurrentLevel = 0; }), "off_first_time");
    EXPECT_EQ(with([](ChaseGateInput& input) { input.IsNormalMode = false; }), "off_mode");
    EXPECT_EQ(with([](ChaseGateInput& input) { input.IsCustomLevel = true; }), "off_custom_level");
}

}  // namespace
