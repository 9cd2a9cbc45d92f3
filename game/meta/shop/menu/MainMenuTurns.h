// Whatever opens by itself in the main menu takes its turn: one after the other, in the order of MenuTurn, and only
// while the menu is at rest. So nothing lies over anything else, and nothing that waits counts as seen.
//
//     MainMenuTurns::Instance()->Ask(MenuTurn::ShopPrompt, {.open = [this] { return IsDue() && Open(); },
//                                                           .onSeen = [this] { window.Start(); }});
//
// What the player asked for never waits here.
#pragma once

#include "game/foundation/SingletonMB.h"

#include <functional>
#include <map>
#include <optional>

namespace flumeway {

enum class MenuTurn {
    LeagueStep,
    ChestRoom,
    EventIntroduction,
    KeptPacks,
    MissionRewards,
    EventReward,
    AdvertisementOffer,
    SpecialOffer,
    ShopPrompt,
    Rating,
    Reminders
};

class MainMenuTurns : public SingletonMB<MainMenuTurns> {
    COMPONENT_TYPE(MainMenuTurns, SingletonMB<MainMenuTurns>)
public:
    static constexpr float SeenSeconds = 1;

    struct Turn {
        std::function<bool()> open;              // false: it is no longer due, and opened nothing
        std::function<void()> onSeen = nullptr;  // after SeenSeconds in front, or once the player has put it away
        std::function<bool()> isOpen = nullptr;  // for what is no view of the game's, such as the phone's dialogs
    };

    void Ask(MenuTurn kind, Turn turn);  // one turn for each kind, however often it is asked for
    bool IsAtRest() const { return !running && IsMenuAlone(); }
    bool IsFree() const { return IsAtRest() && waiting.empty(); }  // and nobody is about to open anything

protected:
    void OnFrame() override;

private:
    struct Running {
        Turn turn;
        bool hasCome = false;  // views may take their time to load
        float waited = 0, seen = 0;
    };
    static bool IsMenuAlone();
    void BeginNext();
    void Follow();

    std::map<MenuTurn, Turn> waiting;
    std::optional<Running> running;
    float rested = 0;
};

}  // namespace flumeway
