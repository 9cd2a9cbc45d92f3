// Inside the picture room: how clips reach scene objects. Values of several clips are mixed by weight; where a
// clip has no track for something, its place at rest counts. What no clip touches is left alone.
#pragma once

#include "engine/picture/Animator.h"
#include "engine/scene/SceneObject.h"

#include <vector>

namespace engine {

class PoseMixer {
public:
    explicit PoseMixer(SceneObject& root) : root(&root) {}

    void Begin();
    void BeginLayer(std::string_view mask, float weight);  // the first lies at the bottom
    void Add(const AnimationClip& clip, float time, float weight);
    void AddLast(float weight);  // the pose that was written last, as a clip of its own
    void EndLayer();
    void Write(bool rootToo);  // rootToo: also the object that carries the animator
    void KeepLast();           // for AddLast

private:
    struct Values {
        Vector3 position;
        Quaternion rotation{0, 0, 0, 0};
        Vector3 scale;
        float positionWeight = 0, rotationWeight = 0, scaleWeight = 0;
    };
    struct Target {
        NameId name;
        Ref<SceneObject> object;
        Vector3 restPosition, restScale;
        Quaternion restRotation;
        Values layer, result, last;
        bool isMasked = false, moved = false, turned = false, scaled = false;
    };
    struct Binding {  // which target each of a clip's tracks moves
        const AnimationClip* clip;
        int clipId;
        std::vector<int> targets;
    };
    const Binding& BindingOf(const AnimationClip& clip);
    int TargetFor(NameId name);

    Ref<SceneObject> root;
    std::vector<Target> targets;
    std::vector<Binding> bindings;
    float layerWeight = 1;
};

}  // namespace engine
