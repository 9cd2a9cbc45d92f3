#include "game/meta/shop/economy/OwedRewards.h"

#include "engine/data/Preferences.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/meta/shop/economy/CurrencyManager.h"

namespace flumeway {

using namespace engine;

struct Ledger {
    int lastEntry = 0;
    std::vector<OwedReward> owed;
    static const FieldTable& Fields();
};
FIELDS(OwedReward, kind, id, amount, placement, entry)
FIELDS(Ledger, lastEntry, owed)

namespace {

constexpr std::string_view Key = "OwedRewards";

Static<std::map<std::string, OwedRewards::Give, std::less<>>> kinds;

Ledger Read() {
    Ledger ledger;
    const std::string text = Preferences::GetText(Key);
    if (text.empty()) return ledger;
    try {
        OverwriteFromJson(ledger, text, Key);
    } catch (const JsonError& error) { Log::Error("The rewards that are owed cannot be read: {0}", error.what()); }
    return ledger;
}
void Write(const Ledger& ledger) {
    Preferences::SetText(Key, ToJsonText(ledger));
    PlayerPrefsFlush::RequestFlush();
}

bool GiveCurrency(CurrencyType type, const OwedReward& reward, OwedRewards::Origin origin) {
    const Ref<CurrencyManager> currencies = CurrencyManager::Registered();
    if (!currencies) return false;
    const auto placement = EnumValue<TransactionPlacement>(reward.placement).value_or(TransactionPlacement::Null);
    currencies->AddBalance(type, reward.amount, placement, origin);
    return true;
}

bool GiveReward(const OwedReward& reward, OwedRewards::Origin origin) {
    if (const auto type = EnumValue<CurrencyType>(reward.kind)) return GiveCurrency(*type, reward, origin);
    const auto kind = kinds->find(reward.kind);
    if (kind != kinds->end()) return kind->second(reward, origin);
    Log::Warning("Nobody can give the {0} that is owed to the player", reward.kind);
    return false;
}

}  // namespace

void OwedRewards::AddKind(std::string kind, Give give) { kinds->insert_or_assign(std::move(kind), std::move(give)); }

int OwedRewards::Owe(OwedReward reward) {
    Ledger ledger = Read();
    const bool isSound = ledger.lastEntry >= 0 && ledger.lastEntry < std::numeric_limits<int>::max();
    reward.entry = ledger.lastEntry = isSound ? ledger.lastEntry + 1 : 1;
    ledger.owed.push_back(std::move(reward));
    Write(ledger);
    return ledger.lastEntry;
}
int OwedRewards::Owe(CurrencyType type, int amount, TransactionPlacement placement) {
    return Owe({.kind = std::string(EnumName(type)), .amount = amount, .placement = std::string(EnumName(placement))});
}

bool OwedRewards::Credit(int entry, Origin origin) {
    Ledger ledger = Read();
    const auto found = std::ranges::find(ledger.owed, entry, &OwedReward::entry);
    if (found == ledger.owed.end()) return false;
    const OwedReward reward = *found;
    ledger.owed.erase(found);
    Write(ledger);        // first: whoever hears of the gain may ask for this entry again
    bool isGiven = true;  // also where somebody who heard of it failed, or it would be given again and again
    try {
        isGiven = GiveReward(reward, origin);
    } catch (...) { Log::CurrentException("giving what is owed"); }
    if (isGiven) return true;
    ledger = Read();
    ledger.owed.push_back(reward);
    Write(ledger);
    return false;
}

bool OwedRewards::Withdraw(int entry) {
    Ledger ledger = Read();
    if (!std::erase_if(ledger.owed, [entry](const OwedReward& reward) { return reward.entry == entry; })) return false;
    Write(ledger);
    return true;
}

void OwedRewards::CreditAll() {
    for (const OwedReward& reward : All()) Credit(reward.entry);
}
std::vector<OwedReward> OwedRewards::All() { return Read().owed; }

}  // namespace flumeway
