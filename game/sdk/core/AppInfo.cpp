#include "game/sdk/core/AppInfo.h"

#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/sdk/core/Digests.h"
#include "game/sdk/core/Extensions.h"

#include <fstream>

namespace flumeway {

namespace {

// Where the machine has no number, as in a container, the installation gets one.
std::string MachineId() {
    std::string id;
    std::ifstream("/etc/machine-id") >> id;
    if (!id.empty()) return id;
    const PlayerPrefsString own("AppInfo.MachineId");
    if (!own.HasValue()) own.SetValue(NewGuid());
    return own.Value();
}

}  // namespace

const std::string& AppInfo::DeviceUniqueIdentifier() {
    static const std::string identifier = ToHex(Sha256(MachineId() + BundleId)).substr(0, 32);
    return identifier;
}

}  // namespace flumeway
