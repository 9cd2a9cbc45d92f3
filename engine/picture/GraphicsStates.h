// What one run asked of its graphics device, recorded so that later runs on such a device make it ready before anything
// needs it. A recorded file below content/ is loaded like any data asset.
#pragma once

#include "engine/data/DataAsset.h"

namespace engine {

class GraphicsStateCollection : public DataAsset {
    OBJECT_TYPE(GraphicsStateCollection, DataAsset)

public:
    struct State {
        std::string shader;
        bool isSkinned = false;
        static const FieldTable& Fields();
    };
    std::string runtimePlatform, graphicsDeviceType, qualityLevelName;  // that it was recorded on
    std::vector<State> states;

    bool BeginTrace();  // false without a graphics device
    void EndTrace();    // fills `states`
    bool SaveToFile(const std::string& path) const;

    void WarmUp();  // one state in each frame from now on, after the collections before it
    bool IsWarm() const;

    static bool WarmUpNext();  // of those that wait; false when there is none
};

}  // namespace engine
