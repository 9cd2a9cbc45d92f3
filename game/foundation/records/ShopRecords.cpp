/*
 * Lists the members of the shop's records and of its reminders for their field tables, and holds
 * no logic of its own. The defaults and the few level checks are in the header, so a change of a
 * starting value needs no change here, but a new, renamed or removed member does.
 */
#include "game/foundation/records/ShopRecords.h"

namespace flumeway {

// This record has neither IsEnabled nor FirstTimeAppearance to list; its only level setting is
// UiFirstTimeAppearance. ChestRoomRemoteConfig below lacks the switch too, but does have a
// FirstTimeAppearance. Copying the usual first two names into either list would name members that
// the struct does not declare.
FIELDS(IAPShopRemoteConfig, SmallCardPacksQuantity, MediumCardPacksQuantity, LargeCardPacksQuantity,
       SmallCardPacksPrice, MediumCardPacksPrice, LargeCardPacksPrice, CommonCardPacksPrice, RareCardPacksPrice,
       EpicCardPacksPrice, DealGemsQuantity, SmallGemsQuantity, MediumGemsQuantity, LargeGemsQuantity,
       ExtraLargeGemsQuantity, SmallCoinsBundleQuantity, DealCoinsQuantity, SmallCoinsQuantity, MediumCoinsQuantity,
       LargeCoinsQuantity, ExtraLargeCoinsQuantity, SmallCoinsPrice, MediumCoinsPrice, LargeCoinsPrice,
       ExtraLargeCoinsPrice, LootBoxEnabled, LootBoxIosDisabledCountries, LootBoxForRvEnabled, UiFirstTimeAppearance)
FIELDS(SpecialOffer, IsEnabled, FirstTimeAppearance, DiscountPercent, CoinsQuantity, GemsQuantity, CardPackID,
       CardsQuantity, PromptEnabled, PromptTimeWindowDurationInHours, PromptFirstTimeAppearance,
       PromptIntervalAppearance)
FIELDS(BundlesRemoteConfig, IsEnabled, FirstTimeAppearance, BundleSetIndex, PromptEnabled,
       PromptTimeWindowDurationInMinutes, PromptFirstTimeAppearance)
FIELDS(CardDealsRemoteConfig, IsEnabled, FirstTimeAppearance, CardCommonCurrencyType, CardCommonCost,
       CardRareCurrencyType, CardRareCost, CardEpicCurrencyType, CardEpicCost)
FIELDS(TiredOfAdsPopupRemoteConfig, IsEnabled, FirstTimeAppearance)
FIELDS(NoAdsOfferRemoteConfig, IsEnabled, FirstTimeAppearance)
FIELDS(BannerNoAdsRemoteConfig, IsEnabled, FirstTimeAppearance)
FIELDS(RVMeterRemoteConfig, IsEnabled, FirstTimeAppearance, MeterMoveTime, SkipDelay, DelayActiveUntilCup)
FIELDS(RewardBubbleConfig, IsEnabled, FirstTimeAppearance, AppearanceInterval, RewardGems)
FIELDS(ChestRoomRemoteConfig, ChestsConfigurationJson, FirstTimeAppearance, KeyInRaceInterval, UnlimitedKeysPerRace,
       ShowPopupInsideEliminationRace, OpenMultipleChestsAtTheSameTime)
FIELDS(LocalNotificationConfig, IsEnabled, FirstTimeAppearance, SchedulingFirstTimeAppearance,
       ShowPermissionOnFirstLaunch, Titles, Bodies, DelaysInMinutes)

}  // namespace flumeway
