// Bundles as designers write them down: what a product of the store holds, and the rows in which the shop shows them.
#pragma once

#include "engine/data/DataAsset.h"
#include "game/meta/cards/CardSettings.h"

namespace flumeway {

enum class BundleItemType {
    Coins = 1,
    Gems = 2,
    Skipits = 4,
    CommonCardPack = 8,
    RareCardPack = 16,
    EpicCardPack = 32
};  // those of packs may be added up
ENUM_NAMES(BundleItemType, Coins, Gems, Skipits, CommonCardPack, RareCardPack, EpicCardPack)

enum class BundleSize { Small = 0, Medium = 1, Large = 2 };
ENUM_NAMES(BundleSize, Small, Medium, Large)

struct BundleItemData {
    BundleItemType type = BundleItemType::Coins;
    int amount = 0;  // below 0: not shown

    bool IsCurrency() const { return type == BundleItemType::Coins || type == BundleItemType::Gems; }
    std::vector<CardRarity> Packs() const;  // one for each pack, the common ones first
    static const engine::FieldTable& Fields();
};

class BundleData : public engine::DataAsset {
    OBJECT_TYPE(BundleData, engine::DataAsset)
public:
    std::string id = "bundle";     // of the store's product
    std::string overwrittenTitle;  // or its text's key; empty: a numbered one
    BundleSize size = BundleSize::Small;
    bool isPopular = false;
    float discountPercent = 0;
    bool showDiscountBadge = false;
    std::vector<BundleItemData> bundleItemDatas;

    bool isDiscounted() const { return discountPercent > 0; }
    // Writes all of it into OwedRewards: an entry for each currency and each pack, in order.
    std::vector<int> Owe() const;
};

class BundleSet : public engine::DataAsset {
    OBJECT_TYPE(BundleSet, engine::DataAsset)
public:
    std::vector<std::vector<engine::Ref<BundleData>>> bundleDatas;  // by row
};

}  // namespace flumeway
