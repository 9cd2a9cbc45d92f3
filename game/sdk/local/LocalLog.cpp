#include "game/sdk/local/LocalLog.h"

#include "engine/data/Preferences.h"
#include "game/sdk/core/Extensions.h"

#include <filesystem>

namespace flumeway {

LocalLog::LocalLog(const std::string& fileName) {
    if (engine::Preferences::Folder().empty()) return;
    path = engine::Preferences::Folder() + "/" + fileName;
    std::error_code ignored;
    if (const auto size = std::filesystem::file_size(path, ignored); !ignored && size > MaximumBytes)
        std::filesystem::rename(path, path + ".old", ignored);
    file.open(path, std::ios::app);
}

void LocalLog::Write(const std::string& text) {
    if (file.is_open()) file << DateTimeExtension::ToIsoFormat(engine::DateTime::UtcNow()) << ' ' << text << std::endl;
}

void LocalLog::Clear() {
    if (path.empty()) return;
    std::error_code ignored;
    std::filesystem::remove(path + ".old", ignored);
    file.close();
    file.open(path, std::ios::trunc);
}

}  // namespace flumeway
