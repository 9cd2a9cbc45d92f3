// Groups turn what is routed to them up and down together: music, effects, ambience below a master. Each
// has one parameter in decibels, found by name.
#pragma once

#include "engine/data/DataAsset.h"

namespace engine {

class AudioGroup final : public DataAsset {
    OBJECT_TYPE(AudioGroup, DataAsset)

public:
    Ref<AudioGroup> parent;
    std::string parameter;  // "MuteMusic"
    float decibels = 0;     // -80 or less is silence

    float Gain() const;  // with all parents
};

class AudioMixer final : public DataAsset {
    OBJECT_TYPE(AudioMixer, DataAsset)

public:
    std::vector<Ref<AudioGroup>> groups;

    bool SetParameter(std::string_view name, float decibels);  // false: no group has it
    float Parameter(std::string_view name) const;              // 0 where no group has it
};

}  // namespace engine
