#include "game/meta/cards/CardData.h"

#include "engine/core/Log.h"
#include "game/meta/cards/CardManager.h"

namespace flumeway {

FIELDS(CardData)

CardType CardData::Type() const {
    NOT_BUILT_YET();
    return CardType::Character;
}
std::string CardData::Id() const {
    NOT_BUILT_YET();
    return {};
}

}  // namespace flumeway
