#include "game/meta/cups/seasons/SeasonalSpriteBinder.h"

#include "engine/interface/Image.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/cups/seasons/SeasonManager.h"

namespace flumeway {

using namespace engine;

// The first picture is a field, so that it stays loaded while a season's is shown.
FIELDS(SeasonalSpriteBinder, _target, _addressSuffix, _prefabDefaultSprite)

void SeasonalSpriteBinder::OnCreate() {
    if (!_target) _target = GetComponent<Image>();
    if (_target) _prefabDefaultSprite = _target->GetSprite();
}

void SeasonalSpriteBinder::OnEnable() {
    Listen(SeasonManager::onSeasonChanged, &SeasonalSpriteBinder::SeasonChanged);
    Refresh();
}

void SeasonalSpriteBinder::OnDisable() { ++_loadGeneration; }

void SeasonalSpriteBinder::Refresh() {
    if (!_target || _addressSuffix.empty()) return;
    ++_loadGeneration;
    const std::string season = SeasonManager::currentSeasonId();
    if (season == SeasonsRemoteConfig::DefaultSeasonId || !Assets::Exists(season + _addressSuffix)) Show({});
    else Load(season + _addressSuffix, _loadGeneration);
}

Task<> SeasonalSpriteBinder::Load(std::string address, int generation) {
    const Task<AddressablesAsset<Sprite>> load = AddressablesUtils::LoadAssetAsync<Sprite>(address);
    const AddressablesAsset<Sprite> picture = co_await load;
    if (generation == _loadGeneration) Show(picture);
}

void SeasonalSpriteBinder::Show(AddressablesAsset<Sprite> picture) {
    _loaded = std::move(picture);
    if (_target) _target->SetSprite(_loaded.Asset() ? _loaded.Asset() : _prefabDefaultSprite);
}

}  // namespace flumeway
