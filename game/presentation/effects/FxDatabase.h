// The effects that the effects manager keeps ready by kind.
#pragma once

#include "engine/data/DataAsset.h"
#include "game/presentation/effects/FxObject.h"

namespace flumeway {

enum class FxEnum { None = 0, FxPoolJump = 1, FxLose = 2, FxCharacterStars = 3, FxWinFireworks = 4 };
ENUM_NAMES(FxEnum, None, FxPoolJump, FxLose, FxCharacterStars, FxWinFireworks)

struct FxObjectItem {
    FxEnum type = FxEnum::None;
    std::string id;
    engine::Ref<FxObject> fxPrefab;
    static const engine::FieldTable& Fields();
};

class FxDatabase : public engine::DataAsset {
    OBJECT_TYPE(FxDatabase, engine::DataAsset)

public:
    std::vector<FxObjectItem> fxList;

    void ValidateDatabase() const;  // reports items that share kind and name
    void Sort();                    // by kind
    engine::Ref<FxObject> GetPoolFxPrefab(FxEnum type,
                                          engine::Ref<FxObject> fallback = nullptr) const;  // the first of its kind

protected:
    void OnLoaded() override { ValidateDatabase(); }
};

}  // namespace flumeway
