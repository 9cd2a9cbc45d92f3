#include "game/meta/shop/offers/BundleData.h"

#include "game/meta/cards/CardRewards.h"
#include "game/meta/cards/packs/CardPack.h"
#include "game/meta/shop/economy/OwedRewards.h"

namespace flumeway {

using namespace engine;

FIELDS(BundleItemData, type, amount)
FIELDS(BundleData, id, overwrittenTitle, size, isPopular, discountPercent, showDiscountBadge, bundleItemDatas)
FIELDS(BundleSet, bundleDatas)

std::vector<CardRarity> BundleItemData::Packs() const {
    constexpr std::pair<BundleItemType, CardRarity> Kinds[] = {{BundleItemType::CommonCardPack, CardRarity::Common},
                                                               {BundleItemType::RareCardPack, CardRarity::Rare},
                                                               {BundleItemType::EpicCardPack, CardRarity::Epic}};
    constexpr int AllPacks = 8 | 16 | 32;
    std::vector<CardRarity> packs;
    if (int(type) & ~AllPacks) return packs;
    for (const auto& [kind, rarity] : Kinds)
        if (int(type) & int(kind)) packs.insert(packs.end(), size_t(std::max(0, amount)), rarity);
    return packs;
}

std::vector<int> BundleData::Owe() const {
    std::vector<int> entries;
    for (const BundleItemData& item : bundleItemDatas) {
        const CurrencyType currency = item.type == BundleItemType::Coins ? CurrencyType::Coins : CurrencyType::Gems;
        if (item.IsCurrency())
            entries.push_back(OwedRewards::Owe(currency, std::max(0, item.amount), TransactionPlacement::shop_bundle));
        for (const CardRarity rarity : item.Packs())
            entries.push_back(CardRewards::OwePack(rarity, ScreenPlacement::bundle));
    }
    return entries;
}

}  // namespace flumeway
