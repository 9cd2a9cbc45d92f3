/*
 * Finds a way through menus and races for a script, and reports the game's state as JSON.
 * GoOnward() looks at the screen in steps of 0.4 s, rates the controls by name and by how often it
 * has tapped them, and taps the cheapest; a race on the way is ridden by a Hand or left through
 * the home button. Apart from that, NoteOpenViews() runs at the end of a frame while a script is
 * running and fills `metViews` and `viewTrail`, which "met", "opened" and "covered" print. Asking
 * for "opened" empties its list; the other two keep theirs.
 */
#include "game/debug/player/PlayerSteps.h"

#include "engine/core/DateTime.h"
#include "engine/core/FormatCulture.h"
#include "engine/core/Time.h"
#include "engine/data/Preferences.h"
#include "engine/scene/Loop.h"
#include "engine/system/Script.h"
#include "game/debug/player/Controls.h"
#include "game/debug/player/Hand.h"
#include "game/debug/player/SlingshotSteps.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/foundation/FeatureManager.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/packs/CardPackScreen.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/sdk/rating/AppRater.h"
#include "game/ui/views/UIManager.h"

#include <set>

namespace flumeway {

using namespace engine;

namespace {

constexpr float LookSeconds = 0.4f;  // between two looks at the screen
constexpr int LooksAtRest = 4;       // of a menu in which nothing more opens
constexpr int LooksBeforeBlindTap = 5;
constexpr int LooksBeforeDetour = 15;  // a way out often comes some seconds after an offer
constexpr int RidesBeforeLeaving = 3;  // on the map a lost race leads to the same race again, never to the menu

Static<std::map<const Type*, int>> metViews;  // the level at which each was first open

// `shown` is what the last noted frame had open; comparing with it turns a view that stays open
// into a single entry of `opened`.
struct ViewTrail {
    std::array<const Type*, 2> shown{};  // screen and popup
    std::vector<const Type*> opened;     // since a script last asked
    std::set<std::string> covered;       // what has lain over what
};
Static<ViewTrail> viewTrail;

// How gladly a player who wants to get on takes a control, by its name: 0 is best.
constexpr int Detour = 2, Offer = 3;
// The order of the tests decides for names that fit several: "ClaimReward" is an offer despite its
// "CLAIM", and "BackToMenu" counts as a way to the menu. An unknown name is a detour, so it is
// tried late but before an offer.
int ReluctanceFor(const Control& control, bool wantsMenu) {
    const std::string name = ToUpper(control.name);
    const auto has = [&](std::initializer_list<std::string_view> words) {
        return std::ranges::any_of(words, [&](std::string_view word) { return name.find(word) != name.npos; });
    };
    if (control.showsVideo || has({"BUY", "PURCHASE", "VIDEO", "REWARD", "REVIVE", "GEMS", "FAIL", "NO ANSWER"}))
        return Offer;
    if (has({"HOME", "MENU"})) return wantsMenu ? 0 : Detour;
    // "OK" has to be the whole name, because as a part it would also fit "TOKENS" or "BOOK".
    if (name == "OK" || has({"THANKS", "DECLINE", "CLOSE", "SKIP", "LATER", "CONTINUE", "NEXT", "BACK", "TAP", "CLAIM",
                             "COLLECT", "DONE", "REFUSE", "GIVEUP", "CANCEL"}))
        return 1;
    return Detour;
}

// Asks for the "Play" control as well as the screen's name, so that a menu which can't be used yet
// doesn't count as reached.
bool IsMenuFree(const Situation& now, const std::vector<Control>& controls) {
    return now.phase == RacePhase::Menu && now.screen.ends_with("MainMenuScreen") && now.popup.empty() &&
           GameManager::IsMainMenuTransitionFinished() &&
           std::ranges::any_of(controls, [](const Control& control) { return control.name == "Play"; });
}

// False when there is no "Home" control after the countdown and a second's wait; the caller then
// rides the race instead.
Task<bool> TapHomeInRace() {
    while (Situation::Now().phase == RacePhase::Countdown) co_await NextFrame();
    co_await UnscaledSeconds(1);
    const std::vector<Control> controls = Control::All();
    const auto home = std::ranges::find(controls, "Home", &Control::name);
    if (home == controls.end()) co_return false;
    co_await Script::TapAt(home->place);
    co_await UnscaledSeconds(1);
    co_return true;
}

// Each turn of the loop takes one look and does at most one thing: ride, pull the slingshot, tap
// or wait. It ends when the menu has been free for four looks in a row, or at once in a race if
// the goal allows one. It throws when the time is up.
Task<> GoOnward(Json step) {
    const std::string goal = step["onward"].AsText();
    if (goal != "menu" && goal != "race" && goal != "menu or race")
        throw std::runtime_error(R"(it leads to "menu", "race" or "menu or race")");
    const double patience = step["within"].AsNumber(180);  // seconds, from each race on
    double limit = Time::UnscaledNow() + patience;
    // Forgotten after each ride, since the same controls may well lead on after another race.
    std::map<std::string, int> taps;  // by path: what was tried in vain gives way to the rest
    std::string lastView;
    int rides = 0;
    for (int looks = 0, restingLooks = 0; restingLooks < LooksAtRest; ++looks) {
        const Situation now = Situation::Now();
        const bool isRacing = now.phase == RacePhase::Countdown || now.phase == RacePhase::Riding;
        if (isRacing && goal != "menu") co_return;
        // Counts races for the goal "menu" alone, as the other goals have returned above. The
        // first three are ridden; from the fourth on it tries to leave.
        if (isRacing && ++rides > RidesBeforeLeaving) {
            const bool hasLeft = co_await TapHomeInRace();
            if (hasLeft) continue;
        }
        if (isRacing) {
            // The hand lives for this loop only, and its destructor lifts the finger, so no touch
            // is left over for the taps that follow. The ride has a limit of its own, 600 s.
            const double start = Time::UnscaledNow();
            for (Hand hand(HandStyle::Middle); hand.Play() && Time::UnscaledNow() < start + 600;) co_await NextFrame();
            // The first six races renew the patience. After that the limit stands, so a chain of
            // lost races ends in the error below and not in an endless script.
            if (rides <= 2 * RidesBeforeLeaving) limit = Time::UnscaledNow() + patience;
            taps.clear();
        }
        // A new screen or popup starts the count again, so that its detours and offers have to
        // wait their turn too.
        if (std::exchange(lastView, now.screen + now.popup) != now.screen + now.popup) looks = 0;
        // After a ride `now` is out of date. The empty list keeps this turn from tapping or from
        // taking the menu for free, and the next turn looks afresh.
        const std::vector<Control> controls = isRacing ? std::vector<Control>() : Control::All();
        // One look that isn't free sets the count back to 0: a popup that opens late has to be
        // dealt with before the menu counts as resting.
        restingLooks = IsMenuFree(now, controls) ? restingLooks + 1 : 0;
        if (Time::UnscaledNow() > limit)
            throw std::runtime_error(Format("a dead end: no tap leaves screen '{0}', popup '{1}', phase {2}",
                                            now.screen, now.popup, EnumName(now.phase)));
        // With a "Back" control on the screen the ordinary taps can leave it, so the shot is spent
        // only where there is none.
        if (SlingshotSteps::IsReadyToPull() && std::ranges::find(controls, "Back", &Control::name) == controls.end()) {
            const Task<> firstShot = SlingshotSteps::Pull(1);  // there is no way out before it
            co_await firstShot;
        } else if (restingLooks == 0 && !isRacing && now.phase != RacePhase::Loading) {
            const auto reluctance = [&](const Control& control) { return ReluctanceFor(control, goal != "race"); };
            // A step of reluctance weighs as much as three taps. A "Close" that was tapped three
            // times costs 3 + 3 = 6, as much as an untried detour; after a fourth tap it costs 7
            // and the detour goes first. An untried offer costs 9.
            const auto cost = [&](const Control& control) { return 3 * reluctance(control) + taps[control.path]; };
            const auto best = std::ranges::min_element(controls, {}, cost);
            // Ways out are taken at once. Detours and offers wait for 15 looks at the same view,
            // about 6 s, in case a way out appears.
            if (best != controls.end() && (reluctance(*best) < Detour || looks >= LooksBeforeDetour)) {
                ++taps[best->path];
                co_await Script::TapAt(best->place);
            } else if (controls.empty() && looks % LooksBeforeBlindTap == LooksBeforeBlindTap - 1) {
                co_await Script::TapAt(Vector2(0.5f, 0.4f));
            }
        }
        co_await UnscaledSeconds(LookSeconds);
    }
}

std::string DescribeSituation() {
    const Situation now = Situation::Now();
    // There may be no rider outside a race; the revivals are then 0.
    const Ref<CharController> rider = PlayerController::Rider();
    return Json::Object({{"screen", now.screen},
                         {"popup", now.popup},
                         {"phase", ToLower(EnumName(now.phase))},
                         {"date", DateTime::UtcNow().ToText("yyyy-MM-dd HH:mm:ss")},
                         {"level", FeatureManager::CurrentLevel()},
                         {"revivals", rider ? rider->Tally().ReviveCount : 0},
                         {"races", FeatureManager::CompletedRaces()}})
        .ToText();
}

// The place is in the coordinates that Script::TapAt() takes, so a script can tap what it reads
// here.
std::string DescribeControls() {
    Json list = Json::Array();
    for (const Control& control : Control::All())
        list.Add(Json::Object({{"name", control.name},
                               {"place", Json::Array({control.place.x, control.place.y})},
                               {"path", control.path},
                               {"text", control.text},
                               {"video", control.showsVideo},
                               {"under", control.under}}));
    return list.ToText();
}

std::string DescribeBalances() {
    Json balances = Json::Object();
    using enum CurrencyType;
    for (const CurrencyType type : {Coins, Gems, XP, SlingshotTicket, SlingCoin})
        balances.Set(EnumName(type), CurrencyManager::Instance()->GetBalance(type));
    // Rewards still owed are given as their number, not as an amount of a currency.
    balances.Set("owed", int(OwedRewards::All().size()));
    return balances.ToText();
}

std::string DescribeProgress() {
    return Json::Object({{"level", FeatureManager::CurrentLevel()},
                         {"cup", CupManager::Instance()->CurrentCupNumber()},
                         {"power level", PowerTiersRuntime::Instance()->Progress().Level()},
                         {"league", LeaguesManager::Instance()->CurrentRank()->RankName},
                         {"world rank", Preferences::GetInt("LeaderboardPlayerRankWORLDWIDE")},
                         {"cards", std::ranges::count_if(CardManager::Instance()->ItemCards(),
                                                         [](const auto& card) { return card->IsUnlocked(); })}})
        .ToText();
}

// A fingerprint of where the riders are, to compare two runs. It takes the bits of the floats, so
// the smallest difference in place, roll or speed changes it, and so does another order of the
// riders.
std::string DescribeRiders() {
    uint64_t sum = 14695981039346656037u;
    const auto add = [&](float value) { sum = (sum ^ std::bit_cast<uint32_t>(value)) * 1099511628211u; };
    int count = 0;
    std::vector<Ref<CharController>> riders = RaceManager::Instance()->FinishedCharacters();
    std::ranges::copy(RaceManager::Instance()->RacingCharacters(), std::back_inserter(riders));
    for (const Ref<CharController>& rider : riders) {
        if (!rider) continue;
        const Vector3 place = rider->GetCurrentPosition();
        for (const float value : {place.x, place.y, place.z, rider->GetCurrentRotation(), rider->CurrentSpeed()})
            add(value);
        ++count;
    }
    // The sum is written as text, because many readers of JSON hold numbers as doubles, which are
    // exact up to 53 bits and not 64.
    return Json::Object({{"count", count}, {"checksum", std::to_string(sum)}}).ToText();
}

// None of these may lie over another one, or the player misses what is below.
void NoteWhatLiesOver(const UIManager& views) {
    // The tests go from the top of the pile to the bottom, so the first two entries read as "this
    // over that". The set keeps a pair once, however many frames it lasts.
    const AppRater* const rater = TolvexBrumeServices::TryGet<AppRater>();
    std::string_view pile[3];
    int height = 0;
    if (rater && rater->IsShowing()) pile[height++] = "the rating";
    if (views.CurrentPopup()) pile[height++] = views.CurrentPopup()->GetType().name;
    if (ViewAs<CardPackScreen>(views.CurrentScreen())) pile[height++] = "a card pack";
    if (height > 1) viewTrail->covered.insert(Format("{0} over {1}", pile[0], pile[1]));
}

// Runs every frame, so it returns early when no script is running; views opened at such times are
// not recorded.
void NoteOpenViews() {
    const Ref<UIManager> views = UIManager::Registered();
    if (!views || !Script::IsRunning()) return;
    NoteWhatLiesOver(*views);
    const auto note = [](Ref<UIView> view, const Type*& shown) {
        const Type* const type = view ? &view->GetType() : nullptr;
        // The exchange comes first, so a closed view is remembered as null, and the same view
        // counts again when it reopens.
        if (std::exchange(shown, type) == type || !type) return;
        // The first level stays, as try_emplace leaves an existing entry alone. It is at least 1,
        // because DescribeMetViews() prints 0 for a view that was never open.
        metViews->try_emplace(type, Max(1, FeatureManager::CurrentLevel()));
        viewTrail->opened.push_back(type);
    };
    note(views->CurrentScreen(), viewTrail->shown[0]);
    note(views->CurrentPopup(), viewTrail->shown[1]);
}

// Hands the list over and leaves an empty one, so the next call tells what has opened since this
// one.
std::string TakeOpenedViews() {
    Json names = Json::Array();
    for (const Type* const type : std::exchange(viewTrail->opened, {})) names.Add(type->name);
    return names.ToText();
}

std::string DescribeCovered() {
    Json list = Json::Array();
    for (const std::string& one : viewTrail->covered) list.Add(one);
    return list.ToText();
}

std::string DescribeMetViews() {
    Json views = Json::Object();
    // Goes through all registered types and not just the met ones, so that views which never
    // opened show up with 0. Types without `create` are left out.
    for (const Type* const type : Type::All()) {
        if (!type->create || !(type->Is(TypeOf<UIScreen>()) || type->Is(TypeOf<UIPopup>()))) continue;
        const auto met = metViews->find(type);
        views.Set(type->name, met == metViews->end() ? 0 : met->second);
    }
    return views.ToText();
}

}  // namespace

void PlayerSteps::Add() {
    Script::AddStep("onward", GoOnward, "text within:number");
    Script::AddState("screen", DescribeSituation);
    Script::AddState("controls", DescribeControls);
    Script::AddState("balances", DescribeBalances);
    Script::AddState("progress", DescribeProgress);
    Script::AddState("riders", DescribeRiders);
    Script::AddState("met", DescribeMetViews);
    Script::AddState("opened", TakeOpenedViews);
    Script::AddState("covered", DescribeCovered);
    Loop::Ended().Add(&NoteOpenViews);
}

}  // namespace flumeway
