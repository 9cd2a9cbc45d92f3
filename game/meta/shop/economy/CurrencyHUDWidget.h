// One balance in the bar at the top of the menus. It counts up to a gain and drops at once to a loss.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/foundation/CurrencyType.h"

namespace flumeway {

class CurrencyHUDWidget : public engine::Component {
    COMPONENT_TYPE(CurrencyHUDWidget, engine::Component)

public:
    CurrencyType GetCurrencyType() const { return currencyType; }
    engine::Ref<engine::SceneObject> IconTransform() const;
    engine::Ref<engine::Button> AddButton() const;
    void SetAddButtonObjectActive(bool active);
    void OnAddButtonClicked();  // to where the shop sells it

protected:
    void OnEnable() override;
    void OnStart() override;

private:
    void OnCurrencyBalanceChanged(CurrencyType type, int amount, engine::Ref<engine::SceneObject> origin);
    engine::Routine CountTo(int target, float delay);
    void ShowBalance(int balance);
    static std::string FormatQuantity(int balance) { return std::to_string(balance); }

    CurrencyType currencyType = CurrencyType::None;
    engine::Ref<engine::Image> currencyImage;
    engine::Ref<engine::Label> quantityText;
    engine::Ref<engine::SceneObject> addButtonObject;

    int currentBalance = 0, increaseQuantityTargetBalance = 0;  // shown; where the count ends
    engine::RoutineHandle counting;
};

}  // namespace flumeway
