// The bar at the top of the menus: balances, and the buttons to settings and profile. It follows the screen or popup
// that is shown; each has one of the layouts, or none. It moves while the game is paused, too.
#pragma once

#include "engine/async/Tween.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/SafeArea.h"
#include "game/foundation/SingletonMB.h"
#include "game/meta/shop/economy/CurrencyHUDWidget.h"

namespace flumeway {

class UIPopup;
class UIScreen;

class CurrencyHUD : public SingletonMB<CurrencyHUD> {
    COMPONENT_TYPE(CurrencyHUD, SingletonMB<CurrencyHUD>)

public:
    enum class Layout {
        MainMenu = 0,
        Menu = 1,
        ReturnButton = 2,
        NoButtons = 3,
        Popup = 4,
        Slingshot = 5,
        CardPack = 6
    };

    void Show(Layout layout, bool showCurrencyItemsAddButtons, bool animated = false);
    void Hide();
    bool IsShown() const { return canvas && canvas->IsEnabled(); }
    void SetInteractable(bool active);  // not while something is paid, or a pack opens
    bool IsCurrencyVisible(CurrencyType type) const;
    engine::Ref<engine::SceneObject> GetIconTransform(CurrencyType type) const;  // where gains fly to; may be none
    void OnSettingsButtonClicked();
    void OnProfileButtonClicked();

    // For controls of scenes.
    void ShowAllCurrencyWidgets() { ApplyCurrencyWidgetsVisibility(true, true, false); }
    void ApplyMainMenuSlingshotVisibility() { EnableSlingshotCounter(false); }
    void SetWithButtonsCanvasRectSize() { SetCanvasHeight(WithButtonsHeight(), true); }

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    using Object = engine::Ref<engine::SceneObject>;

    void OnScreenOpened(engine::Ref<UIScreen> screen);
    void OnPopupOpened(engine::Ref<UIPopup> popup);
    void OnPopupClosed(engine::Ref<UIPopup> popup);
    void OnSafeAreaRefreshed();

    void SetLayout(Layout layout);
    void EnableSlingshotCounter(bool enabled);
    void ApplyCurrencyWidgetsVisibility(bool gems, bool tickets, bool slingCoins);
    void SetWidgetActive(CurrencyType type, bool active);
    std::optional<float> PlaceOfCoins() const;  // across; none while nobody sees them
    void GlideFrom(std::optional<float> before);
    void SetCurrencyItemsAddButtonsActive(bool active);
    float WithButtonsHeight() const;
    void SetCanvasHeight(float height, bool animated);
    void ApplyScreenDependentLayout(Layout layout);
    // The top buttons can still be hit while they shrink, with the next screen already there.
    bool CanOpenPopup() const { return isInteractable && _currentLayout == Layout::MainMenu; }
    void SetTopButtonsShown(bool shown);
    void ShowTopButton(const Object& button, engine::TweenHandle& scale, bool shown);

    // From the scene.
    engine::Ref<engine::SafeArea> safeArea;
    Object layoutTransform;  // the bar's content
    std::vector<engine::Ref<CurrencyHUDWidget>> widgets;
    Object settingsButtonObject, _profileButtonObject;
    engine::Ref<engine::Button> _profileButton;
    engine::Ref<engine::Label> _slingshotTicketsTimer;
    // Of the two top buttons, on a wide screen and on an upright one.
    engine::Vector2 settingsButtonHorizontalAnchor{1, 0}, settingsButtonStackedAnchor{0.5f, 0};
    engine::Vector2 settingsButtonHorizontalPosition{-120, 80}, settingsButtonStackedPosition{448, 210};
    engine::Vector2 _profileButtonHorizontalAnchor{0, 0}, _profileButtonHorizontalPosition{120, 80};
    engine::Vector2 _profileButtonStackedPosition{-448, 210};

    std::map<CurrencyType, engine::Ref<CurrencyHUDWidget>> widgetByCurrencyType;
    engine::Ref<engine::Canvas> canvas;
    engine::Vector3 _layoutDefaultScale = engine::Vector3::One();
    Layout _currentLayout = Layout::NoButtons;
    bool isInteractable = true;
    engine::TweenHandle _layoutScaleHandle, _settingsButtonScaleHandle, _profileButtonScaleHandle, _canvasSizeHandle,
        _rowGlideHandle;
};

}  // namespace flumeway
