// One card of the collection.
#pragma once

#include "engine/data/DataAsset.h"

namespace flumeway {

enum class CardType;

class CardData : public engine::DataAsset {
    OBJECT_TYPE(CardData, engine::DataAsset)

public:
    CardType Type() const;
    std::string Id() const;
};

}  // namespace flumeway
