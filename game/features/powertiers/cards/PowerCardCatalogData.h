// All levels with their cards, and what a player's learned cards add up to. Small enough for plain searches.
#pragma once

#include "game/features/powertiers/cards/PowerCard.h"

#include <array>
#include <optional>

namespace flumeway {

using LearnedCardIds = std::vector<std::string>;  // in the order of their purchase

struct PowerCardCatalogData {
    std::vector<PowerCardLevel> levels;
    std::vector<PowerEffectCap> caps;

    int LevelCount() const { return int(levels.size()); }
    const PowerCardLevel* GetLevel(int level) const;  // null where there is none
    bool TryGetCap(PowerCardEffect effect, float& max) const;
    std::optional<PowerCard> FindCard(std::string_view id) const;  // also reused cards, and those that unlock a tier
    static const engine::FieldTable& Fields();
};

class PowerStats {
public:
    static const PowerStats None;
    static PowerStats Compute(const LearnedCardIds& learned, const PowerCardCatalogData& catalog);

    float Get(PowerCardEffect effect) const { return PowerCardEffects::IsDefined(effect) ? totals[size_t(effect)] : 0; }
    bool Has(PowerCardEffect effect) const { return Get(effect) > 0; }

private:
    std::array<float, PowerCardEffects::Count> totals{};
};

// On levels that cost only coins, a card that was passed over comes back.
struct PowerCardReuse {
    static constexpr std::string_view IdSuffix = "_reused";

    static bool IsCoinsOnlyLevel(const PowerCardLevel& level);
    static bool IsReusedId(std::string_view id) { return id.ends_with(IdSuffix); }
    static std::string GetReusedId(std::string_view id) { return std::string(id).append(IdSuffix); }
    static std::string_view GetOriginalId(std::string_view id);
    static PowerCard AsCoins(const PowerCard& card, const PowerCardLevel& origin);  // worth what coins bought there
    static bool TryPick(const PowerCardCatalogData& catalog, const LearnedCardIds& learned,
                        const PowerCardLevel& offered, PowerCard& card, int& originLevel);
};

}  // namespace flumeway
