#include "game/foundation/AddressablesUtils.h"

#include "game/sdk/TolvexBrume.h"

namespace flumeway {

void ReportFailedLoad(const std::string& address) {
    TolvexBrume::LogException(std::runtime_error("[AddressablesUtils] Load failed for address: " + address));
}

}  // namespace flumeway
