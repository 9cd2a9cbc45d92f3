// What a player reads in a race, and what it says the race has earned.
#include "engine/interface/Label.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/meta/cards/CardData.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/cups/rounds/QualificationPopUp.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/ui/hud/CalmPlace.h"
#include "game/ui/hud/InGameScreen.h"
#include "game/ui/hud/PlayerEmojiController.h"
#include "game/ui/hud/RaceViews.h"
#include "game/ui/indicators/LeaderCrownView.h"
#include "game/ui/notifications/NewNotificationView.h"
#include "game/ui/profiles/RiderFace.h"
#include "game/ui/views/UIManager.h"
#include "tests/support/Ride.h"

#include <gmock/gmock.h>

#include <set>

using namespace engine;
using namespace flumeway;
using Kind = NotificationType;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

// Takes the list of racers and strikes out those without a crown or with a hidden one. A correct
// race leaves exactly one.
std::vector<Ref<CharController>> Crowned() {
    std::vector<Ref<CharController>> racers = RaceManager::Instance()->RacingCharacters();
    std::erase_if(racers, [](const Ref<CharController>& racer) {
        const Ref<LeaderCrownView> crown = racer->FindBelow<LeaderCrownView>(true);
        return !crown || !crown->IsShown();
    });
    return racers;
}

struct HudTest : testing::Test {
    // The screen isn't there right after the start, so the ride is stepped until it is registered
    // and then one frame more. Only then are the screen and its view looked up, as the tests use
    // both without a check.
    HudTest() {
        ride.Start();
        ride.Until([] { return bool(UIManager::Registered()->GetScreen<InGameScreen>()); });
        ride.Frame();
        hud = UIManager::Registered()->GetScreen<InGameScreen>();
        view = hud->FindBelow<NewNotificationView>();
    }
    void Post(const NotifInfo& info) const { view->NewNotif(info); }
    // Counts frames as sixtieths of a second: half a second is about 30 frames.
    void Wait(float seconds) const {
        for (float passed = 0; passed < seconds; passed += 1.0f / 60) ride.Frame();
    }
    // The path must lead to an object with a label, as neither step is checked.
    static std::string TextOf(const SceneObject& object, std::string_view path) {
        return object.Find(path)->GetComponent<Label>()->Text();
    }
    // One text for each message at the side, in the order of the layout, as in "Coins +15".
    std::vector<std::string> AtTheSide() const {
        std::vector<std::string> texts;
        for (const auto& [item, type] : view->_sideNotifications._layout->ActiveItems)
            texts.push_back(TextOf(item->Owner(), "Label") + " " + TextOf(item->Owner(), "Amount"));
        return texts;
    }
    // Declared first, so the race exists before the constructor's body starts it and is torn down
    // after the two references below.
    const Ride ride{5};
    Ref<InGameScreen> hud;
    Ref<NewNotificationView> view;
};

TEST_F(HudTest, MessagesOfOneKindAddUpAndTheOldestMakesRoom) {
    std::vector<Kind> shown;
    const EventToken token =
        EventBus::OnNotificationShown.Add([&](Ref<GameplayNotification> one) { shown.push_back(one->Type); });
    // Two posts of one kind make one message: 10 + 5 = 15. A landing also goes into the perfect
    // landing, 10 + 50 = 60, which keeps its own title. The later message stands first.
    Post(NotifInfoCoin(Kind::Coin, 10));
    Post(NotifInfoCoin(Kind::Coin, 5));
    Post(NotifInfoCoin(Kind::PerfectLand, 10).SetText("Perfect"));
    Post(NotifInfoCoin(Kind::Land, 50).SetText("Landing"));
    EXPECT_THAT(AtTheSide(), ElementsAre("Perfect +60", "Coins +15"));
    Post(NotifInfoFlightCoins(3, 3).SetText("Flight coins"));
    // This leaves +5, not the 8 that the first arguments would add up to.
    Post(NotifInfoFlightCoins(5, 2).SetText("Flight coins"));
    // A fourth kind doesn't fit beside three, so the coins, which came first, are gone.
    Post(NotifInfoCoin(Kind::Gem, 2));
    ride.Frame();  // labels are translated before they are seen
    EXPECT_THAT(AtTheSide(), ElementsAre("Gems +2", "Flight coins +5", "Perfect +60"));
    Post(NotifInfoCoin(Kind::Gem, 2).SetIsCentreOnly(true));
    EXPECT_THAT(AtTheSide(), ElementsAre("Gems +2", "Flight coins +5", "Perfect +60"));
    // An event comes for a new message, not for one that is added to. The second coin, the landing
    // and the second flight post are therefore missing, and so is the gem for the centre.
    EXPECT_THAT(shown, ElementsAre(Kind::Coin, Kind::PerfectLand, Kind::FlightCoins, Kind::Gem));
    // The handler writes to a local vector, so it has to be taken off before that goes out of
    // scope.
    EventBus::OnNotificationShown.Remove(token);
}

TEST_F(HudTest, MessagesDoNotOutliveAFall) {
    Post(NotifInfoCoin(Kind::Kill, 1));
    Post(NotifInfoCoin(Kind::Coin, 1));
    Wait(0.6f);
    PlayerController::Instance()->GameOver(false);
    // The screen has to go and come back before the check: messages posted before the fall must be
    // cleared at the side as well as in the centre.
    ride.Until([&] { return !hud->Owner().IsActive(); }, 5);
    GameManager::Instance()->DoRevive(true, true);
    ride.Until([&] { return hud->Owner().IsActive(); }, 5);
    EXPECT_THAT(AtTheSide(), ElementsAre());
    EXPECT_FALSE(view->_middleNotifications.GetNotification(Kind::Kill));
}

TEST_F(HudTest, TheDiveIsSeenWholeAlsoFromALaneBesideThePool) {
    // The finish is announced without a ride to the pool. A second later the screen must be hidden
    // although the game still counts as started.
    Ride::Player().ReachedLaneFinish();
    Wait(1);
    EXPECT_FALSE(hud->Owner().IsActive());
    EXPECT_TRUE(GameManager::GameStarted()) << "he is still in the air";
}

TEST_F(HudTest, OneRacerWearsTheCrownWhoeverLeads) {
    std::set<Ref<CharController>::Key> leaders;
    // In each of 900 frames there must be exactly one crown. The set gathers who wore it, and more
    // than one wearer is needed at the end, or the test would pass without the crown having moved
    // at all.
    for (int i = 0; i < 900; ++i, ride.Frame()) {
        ASSERT_EQ(Crowned().size(), 1u) << i;
        leaders.insert(Crowned()[0].GetKey());
    }
    EXPECT_GT(leaders.size(), 1u);
}

TEST_F(HudTest, TheCrownDoesNotHopBetweenRivalsWhoRideAbreast) {
    std::vector<Ref<CharController>> pair = RaceManager::Instance()->RacingCharacters();
    // The player is struck out and the first two rivals are kept. There must be at least two, or
    // the resize would fill up with empty references.
    std::erase_if(pair, [](const Ref<CharController>& racer) { return racer->IsPlayer(); });
    pair.resize(2);
    // Puts one of the two 9 m before the other, 159 m against 150 m, waits, and returns who wears
    // the crown then.
    const auto lead = [&](int which, float seconds) {
        constexpr float Ahead = 150;
        for (const int i : {0, 1}) pair[size_t(i)]->SetFollowOffset(i == which ? Ahead + 9 : Ahead);
        Wait(seconds);
        return Crowned()[0];
    };
    lead(0, 1);
    // The lead changes every 0.2 s, starting with the second rival, and the crown stays with the
    // first throughout. A lead of 0.7 s is enough to win it, so the delay lies between the two.
    for (int i = 0; i < 10; ++i) EXPECT_TRUE(lead(1 - i % 2, 0.2f) == pair[0]) << i;
    EXPECT_TRUE(lead(1, 0.7f) == pair[1]);
}

TEST_F(HudTest, OneEmojiPlaysAtATime) {
    const Ref<PlayerEmojiController> emoji = Ride::Player().FindBelow<PlayerEmojiController>(true);
    PlayerController::Instance()->OnPerfectLanding.Raise();
    // The first emoji still plays after a second, so the boost raised now is ignored and not
    // queued: after 0.45 s more nothing is shown. The same event raised again then brings its own
    // emoji.
    Wait(1);
    Ride::Player().StartBoostSucceed.Raise();
    EXPECT_TRUE(emoji->Owner().IsActive() && emoji->_emojiSpriteRenderer->sprite == emoji->_perfectLandingEmoji);
    Wait(0.45f);
    EXPECT_FALSE(emoji->Owner().IsActive());
    Ride::Player().StartBoostSucceed.Raise();
    EXPECT_TRUE(emoji->Owner().IsActive() && emoji->_emojiSpriteRenderer->sprite == emoji->_perfectStartEmoji);
}

TEST_F(HudTest, KnockOutsInARowEscalateAndThenBeginAnew) {
    // The title of the knock-out message and the number of its marks, as in "Double KO! 2". The
    // message must be present in the centre, as it is used without a check.
    const auto words = [&] {
        const Ref<GameplayNotification> great = view->_middleNotifications.GetNotification(Kind::Kill);
        return TextOf(great->Owner(), "Body/Title") + " " +
               std::to_string(great->Owner().Find("Body/Marks")->ChildCount());
    };
    Post(NotifInfoCoin(Kind::Kill, 1));
    Wait(1);
    Post(NotifInfoCoin(Kind::Kill, 1));
    EXPECT_EQ(words(), "Double KO! 2");
    // A second between two knock-outs keeps the row going, three seconds end it, and the count
    // starts at 1 again.
    Wait(3);
    Post(NotifInfoCoin(Kind::Kill, 1));
    EXPECT_EQ(words(), "KO! 1");
}

TEST_F(HudTest, TheFirstPlacesHaveBadges) {
    // Names of the visible badges, then the number if it is visible. A list of one proves that
    // badge and number don't show together.
    const auto seen = [&] {
        std::vector<std::string> names;
        for (const SceneObject* const child : hud->ranksGroup->Children())
            if (child->IsActive() && child->Name() != "Number") names.push_back(child->Name());
        if (hud->playerPosText->Owner().IsActive()) names.push_back(hud->playerPosText->Text());
        return names;
    };
    // Places count from 0: 0 is the first and has a badge, 3 is the fourth and is written as "4".
    hud->UpdatePositionText(0);
    EXPECT_THAT(seen(), ElementsAre("First"));
    hud->UpdatePositionText(3);
    EXPECT_THAT(seen(), ElementsAre("4"));
    EventBus::OnGameCompleted.Raise();
    EXPECT_FALSE(hud->ranksGroup->IsActive());
}

TEST_F(HudTest, TheLeapIntoThePoolIsNoLongFlight) {
    int longFlights = 0;
    const EventToken token = EventBus::OnLongFly.Add([&] { ++longFlights; });
    // The jump is raised by hand and 8 s pass on the slide before the pool. That is as long as the
    // air time which counts as a long flight in the last test below, so a clock running from this
    // jump would be noticed.
    PlayerController::Instance()->Jumped.Raise();
    Wait(8);  // on the slide
    ride.ToPool();
    EXPECT_EQ(longFlights, 0);
    EventBus::OnLongFly.Remove(token);
}

TEST_F(HudTest, TheCountOfTheQualifiedComesForRivalsAndNotAsTheRaceEnds) {
    const auto isSeen = [&] { return hud->qualificationPopUp->Owner().IsActiveInTree(); };
    EliminationRaceManager::OnQualifiedUpdate.Raise(1);
    EXPECT_TRUE(isSeen());
    Wait(2.5f);
    EXPECT_FALSE(isSeen());
    // The player is put 60 m before the end, so that the qualification ends soon after.
    Ride::Player().SetFollowOffset(Ride::Player().pathFollower->SequenceTotalLength() - 60);
    int pictures = 0;
    // The comma adds up the looks at which the count was visible, then asks whether the
    // qualification is over. One more look after 0.05 s catches a count that comes just as it
    // ends.
    ride.Until([&] { return pictures += isSeen(), EliminationRaceManager::Instance()->QualificationEnded(); }, 20);
    Wait(0.05f);
    EXPECT_EQ(pictures + isSeen(), 0) << "it would only peek in";
}

TEST_F(HudTest, FoundKeysComeOnTheSideThatIsAskedFor) {
    const Ref<ChestRoomKeysPopUp> keys = hud->chestRoomKeysPopUp;
    // The middle of the screen is the measure: where the keys slide in must lie to the right of it
    // or to the left, and the side can be changed more than once.
    const float middle = hud->Owner().Position().x;
    for (const bool isRight : {true, false}) {
        keys->SetRightSide(isRight);
        EXPECT_EQ(keys->inPosition->Owner().Position().x > middle, isRight);
    }
}

TEST_F(HudTest, ThePlayerIsMarkedByTheRiderUnlessThereIsAPhoto) {
    const Ref<RiderFace> marker = hud->FindBelow<RiderFace>(true);
    const std::string& rider = CardManager::Instance()->GetSelectedCard(CardType::Character)->Id();
    EXPECT_TRUE(marker->face->GetSprite() == CardManager::Instance()->GetView(rider)->Face());
    EXPECT_TRUE(marker->face->IsEnabled() && !marker->photo->IsEnabled());
    // With a picture set, the marker is switched off and on again before the check, and the photo
    // must then have taken the place of the face.
    PlayerPrefsString("Tolvex_PlayerProfilePicture").SetValue("any");
    marker->SetEnabled(false);
    marker->SetEnabled(true);
    EXPECT_TRUE(!marker->face->IsEnabled() && marker->photo->IsEnabled());
}

TEST(CalmPlaceTest, CountsToAPlaceFarOffOnceItHasLasted) {
    CalmPlace place;
    place.Set(31);
    const auto after = [&](float seconds) {
        // Advances in steps of 0.05 s. The limit is 0.01 and not 0 because repeated subtraction of
        // floats may leave a tiny rest, which would add a step.
        for (float left = seconds; left > 0.01f; left -= 0.05f) place.Advance(0.05f);
        return place.Shown();
    };
    place.Follow(30);
    EXPECT_EQ(after(0.05f), 30) << "who is passed is seen at once";
    place.Follow(18);
    EXPECT_EQ(after(1.5f), 30) << "he rides below rivals in the air, who count where they took off";
    // Place 29 is close to the 30 shown and is taken over within 0.3 s. It also ends the wait for
    // 18, which starts again from nothing: the 1.5 s before and the 1.9 s after don't add up.
    place.Follow(29);
    EXPECT_EQ(after(0.3f), 29);
    place.Follow(18);
    EXPECT_EQ(after(1.9f), 29);
    EXPECT_EQ(after(2.5f), 18) << "the further off, the faster it counts";
}

TEST_F(HudTest, ALostCrownIsGoneAfterASecondUnlessItIsWonBack) {
    // A crown of its own, worn by no racer, so that the race doesn't switch it. The name view
    // hides the fixture's member here.
    SceneObject& crown = SceneObject::Create("Crown");
    LeaderCrownView& view = crown.AddComponent<LeaderCrownView>();
    view.SetShown(true);
    view.SetShown(false);
    Wait(0.5f);
    // Won back half a second after it was lost. The removal that was under way must be called off,
    // so the crown is still there a second later.
    view.SetShown(true);
    Wait(1);
    EXPECT_TRUE(crown.IsActive());
    view.SetShown(false);
    // Hiding it twice changes nothing: it is there after 0.9 s and gone after 1.1 s.
    view.SetShown(false);
    Wait(0.9f);
    EXPECT_TRUE(crown.IsActive()) << "it takes its leave";
    Wait(0.2f);
    EXPECT_FALSE(crown.IsActive());
}

TEST_F(HudTest, ARaceEarnsByPlaceAndDeeds) {
    ScoreManager& score = *ScoreManager::Registered();
    PlayerController& player = *PlayerController::Registered();
    // A reference into the configuration, so the assignment below switches the payment on in the
    // running race.
    bool& paysDeeds = FeatureManager::Configuration().FlyingCollectibles.Config().BonusRaceCoinsEnabled;
    score.InitScore(true);
    score.PlayerKilledSomeone();
    EXPECT_EQ(score.CurrentGameBonusCoins(), 0) << "as the game is shipped, with coins in the air";
    paysDeeds = true;
    // A place with 0 in the table and a place beyond it both earn 10, so nobody goes home with
    // nothing.
    score.m_First3Coins = {100, 0};
    EXPECT_THAT((std::vector{score.GetRaceCoins(0), score.GetRaceCoins(1), score.GetRaceCoins(7)}),
                ElementsAre(100, 10, 10));

    // Compared as a difference, as the total may already hold earlier knock-outs, such as the
    // unpaid one above.
    const int kills = ScoreManager::TotalKillCount();
    score.PlayerKilledSomeone();
    score.BonusAirCoins(3, true, true);
    score.BonusAirCoins(3, true, false);
    score.BonusPerfectLandCoin();
    EXPECT_EQ(ScoreManager::TotalKillCount(), kills + 1);
    // 5000 for the knock-out, 5000 for one of the two air bonuses and 10 for the perfect landing.
    // The knock-out before the switch added nothing.
    EXPECT_EQ(score.CurrentGameBonusCoins(), 10010) << "who doesn't land on the slide earns nothing";
    EXPECT_THAT(AtTheSide(), UnorderedElementsAre("KO +5000", "Landing +5000", "Perfect landing +10"));
    player.CurrentRacePosition = 0;
    // The first place adds its 100 to the 10010, unless the argument is true. Without a place, at
    // -1, this sum is 0, while the win screen still has the 10010.
    EXPECT_EQ(score.PlayerRacePositionBonusCoins(false), 10110);
    EXPECT_EQ(score.PlayerRacePositionBonusCoins(true), 10010);
    player.CurrentRacePosition = -1;
    EXPECT_EQ(score.PlayerRacePositionBonusCoins(false), 0);
    EXPECT_EQ(score.GetWinScreenCoins(), 10010);

    int longFlights = 0;
    const EventToken token = EventBus::OnLongFly.Add([&] { ++longFlights; });
    // No jump has been raised yet, so these 9 s earn nothing. After the jump 7.9 s are too short,
    // 8 s count, and the 9 s belong to a jump that has had its bonus.
    score.TryAddAirTimeBonus(9);
    player.Jumped.Raise();
    score.TryAddAirTimeBonus(7.9f);
    score.TryAddAirTimeBonus(8);
    score.TryAddAirTimeBonus(9);
    EXPECT_EQ(longFlights, 1) << "one for each jump";
    EventBus::OnLongFly.Remove(token);
}

}  // namespace
