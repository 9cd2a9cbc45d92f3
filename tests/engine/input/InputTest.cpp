/*
 * Feeds presses, moves, keys and SDL events into the input layer and checks what a frame then sees
 * of them. Reports wait until Input::Sample begins a frame, which turns them into touches with
 * phases, pointers and key states; the fixture's Next does this and returns the touches in short
 * form. The input state is shared by the whole process, so the fixture restarts the loop before
 * each test. The last tests turn to the limits of the screen's size and density, and to vibrations
 * on a machine without a device.
 */
#include "engine/input/Haptics.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/scene/Loop.h"

#include <SDL2/SDL.h>
#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;

namespace {

class InputTest : public testing::Test {
protected:
    InputTest() { Loop::Restart(); }

    // Finger and phase of every touch, after the next frame began.
    static std::vector<std::pair<int, TouchPhase>> Next() {
        // Begins a new frame, so calling Next twice in a row also moves time on: a touch that
        // began is then stationary, and one that ended is gone.
        Input::Sample();
        std::vector<std::pair<int, TouchPhase>> result;
        for (const PointerTouch& touch : Input::Touches()) result.emplace_back(touch.fingerIndex, touch.phase);
        return result;
    }
};

constexpr auto Began = TouchPhase::Began, Moved = TouchPhase::Moved, Stationary = TouchPhase::Stationary,
               Ended = TouchPhase::Ended, Cancelled = TouchPhase::Cancelled;

TEST_F(InputTest, FingersKeepTheirNumbersAndPassThroughTheirPhases) {
    // 700 is the device's own number for the finger; the touch gets the lowest free index, here 0.
    Input::Press({10, 20}, 700);
    EXPECT_THAT(Next(), ElementsAre(std::pair(0, Began)));
    Input::Press({50, 60}, 701);
    // Two moves of a touch that already began are merged into one frame: from (10, 20) to (13, 26)
    // is a delta of (3, 6).
    Input::Move({12, 24}, 700);
    Input::Move({13, 26}, 700);
    EXPECT_THAT(Next(), ElementsAre(std::pair(0, Moved), std::pair(1, Began)));
    EXPECT_EQ(Input::Touches()[0].delta, Vector2(3, 6));
    Input::Release(700);
    EXPECT_THAT(Next(), ElementsAre(std::pair(0, Ended), std::pair(1, Stationary)));
    EXPECT_EQ(Input::Touches()[0].position, Vector2(13, 26));
    Input::Press({1, 1}, 702);  // takes the number that became free
    // Finger 0 comes second: the touches are listed in the order they began, not by their numbers.
    EXPECT_THAT(Next(), ElementsAre(std::pair(1, Stationary), std::pair(0, Began)));
    Input::LoseFocus();
    EXPECT_THAT(Next(), ElementsAre(std::pair(1, Cancelled), std::pair(0, Cancelled)));
    // Reports about a cancelled finger must neither revive its touch nor begin a new one.
    Input::Move({2, 2}, 702);  // the device goes on, unaware
    Input::Release(702);
    EXPECT_TRUE(Next().empty());
}

TEST_F(InputTest, NobodyDrawsFromOneThumbToTheOther) {
    const Pointer& screen = Input::Pointers()[2];
    Input::Press({100, 50}, 1);
    Next();
    Input::Press({900, 50}, 2);
    Next();
    EXPECT_EQ(screen.position, Vector2(100, 50));
    // The pointer stays one frame where it was, released, before it takes up the second finger.
    // Were it to change over while pressed, the way from 100 to 900 would look like a stroke of
    // 800 pixels.
    Input::Release(1);
    Next();
    EXPECT_FALSE(screen.isPressed) << "the first one is lifted";
    EXPECT_EQ(screen.position, Vector2(100, 50));
    Next();
    EXPECT_TRUE(screen.isPressed) << "and the other, which rests, goes on from where it is";
    EXPECT_EQ(screen.position, Vector2(900, 50));
}

TEST_F(InputTest, TapsWithinOneFrameAreAllSeen) {
    // Two taps make four changes of the same finger, and one frame shows one of them, so they are
    // spread over four frames.
    for (int tap = 0; tap < 2; ++tap) {
        Input::Press({5, 5});
        Input::Release();
    }
    Input::PressKey(Key::S);
    Input::ReleaseKey(Key::S);
    EXPECT_THAT(Next(), ElementsAre(std::pair(0, Began)));
    EXPECT_TRUE(Input::Pointers()[2].isPressed);
    EXPECT_THAT(Next(), ElementsAre(std::pair(0, Ended)));
    EXPECT_FALSE(Input::Pointers()[2].isPressed);
    EXPECT_THAT(Next(), ElementsAre(std::pair(0, Began)));
    EXPECT_THAT(Next(), ElementsAre(std::pair(0, Ended)));
    // Reports keep their order, so the key, pressed after both taps, goes down in the fourth
    // frame, together with the end of the second tap. Its release waits for the fifth, so that one
    // frame sees it held.
    EXPECT_TRUE(Input::IsKeyDown(Key::S) && Input::IsKeyHeld(Key::S) && !Input::IsKeyUp(Key::S));
    Next();
    EXPECT_TRUE(!Input::IsKeyDown(Key::S) && !Input::IsKeyHeld(Key::S) && Input::IsKeyUp(Key::S));
    Next();
    EXPECT_FALSE(Input::IsKeyUp(Key::S));
}

TEST_F(InputTest, ATouchIsSeenWhereItBegan) {
    Input::Press({10, 20});
    // A move reported together with its press is put off to the next frame; merged, it would make
    // the touch begin at 40 and lose the 30 pixels of movement.
    Input::Move({40, 20});
    EXPECT_THAT(Next(), ElementsAre(std::pair(0, Began)));
    EXPECT_EQ(Input::Touches()[0].position, Vector2(10, 20));
    EXPECT_THAT(Next(), ElementsAre(std::pair(0, Moved)));
    EXPECT_EQ(Input::Touches()[0].delta, Vector2(30, 0));
}

TEST_F(InputTest, AFrameSeesWhatWasReportedAtItsBeginning) {
    // The key is pressed in the frame's own input step, and the animation step of the same frame
    // must already see it held.
    Loop::Input().Add(+[] { Input::PressKey(Key::A); });
    Loop::Animation().Add(+[] { EXPECT_TRUE(Input::IsKeyHeld(Key::A)); });
    bool wasDown = false;
    // Gathered over both frames, because a key that stays held need not count as going down again
    // in the second.
    Loop::Animation().Add([&wasDown] { wasDown = wasDown || Input::IsKeyDown(Key::A); });
    Loop::RunFrames(2);
    EXPECT_TRUE(wasDown);
}

TEST_F(InputTest, PlatformEventsArriveInPixelsGrowingUpwards) {
    Screen::Set(1000, 2000);
    SDL_Event event{};
    event.type = SDL_MOUSEMOTION;
    event.motion.x = 30;
    // SDL counts rows from the top, the engine from the bottom: 2000 - 1 - 1899 = 100.
    event.motion.y = 1899;
    EXPECT_TRUE(Input::ReportPlatformEvent(&event));
    Input::Sample();
    ASSERT_TRUE(Input::CurrentPointer());
    EXPECT_EQ(Input::CurrentPointer()->kind, PointerKind::Mouse);
    EXPECT_EQ(Input::CurrentPointer()->position, Vector2(30, 100));
    EXPECT_TRUE(Input::Touches().empty()) << "a mouse that hovers touches nothing";

    event = {};
    event.type = SDL_MOUSEBUTTONDOWN;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = 30;
    event.button.y = 1899;
    Input::ReportPlatformEvent(&event);
    // The same press once more, now marked as made from a touch. It has to be left out, or one
    // finger would count twice, as mouse and as touch.
    event.button.which = SDL_TOUCH_MOUSEID;  // what the platform makes up from a finger
    Input::ReportPlatformEvent(&event);
    EXPECT_THAT(Next(), ElementsAre(std::pair(0, Began)));

    event = {};
    event.type = SDL_FINGERDOWN;
    event.tfinger.fingerId = 88;
    // SDL gives fingers as fractions of the window, so this is the lower right corner. 1 times
    // 1000 would lie just outside, so x is held at the last pixel, 999, and y becomes 0.
    event.tfinger.x = 1;
    event.tfinger.y = 1;
    Input::ReportPlatformEvent(&event);
    EXPECT_THAT(Next(), ElementsAre(std::pair(0, Stationary), std::pair(1, Began)));
    EXPECT_EQ(Input::Touches()[1].position, Vector2(999, 0));
    EXPECT_EQ(Input::CurrentPointer()->kind, PointerKind::Touchscreen);

    event = {};
    event.type = SDL_KEYDOWN;
    event.key.keysym.scancode = SDL_SCANCODE_LEFT;
    Input::ReportPlatformEvent(&event);
    Input::Sample();
    EXPECT_TRUE(Input::IsKeyHeld(Key::LeftArrow));
}

TEST_F(InputTest, ScreenNeverHasNoSizeOrDensity) {
    // Zero, negative and non-finite densities fall back to 160, and a size below one pixel is
    // raised to one. Code that divides by them then needs no check of its own.
    for (const float density : {0.0f, -3.0f, NAN, INFINITY}) {
        Screen::Set(0, -5, density);
        EXPECT_EQ(Screen::DotsPerInch(), 160);
        EXPECT_EQ(Screen::Size(), Vector2(1, 1));
    }
}

TEST_F(InputTest, VibrationsAreKeptWithoutADevice) {
    EXPECT_FALSE(Haptics::HasDevice());
    Haptics::Play(20, 40);
    const VibrationStep success[] = {{0, 0}, {20, 40}, {20, 0}, {80, 255}};
    Haptics::Play(success);
    Loop::RunFrames(20);
    // Both calls count although nothing vibrated, and the last one is kept with all its steps.
    EXPECT_EQ(Haptics::PlayedCount(), 2);
    EXPECT_THAT(Haptics::LastPlayed(), testing::ElementsAreArray(success));
}

}  // namespace
