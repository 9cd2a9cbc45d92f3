// The SDK's packages, which start in the order of their priorities, the lowest first.
#pragma once

#include <memory>
#include <string>
#include <vector>

namespace flumeway {

class IPackage {
public:
    virtual ~IPackage() = default;
    virtual std::string Name() const = 0;
    virtual std::string DisplayName() const = 0;
    virtual std::string Version() const = 0;
    virtual int Priority() const = 0;
    virtual void Initialize() = 0;
    virtual void Shutdown() {}
    virtual void ResetForDomainReload() {}
};

class IPackageRegistry {
public:
    void AddPackage(std::unique_ptr<IPackage> package) { packages.push_back(std::move(package)); }
    template <class T>
    T* TryGetPackage() const {
        for (const auto& package : packages)
            if (T* const found = dynamic_cast<T*>(package.get())) return found;
        return nullptr;
    }
    void InitializeAll();  // one that throws is reported, and the others start

private:
    std::vector<std::unique_ptr<IPackage>> packages;
};

// The device's store of secrets. Packages hold it; none keeps a secret so far.
class IKeychainService {
public:
    virtual ~IKeychainService() = default;
};

}  // namespace flumeway
