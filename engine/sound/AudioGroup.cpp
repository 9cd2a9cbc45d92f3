#include "engine/sound/AudioGroup.h"

#include "engine/core/Maths.h"

namespace engine {

FIELDS(AudioGroup, parent, parameter, decibels)
FIELDS(AudioMixer, groups)

float AudioGroup::Gain() const {
    float gain = 1;
    for (const AudioGroup* group = this; group; group = group->parent.Get())
        gain *= group->decibels <= -80 ? 0 : Pow(10, group->decibels / 20);
    return gain;
}

bool AudioMixer::SetParameter(std::string_view name, float decibels) {
    bool isFound = false;
    for (const Ref<AudioGroup>& group : groups) {
        if (!group || group->parameter != name) continue;
        group->decibels = decibels;
        isFound = true;
    }
    return isFound;
}

float AudioMixer::Parameter(std::string_view name) const {
    for (const Ref<AudioGroup>& group : groups)
        if (group && group->parameter == name) return group->decibels;
    return 0;
}

}  // namespace engine
