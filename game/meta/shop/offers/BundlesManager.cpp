#include "game/meta/shop/offers/BundlesManager.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/meta/shop/store/IAPShopManager.h"
#include "game/meta/shop/store/IAPShopScreen.h"

namespace flumeway {

using namespace engine;

FIELDS(BundlePrefab, size, prefab)
FIELDS(BundlesManager, rowPrefab, bundleViewPrefabs, bundleSets)

bool BundlesManager::IsAvailable() { return FeatureManager::IsOn(&FeatureConfiguration::Bundles); }

void BundlesManager::OnStart() {
    if (!IsAvailable()) return;
    IAPShopManager::Instance()->WhenInitialized(*this, [this] {
        IAPShopScreen::WhenLoaded(*this, [this](IAPShopScreen& screen) { Initialize(*screen.bundleContainer); });
    });
}

Ref<BundleSet> BundlesManager::CurrentSet() const {
    const int index = FeatureManager::Configuration().Bundles.Config().BundleSetIndex;
    return bundleSets.at(index >= 0 && index < int(bundleSets.size()) ? size_t(index) : 0);
}

Ref<BundleView> BundlesManager::GetBundlePrefabBySize(BundleSize size) const {
    const auto found = std::ranges::find(bundleViewPrefabs, size, &BundlePrefab::size);
    return found == bundleViewPrefabs.end() ? nullptr : found->prefab;
}

Ref<BundleData> BundlesManager::FindBundle(std::string_view id) const {
    std::vector<Ref<BundleSet>> sets = bundleSets;
    sets.insert(sets.begin(), CurrentSet());
    for (const Ref<BundleSet>& set : sets)
        for (const auto& row : set->bundleDatas)
            for (const Ref<BundleData>& bundle : row)
                if (bundle->id == id) return bundle;
    return nullptr;
}

void BundlesManager::Initialize(SceneObject& bundleContainer) {
    std::map<BundleSize, int> untitled;
    bundleContainer.SetActive(true);
    for (const auto& bundles : CurrentSet()->bundleDatas) {
        RectTransform& row = CopyOf(*rowPrefab, &bundleContainer);
        for (const Ref<BundleData>& bundle : bundles) {
            const BundleView& prefab = *GetBundlePrefabBySize(bundle->size);
            BundleView& view = CopyOf(prefab, &row.Owner());
            view.Owner().SetName(bundle->id);
            if (bundle->overwrittenTitle.empty()) ++untitled[bundle->size];
            view.Setup(bundle, OfferPrices::Of(bundle->id, bundle->discountPercent), untitled[bundle->size]);
            row.SetSizeDelta({row.SizeDelta().x, RectTransform::Of(view.Owner())->SizeDelta().y});
        }
        rows.push_back(&row);
    }
}

}  // namespace flumeway
