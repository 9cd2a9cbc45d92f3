// The catalogue that the game ships with, and how each effect is shown. The file needs no more than the icons: levels
// come from PowerCardRecipes, and texts from PowerCardTexts, unless it has its own.
#pragma once

#include "engine/data/DataAsset.h"
#include "engine/picture/Sprite.h"
#include "game/features/powertiers/cards/PowerCardCatalogData.h"
#include "game/features/powertiers/cards/PowerCardTexts.h"

namespace flumeway {

struct PowerCardPresentation {
    PowerCardEffect effect{};
    std::string titleLocKey;
    std::string titleFallback;
    std::string descriptionLocKey;
    std::string descriptionFallbackFormat;
    PowerCardValueKind valueKind{};
    engine::Ref<engine::Sprite> icon;
    static const engine::FieldTable& Fields();
};

class PowerCardCatalog : public engine::DataAsset {
    OBJECT_TYPE(PowerCardCatalog, engine::DataAsset)

public:
    PowerCardCatalogData data;
    std::vector<PowerCardPresentation> presentations;
    int generatorVersion = 0;  // of the recipes that made `data`
    std::string recipeHash;    // tells their tables apart

    const PowerCardPresentation* GetPresentation(PowerCardEffect effect) const;  // null where there is none
    engine::Ref<engine::Sprite> GetIcon(PowerCardEffect effect) const;

protected:
    void OnLoaded() override;
};

}  // namespace flumeway
