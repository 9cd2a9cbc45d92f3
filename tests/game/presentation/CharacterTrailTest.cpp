// Trails from the hands of racers.
#include "engine/picture/Lines.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Ownership.h"
#include "game/presentation/effects/CharacterTrail.h"
#include "game/presentation/effects/NewVFXRuntimeSwap.h"
#include "game/race/riders/CharController.h"

#include <gtest/gtest.h>

using namespace flumeway;
using namespace engine;

namespace {

// Restarts the loop before and after a test. A failed ASSERT leaves the test body early, yet
// TearDown still runs, so the next test gets a restarted loop then too.
struct CharacterTrailTest : testing::Test {
    void SetUp() override { Loop::Restart(); }
    void TearDown() override { Loop::Restart(); }
};

TEST_F(CharacterTrailTest, HandsAreFoundInEveryFamilyOfSkeletons) {
    SceneObject& rig = SceneObject::Create("rig");
    SceneObject& arm = SceneObject::Create("Bip001 L Forearm", &rig);
    SceneObject& left = SceneObject::Create("Bip001 L Hand", &arm);
    CharacterHandBoneBinding hands;
    EXPECT_FALSE(CharacterHandBoneResolver::TryResolveHandBones(&rig, nullptr, hands)) << "one hand is not enough";
    // A left hand of a second family, deeper in the tree. That family has no right hand here, so
    // the pair has to come from the bones named Bip001.
    SceneObject::Create("mixamorig:LeftHand", &left);
    SceneObject& right = SceneObject::Create("Bip001 R Hand", &rig);
    ASSERT_TRUE(CharacterHandBoneResolver::TryResolveHandBones(&rig, nullptr, hands));
    EXPECT_EQ(hands.rigFamilyName, "bip001") << "the first bone that fits decides";
    // Forearms are optional: this rig has no right one, and the search succeeds with that entry
    // left empty.
    EXPECT_TRUE(hands.leftHand.Get() == &left && hands.rightHand.Get() == &right && hands.leftForeArm.Get() == &arm &&
                !hands.rightForeArm);

    SceneObject& own = SceneObject::Create("own");
    SceneObject::Create("L", &own);
    SceneObject::Create("R", &own);
    auto* const profile = &UntilRestart(*new CharacterRigBoneProfile);
    profile->_extraRigFamilies = {{"ours", "L", "R", "", ""}};
    // The same skeleton fails without the profile and passes with it, so the names "L" and "R"
    // count only because the profile lists them.
    EXPECT_FALSE(CharacterHandBoneResolver::TryResolveHandBones(&own, nullptr, hands));
    EXPECT_TRUE(CharacterHandBoneResolver::TryResolveHandBones(&own, profile, hands));
}

TEST_F(CharacterTrailTest, LengthWidthAndColour) {
    SceneObject& racer = SceneObject::Create("racer");
    SceneObject& object = SceneObject::Create("trail");
    TrailRenderer& trail = object.AddComponent<TrailRenderer>();
    trail.widthMultiplier = 0.5f;
    CharacterTrailLengthDriver& driver = object.AddComponent<CharacterTrailLengthDriver>();
    EXPECT_FLOAT_EQ(trail.time, 0.6f);
    // A length of 7 lasts 0.35 seconds, or 20 units a second. At that rate 100 would last 5
    // seconds and 1 only 0.05, so 1.5 and 0.08 are the limits on either side.
    for (const auto& [length, seconds] : {std::pair(100.0f, 1.5f), {1.0f, 0.08f}, {7.0f, 0.35f}}) {
        driver.SetTargetTrailLength(length);
        EXPECT_FLOAT_EQ(trail.time, seconds);
    }
    driver.SetCharacterScaleSource(&racer, 1);
    // The racer doubles in size after the driver was given him, and the width follows in the next
    // frame: 0.5 * 2 = 1.
    racer.SetLocalScale({2, 2, 2});
    Loop::RunFrame(0.02f);
    EXPECT_FLOAT_EQ(trail.widthMultiplier, 1);

    CharacterTrailColorizer& colorizer = object.AddComponent<CharacterTrailColorizer>();
    colorizer.ApplyTint({1, 0.5f, 0, 1});
    colorizer.ApplyTint({0, 0, 1, 1});
    EXPECT_EQ(trail.color.Evaluate(0), Color(1, 0.5f, 0, 1)) << "the first tint stays";
}

TEST_F(CharacterTrailTest, OnlyJumpsThatBeginOnASlideStartTrailsAnew) {
    using enum CharacterStatus;
    EXPECT_TRUE(NewVFXRuntimeSwap::ShouldResetTrailsForJump(OnTube, BumpedJump));
    EXPECT_FALSE(NewVFXRuntimeSwap::ShouldResetTrailsForJump(InSlingshot, BumpedJump));
    // The status before the jump comes first: the pair from above, turned round, must not reset
    // anything.
    EXPECT_FALSE(NewVFXRuntimeSwap::ShouldResetTrailsForJump(BumpedJump, OnTube));
}

}  // namespace
