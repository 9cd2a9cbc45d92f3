#include "game/sdk/identity/StickyIdService.h"

#include "game/foundation/texts/PlainText.h"
#include "game/sdk/identity/AndroidBackedUpGuid.h"
#include "game/sdk/identity/AndroidLegacyStickyId.h"

namespace flumeway {

StickyId StickyIdService::GetOrCreate() {
    if (!_storage->IsReady()) return {};
    if (std::string stored = _storage->Load(); !PlainText::IsBlank(stored)) return {std::move(stored), true};
    const std::string made = _provider->GetStickyId();
    return {made, _storage->Save(made)};
}

bool StickyIdService::Reset() {
    const bool isDeleted = _storage->Delete();
    _provider->Reset();
    return isDeleted;
}

std::shared_ptr<StickyIdService> StickyIdServiceFactory::Get() {
    return std::make_shared<StickyIdService>(std::make_shared<AndroidBackedUpGuidProvider>(),
                                             std::make_shared<AndroidBackedUpGuidStorage>());
}
std::shared_ptr<StickyIdService> StickyIdServiceFactory::GetLegacy() {
    const auto provider = std::make_shared<AndroidLegacyStickyIdProvider>();
    return std::make_shared<StickyIdService>(provider, std::make_shared<AndroidLegacyStickyIdStorage>(provider));
}

bool StickyIdWrapper::Reset() {
    const bool isCurrentReset = !_service || _service->Reset();
    const bool isLegacyReset = !_legacyService || _legacyService->Reset();
    return isCurrentReset && isLegacyReset;
}

}  // namespace flumeway
