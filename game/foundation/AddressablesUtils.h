// Assets by address that may be missing: a load that fails is reported and gives an empty value, never an error.
#pragma once

#include "engine/data/Assets.h"

namespace flumeway {

// The asset with the load that keeps it. Copies share the load; whoever received it releases it once.
template <class T>
class AddressablesAsset {
public:
    AddressablesAsset() = default;  // empty
    explicit AddressablesAsset(engine::AssetHandle<T> handle) : _handle(std::move(handle)) {}

    engine::Ref<T> Asset() const { return _handle.Result(); }
    bool IsValid() const { return bool(_handle); }
    void Release() { _handle.Release(); }

private:
    engine::AssetHandle<T> _handle;
};

void ReportFailedLoad(const std::string& address);

struct AddressablesUtils {
    static engine::Task<bool> HasAddressableAsync(std::string address) { co_return engine::Assets::Exists(address); }

    template <class T>
    static engine::Task<AddressablesAsset<T>> LoadAssetAsync(std::string address) {
        if (address.empty()) co_return AddressablesAsset<T>();
        const engine::AssetHandle<T> handle = engine::Assets::Load<T>(address);
        co_await handle;
        if (handle.Succeeded()) co_return AddressablesAsset<T>(handle);
        ReportFailedLoad(address);
        co_return AddressablesAsset<T>();
    }
    // The fallback stands in for an address that doesn't exist, not for a load that fails.
    template <class T>
    static engine::Task<AddressablesAsset<T>> LoadAssetAsync(std::string address, std::string fallbackAddress) {
        return LoadAssetAsync<T>(!address.empty() && engine::Assets::Exists(address) ? address : fallbackAddress);
    }
};

}  // namespace flumeway
