/*
 * Follows a rival who is knocked out and thrown at the camera: his figure is taken from his own
 * hierarchy, shown on the lens and given back. The fixture starts a ride and lets it run until the
 * rivals are under way. Tests either throw a rival with BumpToRight, which plays the whole show,
 * or raise the kill event through Knock, which asks just whether the presenter picks him. Then
 * they step frames and look at the parent of the figure, the cracks and IsTrackingSpecialKo. A
 * figure counts as borrowed while its parent is not the one it had before the throw.
 */
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/picture/Camera.h"
#include "engine/scene/Scene.h"
#include "game/meta/shop/transports/TransportView.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/effects/KoOnScreenPresenter.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/CharacterHelpers.h"
#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/riders/HumanoidController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "tests/support/Ride.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;

namespace {

// The ride steps by 0.02 seconds, and Run counts in the same step; if one is changed the other
// must follow, or the moments in the tests shift.
struct KoOnScreenTest : testing::Test {
    const Ride ride{7, 0.02f};
    void SetUp() override {
        ride.Start();
        CharsIteractionManager::Instance()->CheckingEnabled = false;  // nobody else pushes those who are knocked out
        Run(6);
    }
    void Run(float seconds) const {
        for (float passed = 0; passed < seconds; passed += 0.02f) ride.Frame();
    }
    static KoOnScreenPresenter& Show() { return *CameraController::Instance()->koOnScreenPresenterRef; }
    static Ref<CharController> Rival(size_t index) { return BotManager::Instance()->Bots[index]->characterController; }
    static bool IsShown(size_t index) { return Show().IsTrackingSpecialKo(Rival(index)); }
    // True means that this rival is on show now, whether this knock started it or he was there
    // already. The event alone is raised, so he isn't thrown off the slide.
    static bool Knock(size_t index) {
        EventBus::OnPlayerKill.Raise(1, Rival(index));
        return IsShown(index);
    }
    static int Cracks() { return int(Scenes::FindComponents<ScreenCrack>().size()); }
};

// All that can be seen of a figure's borrowing, whether the show ends by itself or at any moment before.
TEST_F(KoOnScreenTest, TheFigureIsGivenBackAsItWas) {
    Show()._worldEjectMaxSeconds = 0.4f;  // also those who are behind the camera
    size_t next = 0;
    // 0.1 and 0.6 fall before the figure is on the camera, 1.1 to 2.1 while it is there, with
    // cracks at 1.6 and 2.1, and 4.0 after the end. Each round takes another rival, so nothing
    // left from one can hide in the next.
    for (const float seconds : {0.1f, 0.6f, 1.1f, 1.6f, 2.1f, 4.0f}) {
        const Ref<CharController> rival = Rival(next++);
        // Parent, layer and name are read before the throw, as they are what the show has to
        // restore.
        const Ref<SceneObject> figure = rival->CharVisualContainer, parent = figure->Parent();
        const Ref<Animator> animator = figure->FindBelow<Animator>();
        const int layer = animator->Owner().Layer();
        const std::string name = figure->Name();
        Destroy(figure->GetComponent<AnimatorOptimizerByDistance>());  // it would let far ones rest
        animator->SetEnabled(true);
        EventBus::OnRaceStart.Raise();  // forgets who was shown before
        rival->BumpToRight(55, &Ride::Player(), true);
        Run(seconds);
        const bool isOnCamera = figure->Parent() != parent;
        EXPECT_EQ(isOnCamera, seconds > 1 && seconds < 3) << seconds;
        EXPECT_EQ(Cracks(), seconds > 1.5f && seconds < 2.5f) << seconds;
        // Switching the presenter off breaks the show off at this moment. No frame runs before the
        // checks, so everything has to be given back inside this call.
        Show().SetEnabled(false);
        EXPECT_FALSE(Show().IsTrackingSpecialKo(rival));
        EXPECT_EQ(figure->Parent(), parent) << seconds;
        EXPECT_EQ(figure->Name(), name);
        EXPECT_EQ(figure->LocalScale(), Vector3::One());
        EXPECT_TRUE(figure->IsActive());
        EXPECT_EQ(animator->Owner().Layer(), layer);
        EXPECT_TRUE(animator->IsEnabled());
        Show().SetEnabled(true);
        // The presenter is on again and gets a few frames, in which a step left over from the
        // broken show could take the figure once more or leave a crack.
        Run(0.1f);
        EXPECT_EQ(Cracks(), 0);
        EXPECT_EQ(figure->Parent(), parent) << "late steps do nothing";
    }
}

TEST_F(KoOnScreenTest, WhoStillSlidesOffTheGlassWhenTheNextIsThrownIsBackInHisPlace) {
    const Ref<SceneObject> figure = Rival(0)->CharVisualContainer, parent = figure->Parent();
    const Vector3 place = figure->LocalPosition();
    Show()._worldEjectMaxSeconds = 0.4f;
    Rival(0)->BumpToRight(55, &Ride::Player(), true);
    Run(1);
    // Lengthened while the show is running, so that after three seconds in all he is still sliding
    // off and the next one is thrown into it.
    Show()._lensBottomExitDurationSeconds = 3;
    Run(2);
    ASSERT_NE(figure->Parent(), parent);
    // The presenter lets some knock-outs pass without a show, so the second rival may need up to
    // three.
    for (int i = 0; i < 3 && !IsShown(1); ++i) Knock(1);
    ASSERT_TRUE(IsShown(1));
    Run(1);
    EXPECT_EQ(figure->Parent(), parent);
    EXPECT_EQ(figure->LocalPosition(), place);
}

// He lands while his figure is switched off, or on the glass.
TEST_F(KoOnScreenTest, WhoSlidesAgainMeanwhileSitsInHisRingAfterwards) {
    Show()._worldEjectMaxSeconds = 0.4f;
    size_t next = 0;
    // 0.6 falls while his figure is switched off, 1.6 while it is on the glass.
    for (const float thrownBefore : {0.6f, 1.6f}) {  // seconds
        const Ref<CharController> rival = Rival(next);
        const TransportView& transports = *TransportView::Of(*rival);
        EventBus::OnRaceStart.Raise();  // forgets who was shown before
        rival->BumpToRight(55, &Ride::Player(), true);
        Run(thrownBefore);
        // Puts him back on the slide in the middle of his own show, which goes on.
        BotManager::Instance()->Bots[next]->RepositionBehindPlayer(Ride::Distance() + 20);
        Run(0.1f);
        ASSERT_TRUE(rival->IsOnTube());
        // His buoy must stay hidden although he is on the slide, because the figure that sits in
        // it is still away. Once the show is over the buoy is seen and the glider is not.
        EXPECT_FALSE(transports.currentBuoy->IsVisible()) << thrownBefore;
        ride.Until([&] { return !IsShown(next); }, 8);
        EXPECT_TRUE(transports.currentBuoy->IsVisible()) << thrownBefore;
        EXPECT_FALSE(transports.currentGlider->IsVisible());
        EXPECT_TRUE(transports.GetComponent<Animator>()->CurrentState().Is("center")) << "sits";
        ++next;
    }
}

// Solid beside the player on the slide; in the air he would fill the picture, and so would his glider.
TEST_F(KoOnScreenTest, WhoIsThrownThinsOutBeforeTheCamera) {
    const Ref<CharController> rival = Rival(0);
    const Ref<SkinnedMeshRenderer> figure = rival->CharVisualContainer->FindBelow<SkinnedMeshRenderer>();
    // Otherwise the controller would move the camera away from where the test puts it.
    CameraController::Instance()->SetEnabled(false);
    // Places the camera 6 above the rider and runs a frame before reading the shader, because it
    // is chosen as the frame goes by. The same distance is used on the slide and in the air, so
    // the difference comes from the rider's state.
    const auto shaderFromNearby = [&] {
        Camera::Main()->Owner().SetPosition(rival->charRigidContainer->Position() + Vector3(0, 6, 0));
        ride.Frame();
        return figure->GetMaterial()->Shader();
    };
    EXPECT_EQ(shaderFromNearby(), "toy");
    rival->BumpToRight(55, &Ride::Player(), true);
    ride.Until([&] { return !rival->IsOnTube(); }, 2);
    EXPECT_FALSE(rival->CharVisualContainer->FindBelow<TransportGlider>()->IsVisible()) << "not even for one picture";
    EXPECT_EQ(shaderFromNearby(), "nearby");
}

// Riders are led in the picture to where they land: there it would lead him across the lens.
TEST_F(KoOnScreenTest, WhoLandsMeanwhileStaysOnTheGlass) {
    const Ref<CharController> rival = Rival(0);
    const SceneObject& model = rival->charVisualController->humanoidController->Owner();
    const Vector3 place = model.LocalPosition();
    Show()._worldEjectMaxSeconds = 0.4f;
    rival->BumpToRight(55, &Ride::Player(), true);
    // Waits until the figure has left its rider's container, so that the landing surely meets a
    // borrowed figure.
    ride.Until([&] { return rival->CharVisualContainer->Parent() != rival->charRigidContainer; }, 3);
    rival->ForceLand();
    // Several frames, since a figure led to its landing place would move bit by bit. The model
    // must keep its place below the figure in each of them.
    for (int i = 0; i < 10; ++i) {
        ride.Frame();
        EXPECT_EQ(model.LocalPosition(), place);
    }
    EXPECT_TRUE(rival->IsOnTube());
}

// It would be round the lens.
TEST_F(KoOnScreenTest, NoIceComesToTheGlass) {
    size_t next = 0;
    for (const float thrownBefore : {0.5f, 1.6f}) {  // seconds; in the second row he is on the glass already
        BotController& rival = *BotManager::Instance()->Bots[next++];
        const Ref<SceneObject> figure = rival.characterController->CharVisualContainer, parent = figure->Parent();
        EventBus::OnRaceStart.Raise();  // forgets who was shown before
        rival.characterController->BumpToRight(55, &Ride::Player(), true);
        Run(thrownBefore);
        rival.StarFreezing(Assets::Template("powers/effects/Ice"));
        // Both rounds end 1.8 seconds after the throw, when the figure is on the camera, whether
        // the ice was ordered before that or during it.
        Run(1.8f - thrownBefore);
        EXPECT_NE(figure->Parent(), parent);
        EXPECT_FALSE(figure->Find("Ice")) << thrownBefore;
    }
}

TEST_F(KoOnScreenTest, OneAtATimeAndNotEveryOne) {
    EXPECT_TRUE(Knock(0));
    EXPECT_TRUE(Knock(0)) << "the same one again is the same show";
    EXPECT_FALSE(Knock(1)) << "busy";
    ride.Until([] { return !IsShown(0); }, 8);
    // After a show two knock-outs go by and the third is shown, so these two refusals are part of
    // the count and cannot be left out.
    EXPECT_FALSE(Knock(1));
    EXPECT_FALSE(Knock(2));
    EXPECT_TRUE(Knock(3)) << "the third after one that was shown";
    Run(0.2f);
    // The player's own jump off the slide ends the show at once, without a frame in between.
    EventBus::OnCharacterStatusChange.Raise(&Ride::Player(), CharacterStatus::OnTube, CharacterStatus::ControlJumped);
    EXPECT_FALSE(IsShown(3)) << "the player has left the slide";
}

TEST_F(KoOnScreenTest, ItsClipSaysWhenItHits) {
    KoOnScreenPresenter& show = Show();
    EXPECT_NEAR(show.GetLensHitImpactTimeSeconds(), 0.533f, 0.001f);
    EXPECT_NEAR(show.GetLensHitDisplayTimeSeconds(), 1, 0.001f);
    // A display frame this late doesn't push the moment back; it stays at 1 second.
    show._lensHitDisplayFrame = 300;
    EXPECT_NEAR(show.GetLensHitDisplayTimeSeconds(), 1, 0.001f);
    // A multiplier this small is raised to 0.05, which also keeps it away from zero.
    show._lensHitClipSpeedMultiplier = 0.01f;
    EXPECT_FLOAT_EQ(show.GetLensHitClipSpeedMultiplier(), 0.05f);
    show._lensHitImpactFrame = 0;
    EXPECT_EQ(show.GetLensHitImpactTimeSeconds(), 0);
}

}  // namespace
