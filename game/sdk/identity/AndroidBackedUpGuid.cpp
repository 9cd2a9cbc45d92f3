#include "game/sdk/identity/AndroidBackedUpGuid.h"

#include "engine/core/Format.h"
#include "engine/core/Static.h"
#include "game/foundation/texts/PlainText.h"
#include "game/sdk/core/Extensions.h"
#include "game/sdk/identity/IdentityLogger.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr const char* StickyIdKey = "identity.stickyid";
constexpr const char* BackupAgent = "com.tolvex.identity.StickyIdBackupAgent";
constexpr int PrivateMode = 0;

struct ManifestCheck {
    std::optional<bool> isAllowed;
    std::optional<bool> isAgentWired;
    int _backupCheckAttempts = 0;
};
Static<ManifestCheck> manifest;

struct BackupHandles {
    AndroidObject _appContext;
    AndroidObject _metrics;
    AndroidObject _backupManager;
};
Static<BackupHandles> backupHandles;

void VerifyBackupWiringOnce(const AndroidObject& context) {
    constexpr int64_t AllowBackup = 1 << 15, FullBackupOnly = 1 << 26;
    if (manifest->isAllowed || manifest->_backupCheckAttempts > 2) return;
    ++manifest->_backupCheckAttempts;
    int64_t flags = 0;
    std::string agent;
    try {
        const AndroidObject info = context->Call("getApplicationInfo").Object();
        flags = info->Get("flags").Number();
        agent = info->Get("backupAgentName").Text();
    } catch (const std::exception&) { return; }
    const bool fullBackupOnly = flags & FullBackupOnly;
    manifest->isAgentWired = !fullBackupOnly && agent == BackupAgent;
    manifest->isAllowed = bool(flags & AllowBackup);
    if (!*manifest->isAllowed)
        IdentityLogger::StickyId().Error(
            "[AndroidBackedUpGuidStorage] android:allowBackup is FALSE in the merged manifest: the sticky id will not "
            "survive a reinstall or device transfer. The identity build post-processor did not take effect (check the "
            "launcher manifest and later build callbacks).");
    else if (!*manifest->isAgentWired)
        IdentityLogger::StickyId().Error(Format(
            "[AndroidBackedUpGuidStorage] The merged manifest does not run the identity Key/Value backup agent "
            "(backupAgent=\"{0}\", fullBackupOnly={1}): the sticky id will not survive a reinstall or device "
            "transfer. The identity build post-processor did not take effect (check the launcher manifest and later "
            "build callbacks).",
            agent.empty() ? "none" : agent, fullBackupOnly ? "True" : "False"));
}

}  // namespace

std::string AndroidBackedUpGuidProvider::GetStickyId() {
    if (_cachedId.empty()) _cachedId = NewGuid();
    return _cachedId;
}

std::optional<bool> AndroidBackedUpGuidStorage::BackupAllowedByManifest() { return manifest->isAllowed; }
std::optional<bool> AndroidBackedUpGuidStorage::BackupAgentWiredByManifest() { return manifest->isAgentWired; }

AndroidObject AndroidBackedUpGuidStorage::GetPrefs() {
    try {
        if (const AndroidObject activity = _prefs ? nullptr : AndroidBridge::CurrentActivity()) {
            _appContext = activity->Call("getApplicationContext").Object();
            _prefs = _appContext->Call("getSharedPreferences", {"tolvex_identity", PrivateMode}).Object();
        }
    } catch (const std::exception&) {}  // not ready: whoever asks waits, and asks again
    if (_prefs) VerifyBackupWiringOnce(_appContext);
    return _prefs;
}

bool AndroidBackedUpGuidStorage::IsReady() { return UnityMainThread::IsCurrent() && GetPrefs(); }

std::string AndroidBackedUpGuidStorage::Load() {
    if (!_cached.empty() || !IsReady()) return _cached;
    const std::string stored = _prefs->Call("getString", {StickyIdKey, ""}).Text();
    if (!PlainText::IsBlank(stored)) _cached = stored;
    return _cached;
}

bool AndroidBackedUpGuidStorage::Commit(std::string_view what, std::string_view method,
                                        const AndroidHandle::Arguments& arguments) {
    const char* problem = "SharedPreferences unavailable.";
    if (GetPrefs()) {
        const AndroidObject editor = _prefs->Call("edit").Object();
        editor->Call(method, arguments);
        if (editor->Call("commit").Truth()) {
            AndroidStickyIdBackup::RequestBackup();
            return true;
        }
        problem = "SharedPreferences.commit() returned false.";
    }
    IdentityLogger::StickyId().Error(Format("[AndroidBackedUpGuidStorage] Sticky id NOT {0}: {1}", what, problem));
    return false;
}

bool AndroidBackedUpGuidStorage::Save(const std::string& stickyId) {
    if (!UnityMainThread::IsCurrent() || !Commit("saved", "putString", {StickyIdKey, stickyId})) return false;
    _cached = stickyId;
    return true;
}

bool AndroidBackedUpGuidStorage::Delete() {
    if (!UnityMainThread::IsCurrent()) return false;
    _cached.clear();
    return Commit("deleted", "remove", {StickyIdKey});
}

bool AndroidStickyIdBackup::RequestBackup() {
    if (!UnityMainThread::IsCurrent()) return false;
    BackupHandles& held = *backupHandles;
    try {
        if (!held._metrics) {
            const AndroidObject activity = AndroidBridge::CurrentActivity();
            if (!activity) return false;
            if (!held._appContext) held._appContext = activity->Call("getApplicationContext").Object();
            held._metrics =
                held._appContext->Call("getSharedPreferences", {"tolvex_identity_backup_metrics", PrivateMode})
                    .Object();
        }
        const int64_t count = held._metrics->Call("getInt", {"request_count", 0}).Number();
        const AndroidObject editor = held._metrics->Call("edit").Object();
        editor->Call("putLong", {"last_requested_at", TimeUtils::NowInMilliseconds()});
        editor->Call("putInt", {"request_count", count + 1});
        editor->Call("apply");
        if (!held._backupManager)
            held._backupManager = AndroidBridge::New("android.app.backup.BackupManager", {held._appContext});
        held._backupManager->Call("dataChanged");
        return true;
    } catch (const std::exception&) { return false; }
}

}  // namespace flumeway
