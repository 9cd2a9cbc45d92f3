// Holds a phase for whoever is bound to it in the scene. The race flow leaves it where it starts.
#pragma once

#include "engine/core/Event.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

enum class GamePhase {
    MAIN_MENU = 0,
    SHOP = 1,
    GAME = 2,
    SUCCESS = 3,
    FAILURE = 4,
    SHOP_COINS = 5,
    MARKETING_OPTIONS = 6
};
ENUM_NAMES(GamePhase, MAIN_MENU, SHOP, GAME, SUCCESS, FAILURE, SHOP_COINS, MARKETING_OPTIONS)

class FSMManager : public SingletonMB<FSMManager> {
    COMPONENT_TYPE(FSMManager, SingletonMB<FSMManager>)

public:
    engine::Event<GamePhase> OnGamePhaseChanged;

    GamePhase CurrentPhase() const { return currentPhase; }
    void ChangePhase(GamePhase value);

protected:
    void OnStart() override { ChangePhase(GamePhase::MAIN_MENU); }

private:
    GamePhase currentPhase = GamePhase::MAIN_MENU;
};

}  // namespace flumeway
