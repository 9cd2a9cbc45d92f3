// The levels of one power-up on the older upgrade page: each has a price of its own. They share their stored keys with
// the newer page.
#pragma once

#include "game/features/powerups/PowerUpType.h"
#include "game/foundation/ExportableScripableObject.h"

namespace flumeway {

struct ElementLevelValues {
    int price = 0;  // coins
    float upgradeAmount = 0;
    static const engine::FieldTable& Fields();
};

class PowerUpData : public ExportableScripableObject {
    OBJECT_TYPE(PowerUpData, ExportableScripableObject)

public:
    std::vector<ElementLevelValues> PowerUpLevels;  // level 0 unlocks
};

// Holds nothing but what it is given: make one for each question.
class PowerUpLadder {
public:
    PowerUpLadder(PowerUpType type, const PowerUpData& data) : type(type), levels(data.PowerUpLevels) {}

    int GetCurrentLevel() const;
    int GetMaxLevel() const { return int(levels.size()) - 1; }
    bool IsFirstUpgradeFree() const { return !levels.empty() && levels[0].price == 0; }
    bool IsLocked() const;
    bool IsMaxedOut() const { return NextLevel() > GetMaxLevel(); }
    bool HasEnoughCoinsToBuyNextUpgrade() const;
    float GetCurrentPowerUpValue() const;
    const ElementLevelValues& Next() const { return levels.at(size_t(NextLevel())); }  // unless it is maxed out

    bool TryPay() const;  // for the next level
    int Climb() const;    // stores the next level, and gives it

private:
    int NextLevel() const { return IsLocked() ? 0 : GetCurrentLevel() + 1; }

    PowerUpType type;
    const std::vector<ElementLevelValues>& levels;
};

}  // namespace flumeway
