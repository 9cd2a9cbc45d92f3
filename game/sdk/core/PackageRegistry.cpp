/*
 * Sorts the packages and starts each behind its own catch.
 */
#include "game/sdk/core/PackageRegistry.h"

#include "game/sdk/core/HandledAction.h"

namespace flumeway {

void IPackageRegistry::InitializeAll() {
    // Stable, so packages of equal priority start in the order they were added.
    std::ranges::stable_sort(packages, {}, &IPackage::Priority);
    for (const auto& package : packages) {
        try {
            package->Initialize();
        } catch (...) { ReportCaught(package->DisplayName()); }
    }
}

}  // namespace flumeway
