// The sticky id: a random one in the phone's shared preferences, which the phone's backup carries across reinstalls.
// Off the main thread nothing is ready, read or written.
#pragma once

#include "game/sdk/identity/StickyIdService.h"
#include "game/sdk/platform/AndroidBridge.h"

#include <optional>

namespace flumeway {

class AndroidBackedUpGuidProvider final : public IStickyIdProvider {
public:
    std::string GetStickyId() override;
    void Reset() override { _cachedId.clear(); }

private:
    std::string _cachedId;
};

class AndroidBackedUpGuidStorage final : public IStickyIdStorage {
public:
    // What the manifest says; nothing until it could be read.
    static std::optional<bool> BackupAllowedByManifest();
    static std::optional<bool> BackupAgentWiredByManifest();

    bool IsReady() override;
    std::string Load() override;
    bool Save(const std::string& stickyId) override;
    bool Delete() override;

private:
    AndroidObject GetPrefs();  // none where they cannot be had
    // `what` completes "Sticky id NOT ...". What the phone throws is passed on.
    bool Commit(std::string_view what, std::string_view method, const AndroidHandle::Arguments& arguments);

    AndroidObject _appContext;
    AndroidObject _prefs;
    std::string _cached;  // as last loaded or saved
};

struct AndroidStickyIdBackup {
    static bool RequestBackup();  // true: the phone was told that the data changed
};

}  // namespace flumeway
