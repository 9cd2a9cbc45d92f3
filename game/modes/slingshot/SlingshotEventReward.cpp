#include "game/modes/slingshot/SlingshotEventReward.h"

#include <algorithm>

#include "engine/core/FormatCulture.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/SlingshotRecords.h"
#include "game/foundation/texts/Localization.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/missions/MissionsGenericParams.h"
#include "game/meta/missions/skins/SkinMissionsService.h"

namespace flumeway {

using namespace engine;

namespace {

using ActiveEvent = SlingshotEventReward::ActiveEvent;

std::optional<ActiveEvent> TryGetActiveSlot(std::string_view first, std::string_view last, std::string_view skinId,
                                            std::string_view titleKey, DateTime now) {
    constexpr std::string_view DateFormat = "dd/MM/yyyy";
    const std::optional<DateTime> start = DateTime::ParseExact(PlainText::Trim(first), DateFormat);
    const std::optional<DateTime> end = DateTime::ParseExact(PlainText::Trim(last), DateFormat);
    if (PlainText::Trim(skinId).empty() || !start || !end || now < *start || now.Date() > *end) return std::nullopt;
    return ActiveEvent{DateTime(start->ticks, DateTime::Kind::Utc), DateTime(end->ticks, DateTime::Kind::Utc),
                       std::string(PlainText::Trim(skinId)), std::string(PlainText::Trim(titleKey))};
}

std::optional<ActiveEvent> OpenWindow() {
    if (!FeatureManager::IsOn(&FeatureConfiguration::SlingshotEventConfig) ||
        !MissionsGenericParams::IsSlingshotEndgameEnabled())
        return std::nullopt;
    return SlingshotEventReward::TryGetActiveEvent(FeatureManager::Configuration().SlingshotEventConfig.Config(),
                                                   DateTime::UtcNow());
}

Ref<CardData> SkinCard(std::string_view id) {
    if (const Ref<CardManager> cards = CardManager::Registered())
        for (const Ref<CardData>& card : cards->ItemCards())
            if (card->Id() == id) return card;
    return nullptr;
}

const Culture& GetMonthCulture(std::string_view languageCode) {
    constexpr std::string_view Known[] = {"ES-MX", "TH", "KO", "ES", "TR", "PT-BR", "DE", "AR",    "PT",   "NL",
                                          "JA",    "ID", "IT", "RU", "FR", "HE",    "UK", "ZH-TW", "ZH-CN"};
    const bool isKnown = std::ranges::find(Known, languageCode) != std::end(Known);
    const Culture* const culture = isKnown ? Culture::Find(languageCode) : nullptr;
    return culture ? *culture : *Culture::Find("en");
}

}  // namespace

std::optional<ActiveEvent> SlingshotEventReward::TryGetActiveEvent(const Config& config, DateTime utcNow) {
    const DateTime now = utcNow.kind == DateTime::Kind::Local ? utcNow.ToUtc() : utcNow;
    if (auto first =
            TryGetActiveSlot(config.StartDate, config.EndDate, config.RewardSkinId, config.TitleTranslationKey, now))
        return first;
    return TryGetActiveSlot(config.StartDate2, config.EndDate2, config.RewardSkinId2, config.Title2TranslationKey, now);
}

bool SlingshotEventReward::IsWithinWindow(const Config& config, DateTime utcNow) {
    return TryGetActiveEvent(config, utcNow).has_value();
}

bool SlingshotEventReward::CanActivate(const Config& config, DateTime utcNow, bool rewardUnlocked) {
    return !rewardUnlocked && config.IsEnabled && IsWithinWindow(config, utcNow);
}

bool SlingshotEventReward::IsRewardSkin(const Config& config, std::string_view skinId, DateTime utcNow) {
    return CanActivate(config, utcNow, false) &&
           PlainText::EqualsIgnoringCase(TryGetActiveEvent(config, utcNow)->SkinId, PlainText::Trim(skinId));
}

std::optional<ActiveEvent> SlingshotEventReward::TryGetActiveEvent() {
    const std::optional<ActiveEvent> window = OpenWindow();
    const Ref<CardData> card = window ? SkinCard(window->SkinId) : nullptr;
    return card && card->IsUnlocked() ? std::nullopt : window;
}

bool SlingshotEventReward::IsRewardCard(const Ref<CardData>& card) {
    const std::optional<ActiveEvent> event = card ? TryGetActiveEvent() : std::nullopt;
    return event && PlainText::EqualsIgnoringCase(event->SkinId, PlainText::Trim(card->Id()));
}

SlingshotFinalPoolRewardType SlingshotEventReward::GetFinalPoolRewardType(std::string& skinId) {
    const std::optional<ActiveEvent> event = TryGetActiveEvent();
    skinId = event ? event->SkinId : "";
    return event ? SlingshotFinalPoolRewardType::Earned : SlingshotFinalPoolRewardType::None;
}

void SlingshotEventReward::GrantFinalPoolReward() {
    constexpr std::string_view RewardPlacement = "slingshot_event";
    const std::optional<ActiveEvent> event = TryGetActiveEvent();
    if (!event) return;
    if (SkinMissionsService::IsSkinMissionsActive()) SkinMissionsRewardService::QueueCardReward(event->SkinId);
    else if (SkinCard(event->SkinId)) CardManager::Instance()->AddCardCount(event->SkinId, 1, RewardPlacement);
}

std::string SlingshotEventReward::GetCurrentRewardSkinId() { return OpenWindow().value_or(ActiveEvent()).SkinId; }

std::string SlingshotEventReward::GetCurrentTitleTranslationKey() {
    return OpenWindow().value_or(ActiveEvent()).TitleTranslationKey;
}

bool SlingshotEventReward::IsEndOfEventPopupEnabled() {
    return FeatureManager::HasConfiguration() &&
           FeatureManager::Configuration().SlingshotEventConfig.Config().ShowEndOfEventPopup;
}

std::string SlingshotEventReward::GetPreviewDescription() {
    return GetLocalizedOrFallback("win_slingshot_event", "Win the Slingshot event");
}

std::string SlingshotEventReward::GetTooltipText() {
    const std::string word = GetLocalizedOrFallback("until_word", "Until");
    const std::optional<ActiveEvent> event = TryGetActiveEvent();
    return event ? Format("{0} {1}", word, FormatEndDate(event->EndInclusiveUtc, Localization::LanguageCode())) : word;
}

std::string SlingshotEventReward::FormatEndDate(DateTime endInclusiveUtc, std::string_view languageCode) {
    const Culture& culture = GetMonthCulture(languageCode);
    return Format("{0} {1}", culture.ToUpper(culture.MonthName(endInclusiveUtc.Month())), endInclusiveUtc.Day());
}

std::string SlingshotEventReward::GetLocalizedOrFallback(std::string_view key, std::string_view fallback) {
    const std::string text = Localization::KeyExist(key) ? Localization::GetTranslation(key) : "";
    return std::string(PlainText::Trim(text).empty() ? fallback : PlainText::Trim(text));
}

}  // namespace flumeway
