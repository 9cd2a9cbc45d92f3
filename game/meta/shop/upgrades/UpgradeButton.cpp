/*
 * Runs one upgrade's button, which shows a price, a free state or the last level. FlowLogic is the
 * centre: it works the state out anew from the stored level and the coins, then SetUI writes the
 * numbers. A press goes through Upgrade, which charges coins, shows a video or does neither, and
 * ends in UpgradeSucces. That stores the new level first and then raises OnUpgradeSucces, which
 * sends the enabled buttons back through FlowLogic. UpgradePolish listens to separate events, one
 * for each type, and plays the matching particles.
 */
#include "game/meta/shop/upgrades/UpgradeButton.h"

#include "engine/async/Tween.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "game/foundation/Utilities.h"
#include "game/meta/shop/skins/ShopItemsPreviewManager.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/sdk/TolvexBrume.h"
#include "game/services/AdsController.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(UpgradeButton, upgradeType, popup, statsBKG, statsBKGMax, maxImage, greenArrow, standartFree, goldenFree,
       trueFree, button, levelText, currentInfoText, afterInfoText, priceText)
METHODS(UpgradeButton, Upgrade)
FIELDS(UpgradePolish, damageEffect, glideEffect, passiveIncomeEffect)

void UpgradeButton::OnCreate() {
    // The subscriptions outlive a disabled state, so each handler is wrapped to do nothing while
    // the button is off. What it missed is made up by the next CheckFlow, as the state is computed
    // from stored values and not from the events.
    const auto whileEnabled = [this](auto then) {
        return [this, then](auto... told) {
            if (IsActiveAndEnabled()) then(told...);
        };
    };
    EventBus::OnUpgradeSucces.AddOwned(this, whileEnabled([this](Ref<UpgradeButton> sender) { FlowLogic(sender); }));
    EventBus::OnDisableStandartFreeButton.AddOwned(this, whileEnabled([this] { ClearFree(standartFree); }));
    EventBus::OnMoneyEarned.AddOwned(this, whileEnabled([this] { CheckFlow(); }));
    EventBus::OnMainMenuShow.AddOwned(this, whileEnabled([this] { CheckFlow(); }));
    TolvexBrume::SubscribeOnRewardedVideoLoaded(button.Get(), &Selectable::SetInteractable);
}

void UpgradeButton::OnStart() {
    Utilities::Invoke(
        *this, [this] { CheckFlow(); }, 0.1f);
}

// The level is read from the preferences at each call, so a call after UpgradeSucces has stored a
// level already gives the next price.
ButtonInfos UpgradeButton::Info() const {
    return UpgradeManager::Instance()->GetButtonInfo(upgradeType, UpgradeManager::StoredLevel(upgradeType));
}

// One flag for each type, for example "GoldenFreeGlide".
std::string UpgradeButton::GoldenFreeKey() const { return "GoldenFree" + std::string(EnumName(upgradeType)); }

// The order of the cases matters. A price of 0 wins over everything, then a last or affordable
// level drops the badges. Only a button that is short of coins can offer a video, and only if it
// was just upgraded or already holds the stored offer. With 50 coins and a price of 80, the button
// just pressed turns free while the others show their greyed price.
void UpgradeButton::FlowLogic(Ref<UpgradeButton> sender) {
    const ButtonInfos info = Info();
    if (info.price == 0) {
        Preferences::SetInt(GoldenFreeKey(), 1);
        SetFree(goldenFree);
    } else if (info.IsLastLevel() || int(DataManager::GetCoins()) >= info.price) {
        // The stored offer is left alone here, so the video comes back if the coins later fall
        // below the price again.
        for (const Part& badge : {standartFree, goldenFree, trueFree}) ClearFree(badge);
    } else if (sender.Get() == this || UpgradeManager::GetCurrentStandartFree() == upgradeType) {
        OfferForVideo(standartFree);
    } else {
        ClearFree(standartFree);
    }
    SetUI(info);
}

void UpgradeButton::SetTrueFree() { OfferForVideo(trueFree); }

void UpgradeButton::OfferForVideo(const Part& badge) {
    // Raised before SetFree, because this button listens too: the other way round its own handler
    // would reset the free state just set. It also takes the offer from the button that had it, so
    // that one offer stands at a time.
    EventBus::OnDisableStandartFreeButton.Raise();
    UpgradeManager::SaveStandartFree(upgradeType);
    SetFree(badge);
}

void UpgradeButton::SetFree(const Part& badge) {
    isFreeButton = true;
    priceText->SetText("FREE");
    ShowPart(greenArrow, true);
    for (const Part& one : {standartFree, goldenFree, trueFree}) ShowPart(one, one == badge);
    // A free state can be pressed only while a video is ready. UpgradeManager's check each second
    // brings this up to date.
    button->SetInteractable(TolvexBrume::IsRewardedVideoAvailable());
}

void UpgradeButton::ClearFree(const Part& badge) {
    const ButtonInfos info = Info();
    // With a price of 100, 120 coins light the arrow and the button, while 99 leave the price
    // greyed.
    const bool isAffordable = !info.IsLastLevel() && int(DataManager::GetCoins()) >= info.price;
    isFreeButton = false;
    ShowPart(badge, false);
    ShowPart(greenArrow, isAffordable);
    priceText->SetText(std::to_string(info.price));
    button->SetInteractable(isAffordable);
}

void UpgradeButton::SetUI(const ButtonInfos& info) {
    const auto countTo = [this](Ref<Label> label, int value) {
        constexpr float Duration = 0.3f;
        // Counts from the number the label shows now, so 10 to 14 passes 11, 12 and 13. Text that
        // is no number, such as the "-" of a last level, counts from 0.
        Tween(float(std::atoi(label->Text().c_str())), float(value), Duration,
              [label](float shown) { label->SetText(std::to_string(int(shown))); })
            .Link(*this)
            .Start();
    };
    // While the button is free the text has to stay "FREE", which SetFree wrote.
    if (!isFreeButton) priceText->SetText(std::to_string(info.price));
    levelText->SetText("LVL" + std::to_string(info.level));
    countTo(currentInfoText, info.currentInfo);
    if (!info.IsLastLevel()) return countTo(afterInfoText, info.afterInfo);
    afterInfoText->SetText("-");
    SetButtonMax(info.currentInfo);
}

void UpgradeButton::SetButtonMax(int value) {
    // Indexed by the value of UpgradeType, so the order must follow the enum. Null and Speed lie
    // beyond the array and leave the caption as it is.
    constexpr const char* Captions[] = {"Meters", "Damage", "Coin/Damage"};
    if (size_t(upgradeType) < std::size(Captions))
        statsBKGMax->Child(0)->GetComponent<Label>()->SetText(Captions[size_t(upgradeType)]);
    statsBKGMax->Child(1)->GetComponent<Label>()->SetText(std::to_string(value));
    button->SetInteractable(false);
    ShowPart(button, false);
    for (const Part& part : {statsBKG, greenArrow}) ShowPart(part, false);
    for (const Part& part : {statsBKGMax, maxImage}) ShowPart(part, true);
}

void UpgradeButton::Upgrade() {
    // Counted under the name of the scene object, so renaming the object starts the count again,
    // and two buttons with one name share it.
    const std::string pressesKey = "TOTALUPGRADES" + Owner().Name();
    const int presses = Preferences::GetInt(pressesKey);
    Preferences::SetInt(pressesKey, presses + 1);
    const bool isOffered =
        UpgradeManager::GetCurrentStandartFree() == upgradeType || Preferences::GetInt(GoldenFreeKey()) == 1;
    // presses is the count before this press: at 0 both the video and the payment are skipped. The
    // stored flags can outlast the state on show, so isFreeButton must agree with them.
    if (presses >= 1 && isFreeButton && isOffered) {
        AdsController::Instance()->ShowRewarded(
            [self = Ref<UpgradeButton>(this)](bool success) {
                // The video may end after the button is gone, hence the test of self. Without
                // success neither level nor coins change.
                if (success && self) self->UpgradeSucces();
            },
            "upgrade_rv");
        return;
    }
    HapticManager::Apply(HapticEvent::ButtonUI);
    if (presses >= 1) {
        // Coins may have changed since the last refresh, so they are compared again. The payment
        // must come before UpgradeSucces, which raises the level and with it the price that Info
        // returns.
        if (int(DataManager::GetCoins()) < Info().price) return;
        DataManager::AddCoins(-Info().price);
    }
    UpgradeSucces();
}

void UpgradeButton::UpgradeSucces() {
    using Kind = UpgradeManager::UpgradeType;
    const std::string name(EnumName(upgradeType));
    const int level = UpgradeManager::StoredLevel(upgradeType) + 1;
    SoundEffect::PlayUpgrade();
    Preferences::SetInt(name, level);
    if (upgradeType == Kind::Glide) UpgradePolishEvent::OnGlideUpgrade.Raise();
    if (upgradeType == Kind::Damage) UpgradePolishEvent::OnDamageUpgrade.Raise();
    if (upgradeType == Kind::PassiveIncome) UpgradePolishEvent::OnPassiveIncomeUpgrade.Raise();
    TolvexBrume::TrackCustomEventWithContext(name + "UpgradeLevel", Json::Object({{name, level}}));
    EventBus::OnUpgradeSucces.Raise(this);
    UpgradeManager::Instance()->CloseTutorialForAutoShop();
}

void UpgradePolish::OnCreate() {
    UpgradePolishEvent::OnDamageUpgrade.AddOwned(this, [this] { Play(damageEffect); });
    UpgradePolishEvent::OnGlideUpgrade.AddOwned(this, [this] { Play(glideEffect); });
    UpgradePolishEvent::OnPassiveIncomeUpgrade.AddOwned(this, [this] { Play(passiveIncomeEffect); });
}

// Places the effect two units above the previewed figure, or at the origin if there is none. All
// three are stopped first, so a second upgrade restarts its effect and does not run beside
// another.
void UpgradePolish::Play(const Ref<ParticleSystem>& effect) {
    if (!effect || !IsActiveAndEnabled()) return;
    const Ref<ShopItemsPreviewManager> preview = ShopItemsPreviewManager::Registered();
    const Ref<SceneObject> figure = preview ? preview->CurrentCharacter() : nullptr;
    effect->Owner().SetPosition(figure ? figure->Position() + Vector3(0, 2, 0) : Vector3());
    for (const Ref<ParticleSystem>& one : {damageEffect, glideEffect, passiveIncomeEffect})
        if (one) one->Stop();
    effect->Play();
}

}  // namespace flumeway
