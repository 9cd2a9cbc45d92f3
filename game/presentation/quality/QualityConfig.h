// Which quality level suits which device, and the pure rules of how many frames a second it is asked for.
#pragma once

#include "engine/data/DataAsset.h"

namespace flumeway {

struct AndroidQualityLevelSettings {
    int Level = 0;
    // As the devices report them; one of these gets the level whatever else it has.
    std::vector<std::string> GraphicsDeviceNames;
    int MinSystemMemorySize = 0;  // megabytes
    int MinProcessorCount = 0;
    static const engine::FieldTable& Fields();
};

struct IOSQualityLevelSettings {
    int Level = 0;
    static const engine::FieldTable& Fields();
};

class QualityConfig : public engine::DataAsset {
    OBJECT_TYPE(QualityConfig, engine::DataAsset)

public:
    int _defaultLevel = 0;
    std::vector<IOSQualityLevelSettings> _iOSLevels;
    std::vector<AndroidQualityLevelSettings> _androidLevels;

    int GetDefaultLevel() const { return _defaultLevel; }
    int GetIOSLevel() const { return _defaultLevel; }
    int GetAndroidLevel();  // of this device
    // The highest level that the device meets. The table's top one is for devices named there, unless the default is
    // as high.
    int LevelOf(std::string_view graphicsDevice, int systemMemoryMb, int processorCount);
};

struct QualityTier {
    static bool IsInMemoryBand(int systemMemoryMb, int minSystemMemoryMb,
                               int maxSystemMemoryMb);                                    // the upper bound is outside
    static int TargetFrameRate(int defaultTargetFrameRate, int overrideTargetFrameRate);  // only ever lower
};

struct RuntimeBudget {
    static int TargetFrameRate(int defaultTargetFrameRate, int menuTargetFrameRate, bool isMainMenuIdle);
};

}  // namespace flumeway
