// Shows the season's own picture in an image, where there is one: its address is the season's id and a suffix.
#pragma once

#include "engine/scene/Component.h"
#include "game/foundation/AddressablesUtils.h"

namespace engine {
class Image;
class Sprite;
}  // namespace engine

namespace flumeway {

class SeasonalSpriteBinder : public engine::Component {
    COMPONENT_TYPE(SeasonalSpriteBinder, engine::Component)

public:
    engine::Ref<engine::Image> _target;  // none: the one on this object
    std::string _addressSuffix = "_Icon_SlingshotStat";

    void Refresh();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override { _loaded.Release(); }

private:
    void SeasonChanged(std::string) { Refresh(); }
    engine::Task<> Load(std::string address, int generation);
    void Show(AddressablesAsset<engine::Sprite> picture);  // empty: the one that it was built with

    AddressablesAsset<engine::Sprite> _loaded;
    engine::Ref<engine::Sprite> _prefabDefaultSprite;
    int _loadGeneration = 0;  // a load that ends under another one is dropped
};

}  // namespace flumeway
