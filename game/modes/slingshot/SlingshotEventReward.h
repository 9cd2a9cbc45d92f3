// The calendar of the slingshot event, and the skin that its last pool gives. The current event is the one whose
// window is open now and whose skin the player does not own yet.
#pragma once

#include <optional>

#include "engine/core/DateTime.h"
#include "engine/core/Object.h"

namespace flumeway {

class CardData;
struct SlingshotEventRemoteConfig;

enum class SlingshotFinalPoolRewardType { None = 0, Earned = 1 };

struct SlingshotEventReward {
    using Config = SlingshotEventRemoteConfig;
    struct ActiveEvent {
        engine::DateTime StartUtc;
        engine::DateTime EndInclusiveUtc;  // the beginning of its last day
        std::string SkinId;
        std::string TitleTranslationKey;  // may be empty
    };

    // Of any record, at any time.
    static std::optional<ActiveEvent> TryGetActiveEvent(const Config& config, engine::DateTime utcNow);
    static bool IsWithinWindow(const Config& config, engine::DateTime utcNow);
    static bool CanActivate(const Config& config, engine::DateTime utcNow, bool rewardUnlocked);
    static bool IsRewardSkin(const Config& config, std::string_view skinId, engine::DateTime utcNow);

    // Of the current event.
    static std::optional<ActiveEvent> TryGetActiveEvent();
    static bool IsEventActive() { return TryGetActiveEvent().has_value(); }
    static bool IsRewardCard(const engine::Ref<CardData>& card);
    static SlingshotFinalPoolRewardType GetFinalPoolRewardType(std::string& skinId);
    static void GrantFinalPoolReward();

    // Of the open window, whoever owns its skin; empty without one.
    static std::string GetCurrentRewardSkinId();
    static std::string GetCurrentTitleTranslationKey();

    static bool IsEndOfEventPopupEnabled();

    static std::string GetPreviewDescription();
    static std::string GetTooltipText();  // until when it can be won
    static std::string FormatEndDate(engine::DateTime endInclusiveUtc, std::string_view languageCode);
    static std::string GetLocalizedOrFallback(std::string_view key, std::string_view fallback);
};

}  // namespace flumeway
