#include "game/presentation/quality/QualityConfig.h"

#include "engine/picture/Graphics.h"
#include "engine/system/Machine.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(AndroidQualityLevelSettings, Level, GraphicsDeviceNames, MinSystemMemorySize, MinProcessorCount)
FIELDS(IOSQualityLevelSettings, Level)
FIELDS(QualityConfig, _defaultLevel, _iOSLevels, _androidLevels)

int QualityConfig::GetAndroidLevel() {
    return LevelOf(Graphics::DeviceName(), Machine::MemoryMegabytes(), Machine::ProcessorCount());
}

int QualityConfig::LevelOf(std::string_view graphicsDevice, int systemMemoryMb, int processorCount) {
    std::ranges::stable_sort(_androidLevels, {}, &AndroidQualityLevelSettings::Level);
    if (_androidLevels.empty()) return _defaultLevel;
    for (const AndroidQualityLevelSettings& row : _androidLevels)
        if (std::ranges::find(row.GraphicsDeviceNames, graphicsDevice) != row.GraphicsDeviceNames.end())
            return row.Level;
    const int highest = Max(_defaultLevel, _androidLevels.back().Level - 1);
    int level = _defaultLevel;
    for (const AndroidQualityLevelSettings& row : _androidLevels)
        if (row.Level <= highest && systemMemoryMb >= row.MinSystemMemorySize &&
            processorCount >= row.MinProcessorCount)
            level = row.Level;
    return level;
}

bool QualityTier::IsInMemoryBand(int systemMemoryMb, int minSystemMemoryMb, int maxSystemMemoryMb) {
    return systemMemoryMb >= minSystemMemoryMb && systemMemoryMb < maxSystemMemoryMb;
}
int QualityTier::TargetFrameRate(int defaultTargetFrameRate, int overrideTargetFrameRate) {
    const bool isLower = overrideTargetFrameRate > 0 && overrideTargetFrameRate < defaultTargetFrameRate;
    return isLower ? overrideTargetFrameRate : defaultTargetFrameRate;
}
int RuntimeBudget::TargetFrameRate(int defaultTargetFrameRate, int menuTargetFrameRate, bool isMainMenuIdle) {
    return isMainMenuIdle ? QualityTier::TargetFrameRate(defaultTargetFrameRate, menuTargetFrameRate)
                          : defaultTargetFrameRate;
}

}  // namespace flumeway
