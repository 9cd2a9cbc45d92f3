#include "game/sdk/core/AppInfo.h"

#include "game/sdk/core/Digests.h"

#include <fstream>

namespace flumeway {

const std::string& AppInfo::DeviceUniqueIdentifier() {
    static const std::string identifier = [] {
        std::string machine;
        std::ifstream("/etc/machine-id") >> machine;
        return ToHex(Sha256(machine + BundleId)).substr(0, 32);
    }();
    return identifier;
}

}  // namespace flumeway
