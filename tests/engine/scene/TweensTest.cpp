// Tweens and sequences of them.
#include "engine/async/Tween.h"
#include "tests/engine/scene/Seer.h"

namespace {

using TweensTest = SeerTest;

TEST_F(TweensTest, TweensWriteOnlyWhatTheyShould) {
    std::vector<float> written;
    const auto write = [&](float value) { written.push_back(value); };
    int completed = 0, cancelled = 0;
    // Lets several tweens share the two counters, so the expected counts below are running totals.
    const auto count = [&](Tween tween) {
        return tween.OnComplete([&] { ++completed; }).OnCancel([&] { ++cancelled; }).Start();
    };

    const TweenHandle delayed = count(Tween(0.0f, 10.0f, 0.1f, write).Delay(0.05f));
    // Two frames of 0.025 s only use up the delay, and not even the start value may be written.
    Loop::RunFrames(2, 0.025f);
    EXPECT_THAT(written, ElementsAre());
    Loop::RunFor(0.2f, 0.05f);
    EXPECT_FLOAT_EQ(written.back(), 10);
    EXPECT_EQ(completed, 1);
    // Already complete, so cancelling it calls nothing.
    delayed.Cancel();
    EXPECT_EQ(cancelled, 0);

    const TweenHandle stopped = count(Tween(0.0f, 1.0f, 1, write));
    Loop::RunFrames(3, 0.1f);
    const float left = written.back();
    stopped.Cancel();
    Loop::RunFrame(0.1f);
    // Cancelling leaves the last value as it is, neither going back to the start nor jumping to
    // the end.
    EXPECT_EQ(written.back(), left);
    EXPECT_EQ(cancelled, 1);

    // Completes without a frame being run: the end value is written and OnComplete is called at
    // once.
    count(Tween(0.0f, 1.0f, 1, write)).Complete();
    EXPECT_EQ(written.back(), 1);
    EXPECT_EQ(completed, 2);

    float value = 3;
    const auto get = [&] { return value; };
    const auto set = [&](float next) { value = next; };
    std::string order;
    // Goes from 3 to 5, calls a, pauses, then goes to 0. The joined tween starts together with
    // that last step but takes 0.03 s instead of 0.1, so c comes before b, and d ends the whole.
    Sequence()
        .Append(Tween::To(get, 5.0f, 0.1f, set))
        .Call([&] { order += "a"; })
        .Interval(0.1f)
        .Append(Tween::To(get, 0.0f, 0.1f, set).OnComplete([&] { order += "b"; }))
        .Join(Tween(0.03f).OnComplete([&] { order += "c"; }))
        .OnComplete([&] { order += "d"; })
        .Start();
    Loop::RunFrames(3, 0.05f);
    EXPECT_FLOAT_EQ(value, 5);
    // Changed during the pause: halfway through the last step the value is 4, between 8 and 0,
    // where a start read in advance as 5 would give 2.5.
    value = 8;
    Loop::RunFrames(3, 0.05f);
    EXPECT_FLOAT_EQ(value, 4) << "a step reads its start when it begins";
    Loop::RunFrames(3, 0.05f);
    EXPECT_FLOAT_EQ(value, 0);
    EXPECT_EQ(order, "acbd");

    written.clear();
    // Two loops are one way there and one back. Six frames give five writes, as nothing is written
    // once it is over.
    Tween(0.0f, 1.0f, 0.1f, write).Loops(2, LoopType::Yoyo).Start();
    Loop::RunFrames(6, 0.05f);
    EXPECT_THAT(written, testing::Pointwise(testing::FloatNear(1e-4f), std::vector<float>{0, 0.5f, 1, 0.5f, 0}));
}

TEST_F(TweensTest, WhoAwaitsATweenGoesOnHoweverItEnds) {
    struct Waiter {
        static Task<> For(TweenHandle tween, const char* name) {
            co_await tween;
            See(name);
        }
    };
    const TweenHandle cancelled = Tween(9).Start();
    Waiter::For(cancelled, "cancelled");
    Waiter::For(Tween(0.1f).Start(), "completed");
    // An empty handle has nothing to wait for, so this goes on before any frame is run.
    Waiter::For({}, "none");
    EXPECT_THAT(seen, ElementsAre("none"));
    // Enough for the tween of 0.1 s, while the one of 9 s is still running and can be cancelled.
    Loop::RunFor(0.5f);
    cancelled.Cancel();
    Loop::RunFrame(0.02f);
    EXPECT_THAT(seen, ElementsAre("none", "completed", "cancelled"));
}

TEST_F(TweensTest, TheLastStepOfASequenceCompletesHoweverItsTimesRound) {
    int completed = 0;
    // Intervals from 0.1 to 2 s, each followed by 0.35 s, give twenty different sums of rounded
    // floats. A last step that missed its end by such a rounding would leave the count below 20.
    for (int tenths = 1; tenths <= 20; ++tenths)
        Sequence().Interval(float(tenths) / 10).Append(Tween(0.35f).OnComplete([&] { ++completed; })).Start();
    Loop::RunFrames(150);
    EXPECT_EQ(completed, 20);
}

}  // namespace
