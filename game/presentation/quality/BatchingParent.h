// Things that stand still and may be drawn together: an object that they stand below, and the list of them.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class BatchingParent : public engine::Component {
    COMPONENT_TYPE(BatchingParent, engine::Component)

public:
    using Object = engine::Ref<engine::SceneObject>;
    Object _parent;
    std::vector<Object> _objects;
    bool _getAllChildren = false;  // the list is all that can be joined below the parent, found at creation

    const Object& Parent() const { return _parent; }
    const std::vector<Object>& Objects() const { return _objects; }
    void AddObjects(std::vector<Object> objects) { _objects = std::move(objects); }  // in place of those before

protected:
    void OnCreate() override;
};

// Of a track: its children are the slide's pieces. The lists follow each generated level.
class SlidesBatchingParent : public engine::Component {
    COMPONENT_TYPE(SlidesBatchingParent, engine::Component)

public:
    engine::Ref<BatchingParent> WaterBatch, SlidesBatch;

protected:
    void OnCreate() override;

private:
    void CollectPieces();
};

class RuntimeStaticBatcher : public engine::Component {
    COMPONENT_TYPE(RuntimeStaticBatcher, engine::Component)

public:
    // Joins what has a mesh and a material; whatever stands in the way is told, and then nothing changes.
    void CombineObjects(const std::vector<BatchingParent::Object>* objectsToBatchArray,
                        engine::SceneObject& commonParent) const;
};

}  // namespace flumeway
