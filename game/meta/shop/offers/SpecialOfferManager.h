// The special offer: coins and gems at a discount, where there are no bundles. Every few races the main menu prompts
// for it; that begins some hours in which it stands in the shop too.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/meta/shop/offers/OfferPrompt.h"

namespace flumeway {

class SpecialOfferView;
struct SpecialOffer;

class SpecialOfferManager : public SingletonMB<SpecialOfferManager> {
    COMPONENT_TYPE(SpecialOfferManager, SingletonMB<SpecialOfferManager>)
public:
    static const SpecialOffer& Record();
    static bool IsAvailable();
    // Buys it, with the show on this card. False: another purchase runs.
    static bool TryBuy(engine::Ref<SpecialOfferView> card, std::function<void(bool wasSuccessful)> onResult = nullptr);

    void CheckSpecialOfferVisibility();

protected:
    void OnStart() override;

private:
    engine::Ref<SpecialOfferView> specialOfferView;  // the shop's
};

class SpecialOfferPromptManager : public SingletonMB<SpecialOfferPromptManager> {
    COMPONENT_TYPE(SpecialOfferPromptManager, SingletonMB<SpecialOfferPromptManager>)
public:
    engine::Event<> OnCountdownStarted, OnCountDownEnded;

    static bool IsArmedAt(int raceIndex);
    void TryShowPrompt();                // at its turn
    void CheckSpecialOfferVisibility();  // of the prompt's card
    bool IsCountdownInProgress() const { return GetCountdownTimeSpan().ticks >= 0; }
    engine::TimeSpan GetCountdownTimeSpan() const;
    std::string GetCountdownFormattedString() const;  // "07:59:59"
    void TryBuy(engine::Ref<SpecialOfferView> card);

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void OnReadyToRace();
    void StartCountdown();
    void OnScreenOpened(engine::Ref<UIScreen> screen);
    void WatchCountdown();

    PromptWindow window{"SPECIAL_OFFER_PROMPT_DATE_TIME"};
    std::optional<engine::DateTime> windowEnd;  // local; while it is watched
    bool mustShow = false;
};

class SpecialOfferPromptPopup : public OfferPromptPopup {
    COMPONENT_TYPE(SpecialOfferPromptPopup, OfferPromptPopup)
public:
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void OnBuyButtonClick();

    engine::Ref<SpecialOfferView> specialOfferView;
};

}  // namespace flumeway
