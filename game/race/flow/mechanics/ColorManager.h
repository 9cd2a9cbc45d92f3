// The colour of the race's slides: one material of a palette, chosen from the level seed, so that a race always looks
// the same. Tubes read it when they are placed.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace engine {
class Material;
}

namespace flumeway {

struct NewVFXRemoteConfiguration;

class ColorManager : public SingletonMB<ColorManager> {
    COMPONENT_TYPE(ColorManager, SingletonMB<ColorManager>)

public:
    using Palette = std::vector<engine::Ref<engine::Material>>;

    Palette newTubeMaterials;
    float texturedTilingY = 0.2f;
    engine::Ref<engine::Material> WaterMaterial, PoolWaterMaterial;
    int CurrentColorIndex = 0;    // in the palette
    int ColorIndexOverride = -1;  // for the next races; -1: none
    Palette ActiveTubeMaterials;

    static engine::Ref<engine::Material> TubeMaterial();  // of the race's main slide
    static void SetTubeMaterial(engine::Ref<engine::Material> material);
    static float TubeTextureTilingY();

    void Init();  // for each race, once its seed holds
    void OverrideColorIndex(int index) { ColorIndexOverride = index; }
    engine::Ref<engine::Material> ActiveWaterMaterial() const { return WaterMaterial; }
    engine::Ref<engine::Material> ActivePoolWaterMaterial() const { return PoolWaterMaterial; }
    void ApplyActivePoolWaterMaterials();

private:
    int PickRandomMainLaneColorIndex(const NewVFXRemoteConfiguration& effects) const;
    bool TryPickRandomFullPoolNewTubeMaterialIndex(int& index) const;
    void TryApplyForcedFirstCupMaterial(const NewVFXRemoteConfiguration& effects);
};

}  // namespace flumeway
