// Builds the shop's rows of bundles from the set that is configured, once the store has told its prices.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/meta/shop/offers/BundleView.h"

namespace flumeway {

struct BundlePrefab {
    BundleSize size = BundleSize::Small;
    engine::Ref<BundleView> prefab;
    static const engine::FieldTable& Fields();
};

class BundlesManager : public SingletonMB<BundlesManager> {
    COMPONENT_TYPE(BundlesManager, SingletonMB<BundlesManager>)
public:
    static bool IsAvailable();
    const std::vector<engine::Ref<engine::RectTransform>>& Rows() const { return rows; }
    engine::Ref<BundleView> GetBundlePrefabBySize(BundleSize size) const;  // may be none
    engine::Ref<BundleData> FindBundle(std::string_view id) const;         // of the shown set, else of any; may be none

protected:
    void OnStart() override;

private:
    engine::Ref<BundleSet> CurrentSet() const;
    void Initialize(engine::SceneObject& bundleContainer);

    engine::Ref<engine::RectTransform> rowPrefab;
    std::vector<BundlePrefab> bundleViewPrefabs;
    std::vector<engine::Ref<BundleSet>> bundleSets;

    std::vector<engine::Ref<engine::RectTransform>> rows;
};

}  // namespace flumeway
