// Which air items there are, how often they come and what they do, as the remote configuration says it in one JSON
// text. Names of enumerations are written exactly; a text with a mistake is refused as a whole.
#pragma once

#include "game/foundation/ExportableScripableObject.h"
#include "game/race/skyroutes/planning/SkyAirItemPlan.h"

#include <optional>

namespace flumeway {

enum class LevelMechanicType;

struct SkyAirEffectSettings {
    std::string kind = "FLIGHT_SPEED";   // ESkyAirEffect
    float multiplier = 1, duration = 1;  // of the flight's speed, and seconds

    std::string FindFault() const;  // empty: none
    static const engine::FieldTable& Fields();
};

struct SkyAirItemSettings {
    std::string id;
    float maxChancePerRoute = 0;
    std::string slot = "MIDDLE";                     // ESkyAirSlot
    float slotMinFraction = 0, slotMaxFraction = 1;  // of a route's row, for MIDDLE
    float minLaunchDistance = 5;
    float scale = 1;
    std::vector<SkyAirEffectSettings> effects;
    std::string forceFlag;  // LevelMechanicType; the item must come where the level has it. Empty: never
    bool affectsPlannedPath = false;
    bool hideOnTrigger = false;
    int firstTimeAppearance = 0;

    std::string FindFault() const;
    bool HasIgnoredSlotFractions() const;
    std::optional<SkyAirItemPlan> CreatePlan(int itemIndex, LevelMechanicType activeMechanics) const;
    static const engine::FieldTable& Fields();
};

class SkyAirItemsConfiguration : public ExportableScripableObject {
    OBJECT_TYPE(SkyAirItemsConfiguration, ExportableScripableObject)

public:
    int racesToMaxChance = 30;  // over which all chances grow
    std::vector<SkyAirItemSettings> items;

    std::string FindFault() const;            // why it is refused; empty: it is valid
    std::string FindWarning() const;          // of what is allowed but does nothing
    float GetProgress(int raceNumber) const;  // 0 to 1
};

}  // namespace flumeway
