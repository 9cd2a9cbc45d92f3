// What the shop offers, and what reminds the player of it.
#pragma once

#include "game/foundation/CurrencyType.h"
#include "game/foundation/Feature.h"

namespace flumeway {

struct IAPShopRemoteConfig : FeatureRecord<IAPShopRemoteConfig> {  // always on
    int SmallCardPacksQuantity = 6;
    int MediumCardPacksQuantity = 10;
    int LargeCardPacksQuantity = 15;
    int SmallCardPacksPrice = 30;  // prices are in gems
    int MediumCardPacksPrice = 60;
    int LargeCardPacksPrice = 100;
    int CommonCardPacksPrice = 20;
    int RareCardPacksPrice = 40;
    int EpicCardPacksPrice = 80;
    int DealGemsQuantity = 3;
    int SmallGemsQuantity = 50;
    int MediumGemsQuantity = 550;
    int LargeGemsQuantity = 1200;
    int ExtraLargeGemsQuantity = 3200;
    int SmallCoinsBundleQuantity = 3000;
    int DealCoinsQuantity = 250;
    int SmallCoinsQuantity = 500;
    int MediumCoinsQuantity = 1500;
    int LargeCoinsQuantity = 3500;
    int ExtraLargeCoinsQuantity = 8000;
    // Larger amounts are better value by default: 500 coins for 20 gems are 25 for a gem, then 30,
    // 35 and 40 for the next sizes. A change to one price or quantity can upset that order.
    int SmallCoinsPrice = 20;
    int MediumCoinsPrice = 50;
    int LargeCoinsPrice = 100;
    int ExtraLargeCoinsPrice = 200;
    bool LootBoxEnabled = false;
    std::vector<std::string> LootBoxIosDisabledCountries{"BR"};
    bool LootBoxForRvEnabled = true;
    int UiFirstTimeAppearance = 4;

    // The level itself counts: by default level 3 gives false and level 4 gives true.
    bool IsUiEnabled(int level) const { return level >= UiFirstTimeAppearance; }
    static const engine::FieldTable& Fields();
};

struct SpecialOffer : FeatureRecord<SpecialOffer> {
    bool IsEnabled = true;
    int FirstTimeAppearance = 18;
    int DiscountPercent = 65;
    // The contents repeat defaults of IAPShopRemoteConfig: 3500 coins are its large amount, 550
    // gems its medium one and 15 cards its large pack. They are separate fields, so a change there
    // does not reach this offer.
    int CoinsQuantity = 3500;
    int GemsQuantity = 550;
    std::string CardPackID = "largecardpacks";
    int CardsQuantity = 15;
    bool PromptEnabled = true;
    // Hours here, but minutes in BundlesRemoteConfig: 8 would be 480 there.
    int PromptTimeWindowDurationInHours = 8;
    // By default one above the offer's own FirstTimeAppearance of 18. The two are set apart from
    // each other, so moving one does not move the other.
    int PromptFirstTimeAppearance = 19;
    int PromptIntervalAppearance = 4;  // races
    static const engine::FieldTable& Fields();
};

struct BundlesRemoteConfig : FeatureRecord<BundlesRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    int BundleSetIndex = 0;
    bool PromptEnabled = true;
    int PromptTimeWindowDurationInMinutes = 10;
    int PromptFirstTimeAppearance = 8;

    // Returns the index as it was set, without a look at its range or at IsEnabled; both are left
    // to the caller.
    int GetCurrentBundleSetIndex() const { return BundleSetIndex; }
    static const engine::FieldTable& Fields();
};

struct CardDealsRemoteConfig : FeatureRecord<CardDealsRemoteConfig> {
    bool IsEnabled = true;
    int FirstTimeAppearance = 0;
    // Each cost is a bare number that has its meaning only with the currency beside it, so change
    // the two together: 15 means 15 gems here.
    CurrencyType CardCommonCurrencyType = CurrencyType::Gems;
    int CardCommonCost = 15;
    CurrencyType CardRareCurrencyType = CurrencyType::Gems;
    int CardRareCost = 30;
    CurrencyType CardEpicCurrencyType = CurrencyType::Gems;
    int CardEpicCost = 80;
    static const engine::FieldTable& Fields();
};

// This record and the next two hold only a switch and a first appearance. As separate types they
// can be turned on one without the other.
struct TiredOfAdsPopupRemoteConfig : FeatureRecord<TiredOfAdsPopupRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    static const engine::FieldTable& Fields();
};

struct NoAdsOfferRemoteConfig : FeatureRecord<NoAdsOfferRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    static const engine::FieldTable& Fields();
};

struct BannerNoAdsRemoteConfig : FeatureRecord<BannerNoAdsRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    static const engine::FieldTable& Fields();
};

struct RVMeterRemoteConfig : FeatureRecord<RVMeterRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 1;
    float MeterMoveTime = 1.5f;  // seconds from edge to edge
    float SkipDelay = 0;
    int DelayActiveUntilCup = 0;
    static const engine::FieldTable& Fields();
};

struct RewardBubbleConfig : FeatureRecord<RewardBubbleConfig> {
    bool IsEnabled = true;
    int FirstTimeAppearance = 8;
    int AppearanceInterval = 2;  // levels
    int RewardGems = 10;
    static const engine::FieldTable& Fields();
};

struct ChestRoomRemoteConfig : FeatureRecord<ChestRoomRemoteConfig> {  // always enabled
    std::string ChestsConfigurationJson;                               // over the prizes' data asset
    int FirstTimeAppearance = 8;
    // A whole number, so the keys' spacing cannot be set to a fraction.
    int KeyInRaceInterval = 1;
    bool UnlimitedKeysPerRace = false;
    bool ShowPopupInsideEliminationRace = false;
    bool OpenMultipleChestsAtTheSameTime = false;
    static const engine::FieldTable& Fields();
};

struct LocalNotificationConfig : FeatureRecord<LocalNotificationConfig> {
    bool IsEnabled = true;
    int FirstTimeAppearance = 0;
    int SchedulingFirstTimeAppearance = 4;
    bool ShowPermissionOnFirstLaunch = false;
    std::vector<std::string> Titles{"Free Gems available! 🤑"};  // as many notifications as titles
    std::vector<std::string> Bodies{"Claim your Free Gems and Coins before they are gone! 💎💰"};
    // One, two and three days in minutes. The list may be longer than Titles, as it is by default
    // with three delays for one title; a further title also wants its own text in Bodies.
    std::vector<int> DelaysInMinutes{1440, 2880, 4320};

    // Uses its own threshold and not FirstTimeAppearance: by default level 3 gives false and level
    // 4 gives true, though FirstTimeAppearance is 0. With IsEnabled off, no level is enough.
    bool IsSchedulingEnabled(int currentLevel) const {
        return IsEnabled && currentLevel >= SchedulingFirstTimeAppearance;
    }
    static const engine::FieldTable& Fields();
};

}  // namespace flumeway
