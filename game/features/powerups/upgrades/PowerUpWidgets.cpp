/*
 * Keeps the list of registered rows and answers questions by reading each row's ladder at that
 * moment. GetPowerUp draws from PowerUpShowConf and uses the rows only to rule out locked
 * power-ups, while the two functions that return names draw from the rows themselves. No lock
 * state or level is stored here.
 */
#include "game/features/powerups/upgrades/PowerUpWidgets.h"

#include "engine/core/Random.h"
#include "game/features/powerups/upgrades/PowerUpWidget.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerUpWidgets::PowerUpStruc, PowerUp)

namespace {

template <class T>
const T& AnyOneOf(const std::vector<T>& list) {
    // The list must not be empty, which both callers check first. The upper bound is the size, so
    // it has to be exclusive.
    return list[size_t(Random::Range(0, int(list.size())))];
}

}  // namespace

void PowerUpWidgets::RegisterPowerUpWidget(Ref<PowerUpWidget> widget) {
    // The null test comes first because the others dereference the widget. The upper limit relies
    // on the order of the enum.
    const bool isKept = widget && IsRealPowerUp(widget->powerUpType) && widget->powerUpType <= PowerUpType::Giant;
    // A row that registers twice is kept once.
    if (isKept && std::ranges::count(powerUpWidgets, widget) == 0) powerUpWidgets.push_back(widget);
}

void PowerUpWidgets::RefreshAllPowerUpWidgets() {
    for (const Ref<PowerUpWidget>& widget : powerUpWidgets) widget->RefreshWidget();
}

Ref<PowerUpWidget> PowerUpWidgets::GetPowerUpWidget(PowerUpType type) const {
    for (const Ref<PowerUpWidget>& widget : powerUpWidgets)
        if (widget->powerUpType == type) return widget;
    return nullptr;
}

PowerUpType PowerUpWidgets::GetPowerUp() {
    std::vector<PowerUpType> types;
    // A power-up without a registered row counts as available; only a row with a locked ladder
    // excludes it.
    for (const PowerUpStruc& shown : PowerUpShowConf)
        if (const Ref<PowerUpWidget> widget = GetPowerUpWidget(shown.PowerUp); !widget || !widget->Ladder().IsLocked())
            types.push_back(shown.PowerUp);
    return types.empty() ? PowerUpType::None : draw.Pick(types, Random::Range(0, int(types.size())));
}

std::string PowerUpWidgets::GetRandomPowerUp() const {
    // Filters a copy, so the registered rows stay as they are.
    std::vector<Ref<PowerUpWidget>> widgets = powerUpWidgets;
    std::erase_if(widgets, [](const Ref<PowerUpWidget>& widget) { return widget->Ladder().IsLocked(); });
    if (widgets.empty()) {
        Log::Warning("Cannot get random locked power-up");
        return "";
    }
    return AnyOneOf(widgets)->GetPowerUpName();
}

std::string PowerUpWidgets::GetUpgradablePowerUp(int wantedUpgrades, bool isGenericParameter) const {
    std::vector<Ref<PowerUpWidget>> widgets = powerUpWidgets;
    std::erase_if(widgets, [](const Ref<PowerUpWidget>& widget) { return widget->Ladder().IsMaxedOut(); });
    // Max demands at least one row even when wantedUpgrades is 0, so the draw below never meets an
    // empty list.
    if (int(widgets.size()) < Max(wantedUpgrades, 1)) {
        Log::Warning("Cannot get random upgradable power-up");
        return "";
    }
    const PowerUpWidget& widget = *AnyOneOf(widgets);
    // With the flag set, the drawn row needs room for all wanted upgrades: at level 3 with 2
    // wanted, a maximum of 5 passes and a maximum of 4 gives an empty name.
    return !isGenericParameter || widget.Ladder().GetMaxLevel() >= wantedUpgrades + widget.Ladder().GetCurrentLevel()
               ? widget.GetPowerUpName()
               : "";
}

}  // namespace flumeway
