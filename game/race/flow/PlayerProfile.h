// Who somebody is in a race: name, country, picture and looks.
#pragma once

#include "engine/data/DataAsset.h"

namespace flumeway {

class PlayerProfile : public engine::DataAsset {
    OBJECT_TYPE(PlayerProfile, engine::DataAsset)

public:
    std::string CharacterCardId() const;  // empty: none
};

}  // namespace flumeway
