#include "game/meta/shop/economy/CurrencyHUD.h"

#include "engine/input/Screen.h"
#include "engine/interface/Layout.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/meta/missions/leagues/LeaguesWidgetController.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/meta/shop/settings/ProfilePopup.h"
#include "game/meta/shop/settings/SettingsPopup.h"
#include "game/modes/slingshot/SlingshotCurrency.h"
#include "game/ui/UIButtonView.h"
#include "game/ui/animation/ScaleTweens.h"
#include "game/ui/views/UIManager.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(CurrencyHUD, safeArea, layoutTransform, widgets, settingsButtonObject, _profileButtonObject, _profileButton,
       _slingshotTicketsTimer, settingsButtonHorizontalAnchor, settingsButtonStackedAnchor,
       settingsButtonHorizontalPosition, settingsButtonStackedPosition, _profileButtonHorizontalAnchor,
       _profileButtonHorizontalPosition, _profileButtonStackedPosition)
METHODS(CurrencyHUD, OnSettingsButtonClicked, ShowAllCurrencyWidgets, ApplyMainMenuSlingshotVisibility,
        SetWithButtonsCanvasRectSize)

namespace {

constexpr float canvasRectTransformHeightWithoutButtons = 160, canvasRectTransformHeightWithButtons = 290;
constexpr int horizontalLayoutMinScreenWidth = 1300;  // pixels

constexpr std::string_view MenuScreens[] = {"IAPShopScreen",  "PowerUpsScreen", "PowerUpsUIV2Screen",
                                            "MissionsScreen", "CupScreen",      "SkinShopScreen"};
constexpr std::string_view ReturnButtonScreens[] = {"LeaguesScreen", "ProgressionMapScreen"};
constexpr std::string_view NoButtonsScreens[] = {"ReviveScreen", "ChestRoomPopup", "SpecialOfferPromptPopup",
                                                 "ShopPromptPopup"};
constexpr std::string_view NoButtonsPopups[] = {"ChestRoomPopup", "SpecialOfferPromptPopup", "ShopPromptPopup"};

bool IsOneOf(const UIView& view, std::span<const std::string_view> types) {
    return std::ranges::count(types, view.GetType().name) > 0;
}
bool IsA(const UIView& view, std::string_view typeName) {
    const Type* const type = Type::Find(typeName);
    return type && view.GetType().Is(*type);
}

}  // namespace

void CurrencyHUD::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance()) return;
    for (const Ref<CurrencyHUDWidget>& widget : widgets)
        if (widget) widgetByCurrencyType[widget->GetCurrencyType()] = widget;
    canvas = FindBelow<Canvas>(true);
    if (layoutTransform) _layoutDefaultScale = layoutTransform->LocalScale();
}

void CurrencyHUD::OnStart() {
    UIManager& manager = *UIManager::Instance();
    manager.OnScreenOpened.Add(this, &CurrencyHUD::OnScreenOpened);
    manager.OnPopupOpened.Add(this, &CurrencyHUD::OnPopupOpened);
    manager.OnPopupClosed.Add(this, &CurrencyHUD::OnPopupClosed);
    OnScreenOpened(manager.CurrentScreen());
    if (safeArea) safeArea->Refreshed.Add(this, &CurrencyHUD::OnSafeAreaRefreshed);
    if (_profileButton) _profileButton->Clicked.Add(this, &CurrencyHUD::OnProfileButtonClicked);
}

void CurrencyHUD::OnScreenOpened(Ref<UIScreen> screen) {
    if (!screen) Hide();
    else if (dynamic_cast<MainMenuScreen*>(screen.Get())) Show(Layout::MainMenu, true);
    else if (IsA(*screen, "SlingshotHUD")) Show(Layout::Slingshot, false);
    else if (IsA(*screen, "CardPackScreen")) Show(Layout::CardPack, false);
    else if (IsOneOf(*screen, MenuScreens)) Show(Layout::Menu, true);
    else if (IsOneOf(*screen, NoButtonsScreens)) Show(Layout::NoButtons, false);
    else if (IsOneOf(*screen, ReturnButtonScreens)) Show(Layout::ReturnButton, false);
    else Hide();
    if (const Ref<UIPopup> popup = UIManager::Instance()->CurrentPopup()) OnPopupOpened(popup);
}
void CurrencyHUD::OnPopupOpened(Ref<UIPopup> popup) {
    if (IsOneOf(*popup, NoButtonsPopups)) Show(Layout::Popup, false);
    else Hide();
}
void CurrencyHUD::OnPopupClosed(Ref<UIPopup>) { OnScreenOpened(UIManager::Instance()->CurrentScreen()); }

void CurrencyHUD::Show(Layout layout, bool showCurrencyItemsAddButtons, bool animated) {
    constexpr float SHOW_SCALE_DURATION = 0.3f;
    const std::optional<float> coinsBefore = PlaceOfCoins();
    if (canvas && !canvas->IsEnabled()) {
        for (const Object& button : {settingsButtonObject, _profileButtonObject})
            if (button) button->SetLocalScale(Vector3::Zero());  // what nobody saw has nothing to shrink from
        canvas->SetEnabled(true);
    }
    SetLayout(layout);
    GlideFrom(coinsBefore);
    SetCurrencyItemsAddButtonsActive(showCurrencyItemsAddButtons);
    if (!layoutTransform) return;
    _layoutScaleHandle.Cancel();
    layoutTransform->SetLocalScale(animated ? Vector3::Zero() : _layoutDefaultScale);
    if (animated)
        _layoutScaleHandle =
            ScaleTo(*layoutTransform, _layoutDefaultScale, SHOW_SCALE_DURATION).Ease(Ease::OutSine).Unscaled().Start();
}
void CurrencyHUD::Hide() {
    if (canvas) canvas->SetEnabled(false);
}

void CurrencyHUD::SetInteractable(bool active) {
    isInteractable = active;
    for (const Ref<CurrencyHUDWidget>& widget : widgets)
        if (const Ref<Button> button = widget ? widget->AddButton() : nullptr) button->SetInteractable(active);
}

bool CurrencyHUD::IsCurrencyVisible(CurrencyType type) const {
    const auto found = widgetByCurrencyType.find(type);
    return IsShown() && found != widgetByCurrencyType.end() && found->second && found->second->Owner().IsActiveInTree();
}

Ref<SceneObject> CurrencyHUD::GetIconTransform(CurrencyType type) const {
    if (type == CurrencyType::XP && LeaguesManager::IsUiEnabled())
        return LeaguesWidgetController::Instance()->GetStaticXpIconTransform();
    for (const Ref<CurrencyHUDWidget>& widget : widgets)
        if (widget && widget->GetCurrencyType() == type) return widget->IconTransform();
    Log::Error("CurrencyBarView: No currency item found for currency type {0}", EnumName(type));
    return nullptr;
}

void CurrencyHUD::OnSettingsButtonClicked() {
    if (CanOpenPopup()) UIManager::Instance()->OpenPopupAsync<SettingsPopup>();
}
void CurrencyHUD::OnProfileButtonClicked() {
    if (CanOpenPopup()) UIManager::Instance()->OpenPopupAsync<ProfilePopup>();
}

void CurrencyHUD::SetLayout(Layout layout) {
    _currentLayout = layout;
    if (layout == Layout::MainMenu || layout == Layout::ReturnButton) ApplyScreenDependentLayout(layout);
    else if (layout == Layout::Slingshot) SetWithButtonsCanvasRectSize();
    else SetCanvasHeight(canvasRectTransformHeightWithoutButtons, true);
    if (layout == Layout::CardPack) ShowAllCurrencyWidgets();
    else EnableSlingshotCounter(layout == Layout::Slingshot);
    SetTopButtonsShown(layout == Layout::MainMenu);
    if (layout != Layout::CardPack) return;
    _settingsButtonScaleHandle.Complete();  // the third purse comes where they are
    _profileButtonScaleHandle.Complete();
}

void CurrencyHUD::EnableSlingshotCounter(bool enabled) {
    ApplyCurrencyWidgetsVisibility(!enabled, enabled, enabled && SlingshotCurrency::IsNewActive());
}
void CurrencyHUD::ApplyCurrencyWidgetsVisibility(bool gems, bool tickets, bool slingCoins) {
    SetWidgetActive(CurrencyType::SlingCoin, slingCoins);
    if (SlingshotCurrency::IsNewActive()) SetWidgetActive(CurrencyType::Coins, !slingCoins);  // they take its place
    SetWidgetActive(CurrencyType::Gems, gems);
    SetWidgetActive(CurrencyType::SlingshotTicket, tickets);
    if (_slingshotTicketsTimer) _slingshotTicketsTimer->Owner().SetActive(false);
}

std::optional<float> CurrencyHUD::PlaceOfCoins() const {
    if (!IsCurrencyVisible(CurrencyType::Coins)) return std::nullopt;
    return widgetByCurrencyType.at(CurrencyType::Coins)->GetComponent<RectTransform>()->AnchoredPosition().x;
}
// What comes or goes at the row's end moves the others: they glide there.
void CurrencyHUD::GlideFrom(std::optional<float> before) {
    constexpr float Seconds = 0.25f;
    const Ref<HorizontalLayoutGroup> row =
        before && layoutTransform ? layoutTransform->GetComponent<HorizontalLayoutGroup>() : nullptr;
    if (!row) return;
    _rowGlideHandle.Complete();
    Canvas::ForceUpdate();
    const float way = *before - PlaceOfCoins().value_or(*before);
    if (Abs(way) < 1) return;
    const auto moveAside = [row, rest = row->GetPadding()](float pixels) {
        const int aside = RoundToInt(pixels);
        row->SetPadding({rest.left + aside, rest.right - aside, rest.top, rest.bottom});
    };
    moveAside(way);
    _rowGlideHandle = Tween(way, 0, Seconds, moveAside).Ease(Ease::OutSine).Unscaled().Link(row).Start();
}

void CurrencyHUD::SetWidgetActive(CurrencyType type, bool active) {
    const auto found = widgetByCurrencyType.find(type);
    if (found != widgetByCurrencyType.end() && found->second) found->second->Owner().SetActive(active);
}

void CurrencyHUD::SetCurrencyItemsAddButtonsActive(bool active) {
    const bool isShopOpen = FeatureManager::HasConfiguration() &&
                            FeatureManager::Configuration().Shop.Config().IsUiEnabled(FeatureManager::CurrentLevel());
    for (const Ref<CurrencyHUDWidget>& widget : widgets)
        if (widget) widget->SetAddButtonObjectActive(active && isShopOpen);
}

float CurrencyHUD::WithButtonsHeight() const {
    const float top = safeArea ? safeArea->TopBandHeight() : 0;
    return Max(canvasRectTransformHeightWithButtons - Max(top, 0.0f), canvasRectTransformHeightWithoutButtons);
}

void CurrencyHUD::SetCanvasHeight(float height, bool animated) {
    constexpr float CANVAS_RESIZE_DURATION = 0.1f;
    if (!canvas) return;
    _canvasSizeHandle.Cancel();
    const Ref<RectTransform> rect = canvas->GetComponent<RectTransform>();
    if (!animated) return rect->SetHeight(height);
    _canvasSizeHandle =
        Tween(rect->Height(), height, CANVAS_RESIZE_DURATION, [=](float value) { rect->SetHeight(value); })
            .Unscaled()
            .Link(rect)
            .Start();
}

void CurrencyHUD::ApplyScreenDependentLayout(Layout layout) {
    const bool isStacked = Screen::Height() >= Screen::Width() || Screen::Width() < horizontalLayoutMinScreenWidth;
    if (isStacked && (layout == Layout::MainMenu || layout == Layout::ReturnButton))
        SetCanvasHeight(WithButtonsHeight(), false);
    const auto place = [](const Object& button, Vector2 anchor, Vector2 position) {
        const Ref<RectTransform> rect = button ? button->GetComponent<RectTransform>() : nullptr;
        if (!rect) return;
        rect->SetAnchors(anchor, anchor);
        rect->SetAnchoredPosition(position);
    };
    place(settingsButtonObject, isStacked ? settingsButtonStackedAnchor : settingsButtonHorizontalAnchor,
          isStacked ? settingsButtonStackedPosition : settingsButtonHorizontalPosition);
    place(_profileButtonObject, isStacked ? settingsButtonStackedAnchor : _profileButtonHorizontalAnchor,
          isStacked ? _profileButtonStackedPosition : _profileButtonHorizontalPosition);
    if (layout != Layout::MainMenu) return;
    const auto settle = [](const Object& button, TweenHandle& scale) {
        if (!button || !button->IsActive()) return;
        scale.Cancel();
        button->SetLocalScale(Vector3::One());
        button->SetAsLastSibling();
    };
    settle(settingsButtonObject, _settingsButtonScaleHandle);
    settle(_profileButtonObject, _profileButtonScaleHandle);
    Canvas::ForceUpdate();
}

void CurrencyHUD::SetTopButtonsShown(bool shown) {
    ShowTopButton(settingsButtonObject, _settingsButtonScaleHandle, shown);
    ShowTopButton(_profileButtonObject, _profileButtonScaleHandle, shown);
}
void CurrencyHUD::ShowTopButton(const Object& button, TweenHandle& scale, bool shown) {
    constexpr float SETTINGS_SHOW_SCALE_DURATION = 0.2f, SETTINGS_HIDE_SCALE_DURATION = 0.1f;
    if (!button || (!shown && !button->IsActiveInTree())) return;
    scale.Cancel();
    if (const Ref<UIButtonView> feel = button->GetComponent<UIButtonView>())
        feel->SetEnabled(shown);  // a finger that still rests on it would let it spring back
    if (shown) {
        button->SetActive(true);
        button->SetAsLastSibling();
        button->SetLocalScale(Vector3::Zero());
        scale = ScaleTo(*button, 1, SETTINGS_SHOW_SCALE_DURATION).Ease(Ease::OutSine).Unscaled().Start();
    } else {
        scale = ScaleTo(*button, 0, SETTINGS_HIDE_SCALE_DURATION).Ease(Ease::OutSine).Unscaled().Start();
    }
}

void CurrencyHUD::OnSafeAreaRefreshed() {
    if (!canvas || !canvas->IsEnabled()) return;
    if (_currentLayout == Layout::Slingshot) SetCanvasHeight(WithButtonsHeight(), false);
    else ApplyScreenDependentLayout(_currentLayout);
}

}  // namespace flumeway
