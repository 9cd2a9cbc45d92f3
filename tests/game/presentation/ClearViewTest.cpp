// In the last flight many rivals are about; the picture belongs to the player.
#include "engine/picture/Camera.h"
#include "engine/scene/SmoothMotion.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "tests/support/Ride.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace flumeway;

namespace {

// Rivals between the camera and the player, so near to the line of sight that they cover him; or would, where their
// bodies are.
int CountCovering(bool asShown) {
    constexpr float Covering = 1.4f, Size = 0.5f;
    const SceneObject& eye = CameraController::Instance()->Lens();
    const Vector3 player = eye.ToLocal(Ride::Player().CharVisualContainer->Position());
    int covering = 0;
    for (const Ref<BotController>& bot : BotManager::Instance()->Bots) {
        const CharController& rival = *bot->characterController;
        const Vector3 aside = rival.CharVisualContainer->GetComponent<SmoothMotion>()->aside;
        const Vector3 shown = rival.CharVisualContainer->Position();
        const Vector3 place = eye.ToLocal(asShown ? shown : shown - rival.charRigidContainer->Rotation() * aside);
        covering += !rival.IsOnTube() && place.z > Size && place.z < player.z - Size &&
                    Distance(place, player * (place.z / player.z)) < Covering;
    }
    return covering;
}

TEST(ClearViewTest, NoRivalCoversWhoDives) {
    int would = 0, does = 0;
    for (const int seed : {0, 1, 3, 5, 8}) {
        const Ride ride(seed);
        SmoothMotion::SetShown(true);
        ride.Start();
        Loop::Picture().Add([&] {
            if (!Ride::Player().isFinishJump()) return;
            would += CountCovering(false);
            does += CountCovering(true);
        });
        ride.Until([] { return Ride::Player().enteredPool(); });
    }
    EXPECT_GT(would, 10) << "else this shows nothing";
    EXPECT_LT(does, would / 4);
}

}  // namespace
