#include "game/meta/cups/screens/CupRouletteScreen.h"

#include "engine/core/Time.h"
#include "game/foundation/ListUtils.h"
#include "game/foundation/motion/Vibration.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/meta/cups/skyline/SkylineCupRuntime.h"
#include "game/meta/cups/worlds/WorldManager.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/ui/animation/ScaleTweens.h"

namespace flumeway {

using namespace engine;

FIELDS(CupRouletteScreen, widgetsParent, widgetPrefab, cupHudObject, choosingCupText, topArrow, botArrow,
       finalSelectionFxObject, marginBetweenWidgets)

// The cards.

void CupRouletteScreen::SetupData() { widgetsReady = PrepareCupRouletteWidgetsAsync(CancelToken::LifeOf(*this)); }

Task<> CupRouletteScreen::PrepareCupRouletteWidgetsAsync(CancelToken life) {
    try {
        for (const WorldSettings& world : WorldManager::Instance()->Configuration()->GetWorldSettings()) {
            if (world.Id().find("mainMenu") != std::string::npos || SkylineWorldGate::IsSkylineWorld(world.Id()))
                continue;
            CupRouletteWidget& widget = CopyOf(*widgetPrefab, widgetsParent.Get());
            widget.SetId(world.Id());
            widget.HasReachedTargetPosition.Add(this, &CupRouletteScreen::OnWidgetHasReachedTargetPosition);
            widget.HasFinishedFinalMovement.Add(this, &CupRouletteScreen::OnFinishingWidgetFinishedFinalMovement);
            widgets.push_back(&widget);
        }
        if (widgets.empty()) throw std::runtime_error("there are no worlds");
        ListUtils::ShuffleList(widgets);
        SetWidgetsPositions();
        const Task<> pictures = RefreshWidgetSpritesAsync(life);
        co_await pictures;
    } catch (const std::exception& error) {
        Log::Error("[CupRouletteScreen] Failed to prepare cup widgets: {0}", error.what());
        throw;
    }
}

Task<> CupRouletteScreen::RefreshWidgetSpritesAsync(CancelToken life) {
    std::vector<Task<>> loads;
    for (const Widget& widget : widgets) {
        const std::string imageWorldId = SkylineCupRuntime::RouletteWorldId(widget->WorldId());
        if (_imageWorldIds[widget->WorldId()] != imageWorldId)
            loads.push_back(LoadWidgetSpriteAsync(widget, imageWorldId, life));
    }
    const Task<> all = All(std::move(loads));
    co_await all;
}

Task<> CupRouletteScreen::LoadWidgetSpriteAsync(Widget widget, std::string imageWorldId, CancelToken) {
    Ref<Sprite> picture;
    try {
        const Task<Ref<Sprite>> load = WorldManager::Instance()->GetWorldRouletteImageAsync(imageWorldId);
        const Ref<Sprite> loaded = co_await load;
        picture = loaded;
    } catch (const std::exception& error) {
        Log::Error("[CupRouletteScreen] Failed to load roulette image for {0}: {1}", imageWorldId, error.what());
    }
    if (!widget) co_return;
    widget->SetImage(picture);
    _imageWorldIds[widget->WorldId()] = imageWorldId;
}

float CupRouletteScreen::SetWidgetsPositions() {
    int place = -int(widgets.size()) / 2;
    for (const Widget& widget : widgets)
        widget->SetPositionX((widget->Width() + marginBetweenWidgets) * float(place++));
    leftMostWidget = widgets.front();
    return widgets.back()->Position().x;
}

CupRouletteScreen::Widget CupRouletteScreen::GetCupIdToLoadWidget() const {
    const std::string worldId = CupManager::Instance()->GetCurrentCupWorldId();
    for (const Widget& widget : widgets)
        if (widget->WorldId() == worldId) return widget;
    return widgets.front();
}

// The next spin loads the pictures anew before it shows the cards.
void CupRouletteScreen::OnClosed() {
    UIScreen::OnClosed();
    for (const Widget& widget : widgets) widget->SetImage(nullptr);
    _imageWorldIds.clear();
    WorldManager::Instance()->ReleaseRouletteImages();
}

// The spin.

Task<> CupRouletteScreen::StartRouletteAsync(std::function<void()> onComplete) {
    constexpr std::string_view CHOOSING_CUP_KEY = "CHOOSING_CUP", CHOOSING_AREA_KEY = "CHOOSING_AREA";
    const bool isArea = CupManager::Instance()->CurrentCup()->IsAreaCup();
    choosingCupText->SetText(Localization::GetTranslation(isArea ? CHOOSING_AREA_KEY : CHOOSING_CUP_KEY));
    SetScale(*widgetsParent, 0);  // until all have their pictures
    co_await widgetsReady;
    if (!IsAlive()) co_return;
    const Task<> pictures = RefreshWidgetSpritesAsync(CancelToken::LifeOf(*this));
    co_await pictures;
    SetScale(*widgetsParent, 1);

    for (const TweenHandle& motion : std::exchange(landing, {})) motion.Cancel();
    *CupRouletteManager::OnRouletteComplete = std::move(onComplete);
    CupRouletteManager::Instance()->ResetRouletteSpeed();
    canRoulette = true;
    rouletteTimer = 0;
    cupHudObject->SetActive(false);
    choosingCupText->Owner().SetActive(true);
    SetScale(*topArrow, 1);
    SetScale(*botArrow, 1);
    if (finalSelectionFxObject) finalSelectionFxObject->SetActive(false);
    const float rightBound = SetWidgetsPositions();
    for (const Widget& widget : widgets) {
        widget->Initialize();
        widget->SetMove({rightBound, widget->Position().y});
    }
}

void CupRouletteScreen::OnFrame() {
    using Roulette = CupRouletteManager;
    if (!canRoulette) return;
    rouletteTimer += Time::Delta();
    Roulette::Instance()->RouletteSpeed = Lerp(Roulette::ROULETTE_START_SPEED, Roulette::ROULETTE_END_SPEED,
                                               rouletteTimer / Roulette::ROULETTE_DURATION_IN_SECONDS);
    if (rouletteTimer <= Roulette::ROULETTE_DURATION_IN_SECONDS) return;
    GetCupIdToLoadWidget()->IsFinishingWidget = true;
    canRoulette = false;
}

void CupRouletteScreen::OnWidgetHasReachedTargetPosition(Widget widget) {
    SoundEffect::Play_WorldsRouletteClick();
    widget->SetPositionX(leftMostWidget->Position().x - leftMostWidget->Width() - marginBetweenWidgets);
    leftMostWidget = widget;
}

// The landing.

void CupRouletteScreen::OnFinishingWidgetFinishedFinalMovement(Widget) {
    constexpr float ArrowSeconds = 0.25f, BUMP_HUD_DELAY = 0.5f;
    if (finalSelectionFxObject) finalSelectionFxObject->SetActive(true);
    choosingCupText->Owner().SetActive(false);
    for (const Widget& widget : widgets) {
        widget->StopMove();
        if (!widget->IsFinishingWidget) widget->SetNonFinishingFinalAnimation();
    }
    const auto handOver = [] {
        const std::function<void()> instead = *CupRouletteManager::OnRouletteComplete;
        if (instead) instead();
        else CupRouletteManager::Instance()->InitRaceForCupRouletteNonNeutral();
    };
    const auto bumpHud = [this] { BumpScaleCupHud(); };
    landing = {ScaleTo(*topArrow, 0, ArrowSeconds).Ease(Ease::OutSine).Start(),
               ScaleTo(*botArrow, 0, ArrowSeconds).Ease(Ease::OutSine).Start(),
               After(BUMP_HUD_DELAY, *this, bumpHud, TweenClock::Unscaled),
               After(CupRouletteManager::DELAY_BEFORE_PRERUN_IN_SECONDS, *this, handOver, TweenClock::Unscaled)};
}

void CupRouletteScreen::BumpScaleCupHud() {
    constexpr float CUP_HUD_BUMP_STRENGTH = 0.3f, CUP_HUD_BUMP_DURATION = 0.1f;
    cupHudObject->SetActive(true);
    Vibration::BumpScale(cupHudObject, CUP_HUD_BUMP_STRENGTH, CUP_HUD_BUMP_DURATION, Ease::OutSine);
}

}  // namespace flumeway
