// An id that stays with the device: a provider makes it, a storage keeps it. An empty text means that there is none.
#pragma once

#include <memory>
#include <string>

namespace flumeway {

class IStickyIdProvider {
public:
    virtual ~IStickyIdProvider() = default;
    virtual std::string GetStickyId() = 0;  // the same until Reset
    virtual void Reset() {}
};

class IStickyIdStorage {
public:
    virtual ~IStickyIdStorage() = default;
    virtual bool IsReady() = 0;
    virtual std::string Load() = 0;
    virtual bool Save(const std::string& stickyId) = 0;  // true: it is persisted
    virtual bool Delete() = 0;                           // true: no stored id remains
};

struct StickyId {
    std::string id;  // empty while the storage is not ready
    bool persisted = false;
};

class StickyIdService {
public:
    StickyIdService(std::shared_ptr<IStickyIdProvider> provider, std::shared_ptr<IStickyIdStorage> storage)
        : _provider(std::move(provider)), _storage(std::move(storage)) {}
    StickyId GetOrCreate();
    bool IsReady() { return _storage->IsReady(); }
    bool Reset();

private:
    std::shared_ptr<IStickyIdProvider> _provider;
    std::shared_ptr<IStickyIdStorage> _storage;
};

struct StickyIdServiceFactory {
    static std::shared_ptr<StickyIdService> Get();        // a random id, stored and backed up
    static std::shared_ptr<StickyIdService> GetLegacy();  // derived from the device in each run
};

// The two side by side. Neither id is ever made from the other.
class StickyIdWrapper {
public:
    StickyIdWrapper() : StickyIdWrapper(StickyIdServiceFactory::Get(), StickyIdServiceFactory::GetLegacy()) {}
    StickyIdWrapper(std::shared_ptr<StickyIdService> service, std::shared_ptr<StickyIdService> legacyService)
        : _service(std::move(service)), _legacyService(std::move(legacyService)) {}
    StickyId Get() { return _service ? _service->GetOrCreate() : StickyId(); }
    StickyId GetLegacy() { return _legacyService ? _legacyService->GetOrCreate() : Get(); }
    bool IsReady() { return _service && _service->IsReady(); }
    bool Reset();  // always both; true where both succeed

private:
    std::shared_ptr<StickyIdService> _service;
    std::shared_ptr<StickyIdService> _legacyService;
};

}  // namespace flumeway
