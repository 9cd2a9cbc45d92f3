// In the last flight many rivals are about; the picture belongs to the player.
#include "engine/core/Time.h"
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

// Rivals who look about as large as the player.
struct Company {
    int flying = 0, sunk = 0;  // some fall sooner than he does: they would do so into the podium
};

Company FindCompany() {
    constexpr float Near = 10, Deeper = 3;  // metres behind him, below him
    const Camera& camera = *CameraController::Instance()->camera;
    const Vector3 player = Ride::Player().CharVisualContainer->Position();
    Company company;
    for (const Ref<BotController>& bot : BotManager::Instance()->Bots) {
        const CharController& rival = *bot->characterController;
        const Vector3 shown = rival.CharVisualContainer->Position(), seen = camera.WorldToViewport(shown);
        if (rival.IsOnTube() || seen.z <= 0 || seen.z >= camera.WorldToViewport(player).z + Near || seen.x <= 0 ||
            seen.x >= 1 || seen.y <= 0 || seen.y >= 1)
            continue;
        company.flying += !rival.enteredPool();
        company.sunk += shown.y < player.y - Deeper;
    }
    return company;
}

TEST(ClearViewTest, AFewRivalsFlyBesideWhoDivesAndNobodyCoversHim) {
    constexpr float Settled = 0.5f;  // seconds
    constexpr int Enough = 10;
    int would = 0, does = 0, frames = 0, withCompany = 0, crowded = 0, sunk = 0;
    // Five rides, and more until enough rivals would have been in the way.
    for (int seed = 10; seed < 15 || (would <= Enough && seed < 40); ++seed) {
        const Ride ride(seed);
        SmoothMotion::SetShown(true);
        ride.Start();
        Loop::Picture().Add([&, seconds = 0.0f]() mutable {
            if (!Ride::Player().isFinishJump()) return;
            seconds += Time::Delta();
            const Company company = seconds > Settled ? FindCompany() : Company();
            frames += seconds > Settled;
            withCompany += company.flying > 1;
            crowded += company.flying > 4;
            sunk += company.sunk;
            would += CountCovering(false);
            does += CountCovering(true);
        });
        ride.Until([] { return Ride::Player().enteredPool(); });
    }
    EXPECT_GT(would, Enough) << "else this shows nothing";
    EXPECT_LT(does, would / 4);
    EXPECT_GT(withCompany, frames / 2);
    EXPECT_LT(crowded, frames / 20) << "who has only just left the slide is on his way back";
    EXPECT_LT(sunk, frames / 20);
}

}  // namespace
