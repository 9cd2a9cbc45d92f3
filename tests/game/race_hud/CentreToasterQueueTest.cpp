/*
 * Drives the queue for messages in the centre of the screen with times written by hand, so no
 * race, screen or clock is needed. Post submits a message and returns whether it is shown, joins
 * the current one or waits. Next ticks the queue and leaves the step and the count in the fixture,
 * where the tests read them. Times must rise within a test, since the queue measures ages and
 * pauses between calls.
 */
#include "game/ui/notifications/CentreToasterQueue.h"

#include <gmock/gmock.h>

using namespace flumeway;
using Type = NotificationType;
using Decision = CentreToasterQueue::Decision;
using Step = CentreToasterQueue::Step;

namespace {

struct CentreToasterQueueTest : testing::Test {
    Decision Post(Type type, double time) { return queue.Submit(NotifInfo(type), time); }
    // What comes next, or None.
    Type Next(double time) {
        std::optional<CentreToasterQueue::Waiting> next;
        step = queue.Tick(
            time, [this](const NotifInfo& info) { return info.Type != stale; }, next);
        count = next ? next->Count : 0;
        return next ? next->Info.Type : Type::None;
    }
    CentreToasterQueue queue;
    Type stale = Type::None;
    Step step = Step::None;
    int count = 0;
};

TEST_F(CentreToasterQueueTest, AMessageHasItsTimeAndKnockOutsJoinIt) {
    EXPECT_EQ(Post(Type::Kill, 10), Decision::ShowNow);
    EXPECT_EQ(Post(Type::Kill, 10.5), Decision::JoinCurrent);
    EXPECT_EQ(Post(Type::Kill, 11.9), Decision::JoinCurrent) << "still there: nobody has ticked";
    Next(12.29);
    EXPECT_EQ(step, Step::None);
    Next(12.31);
    EXPECT_EQ(step, Step::Leave) << "no message stays for ever";
    EXPECT_EQ(Post(Type::Kill, 12.35), Decision::Wait);
    EXPECT_EQ(Post(Type::Kill, 12.4), Decision::Wait);
    // It left at 12.31, and the place stays empty for a moment: nothing yet at 12.45, the next one
    // by 12.55. The two knock-outs that waited come as one message with a count of 2.
    EXPECT_EQ(Next(12.45), Type::None);
    EXPECT_EQ(Next(12.55), Type::Kill);
    EXPECT_EQ(count, 2);
}

TEST_F(CentreToasterQueueTest, GreatNewsComesFirstAndOldNewsNever) {
    Post(Type::Land, 10);
    Post(Type::Coin, 10.1);
    Post(Type::PowerTierSpeed, 10.2);
    Post(Type::Kill, 10.3);
    Post(Type::PowerTierFlying, 10.4);
    Next(11.41);
    EXPECT_EQ(Next(11.61), Type::PowerTierFlying) << "it took the place of the lower tier";
    Next(13.1);
    EXPECT_EQ(Next(13.4), Type::None) << "knock-out and coin waited too long";
    EXPECT_TRUE(queue.IsIdle());
    Post(Type::Land, 20);
    Post(Type::PowerTierShark, 20.5);
    // The filter in Next now refuses this type, so the waiting message is dropped instead of
    // shown.
    stale = Type::PowerTierShark;
    Next(21.5);
    EXPECT_EQ(Next(21.8), Type::None);
}

TEST_F(CentreToasterQueueTest, WhileItIsHeldNothingComesAndNothingGrowsOld) {
    Post(Type::Land, 10);
    EXPECT_TRUE(queue.Hold(10.5)) << "what is there leaves at once";
    EXPECT_EQ(Post(Type::Kill, 10.6), Decision::Wait);
    EXPECT_EQ(Next(14), Type::None);
    queue.Release(14);
    // The knock-out is 5.3 s old here, while one of 3.1 s was dropped in the test above. The 3.4 s
    // under the hold don't count, which leaves 1.9 s.
    EXPECT_EQ(Next(15.9), Type::Kill);
}

}  // namespace
