#include "game/features/powertiers/cards/PowerCardTexts.h"

#include "engine/core/FormatCulture.h"
#include "engine/core/Maths.h"
#include "game/features/powertiers/PowerTiersText.h"

namespace flumeway {

namespace {

struct EffectText {
    std::string_view title, description;
    PowerCardValueKind kind;
};

const EffectText* TextOfEffect(PowerCardEffect effect) {
    using enum PowerCardValueKind;
    // A row is found by the effect's number, so the rows must follow the order of PowerCardEffect.
    // Kind None goes with descriptions that have no {0}.
    static constexpr EffectText Texts[PowerCardEffects::PresentedCount] = {
        {"Coin Charger", "+{0}% tier charge per coin", TierShare},
        {"Slow Burn", "+{0}% tier charge every second", TierShare},
        {"Sky Charger", "+{0}% tier charge per second in the air", TierShare},
        {"Knockout Charger", "+{0}% tier charge per knock-out", TierShare},
        {"Long Bite", "The Shark lasts +{0}s", Seconds},
        {"Feeding Frenzy", "+{0}s of Shark per opponent eaten", Seconds},
        {"Speedy Shark", "Shark speed +{0}%", Share},
        {"Great White", "Shark size +{0}%", Share},
        {"Afterglow", "Keep {0}% tier charge after the Shark", TierShare},
        {"Head Start", "Start races with {0}% tier charge", TierShare},
        {"Turbo", "Tier 1 speed +{0}%", TierBonusShare},
        {"Booster Fuel", "Boosts +{0}% stronger from tier 1", Share},
        {"Coin Magnet", "Pull coins from {0} m away from tier 1", Meters},
        {"Slipstream", "Tier 2 speed +{0}%", TierBonusShare},
        {"Momentum", "+{0}% tier charge per second on the slide from tier 2", TierShare},
        {"Tailwind", "Fly +{0}% faster from tier 2", Share},
        {"Bulldozer", "Win every side bump from tier 2", None},
        {"Speed Up", "Go faster when the power bar is 1/3 full", None},
        {"Flying Speed Up", "Fly faster when the power bar is 2/3 full", None},
    };
    // The cast turns a negative number into a huge one, so a single comparison refuses both ends.
    return size_t(effect) < std::size(Texts) ? &Texts[size_t(effect)] : nullptr;
}

}  // namespace

std::string PowerCardTexts::GetTitleLocKey(PowerCardEffect effect) {
    return engine::Format("{0}{1}_title", LocKeyPrefix, engine::EnumName(effect));
}

std::string PowerCardTexts::GetDescriptionLocKey(PowerCardEffect effect) {
    return engine::Format("{0}{1}_desc", LocKeyPrefix, engine::EnumName(effect));
}

std::string PowerCardTexts::GetTitle(PowerCardEffect effect) {
    const EffectText* const text = TextOfEffect(effect);
    return text ? std::string(text->title) : std::to_string(int(effect));
}

std::string_view PowerCardTexts::GetDescriptionFormat(PowerCardEffect effect) {
    const EffectText* const text = TextOfEffect(effect);
    // With this pattern an unknown effect shows its bare value.
    return text ? text->description : "{0}";
}

PowerCardValueKind PowerCardTexts::GetValueKind(PowerCardEffect effect) {
    const EffectText* const text = TextOfEffect(effect);
    return text ? text->kind : PowerCardValueKind::TierShare;
}

std::string PowerCardTextFormatter::FormatValue(PowerCardValueKind kind, float value, float tierBonus) {
    switch (kind) {
        case PowerCardValueKind::TierShare:
        case PowerCardValueKind::Share: return FormatNumber(value * PercentScale);
        // At most one decimal, and none for whole numbers: 0.3 stays "0.3" and 2 becomes "2", with
        // the separator of the current culture.
        case PowerCardValueKind::Seconds: return engine::FormatFor(engine::Culture::Current(), "{0:0.#}", value);
        case PowerCardValueKind::TierBonusShare:
            // Shown as a share of the tier's own bonus: 0.075 on a bonus of 0.25 is 0.3 of it.
            // Without a positive bonus the bare value is shown, which also avoids dividing by 0.
            return FormatNumber(tierBonus > 0 ? value / tierBonus * PercentScale : value);
        case PowerCardValueKind::Meters: return FormatNumber(value);
        default: return {};
    }
}

std::string PowerCardTextFormatter::FormatNumber(float number) {
    // Rounds to tenths before formatting: 4.47 becomes 44.7, then 45, then 4.5.
    return engine::FormatFor(engine::Culture::Current(), "{0:0.#}", engine::Round(number * 10) / 10);
}

std::string PowerCardTextFormatter::FormatDescription(std::string_view format, PowerCardValueKind kind, float value,
                                                      float tierBonus) {
    // A pattern that fails the check is shown as it stands, placeholders included, and is never
    // handed to Format.
    return PowerTiersText::IsWellFormed(format, 1) ? engine::Format(format, FormatValue(kind, value, tierBonus))
                                                   : std::string(format);
}

}  // namespace flumeway
