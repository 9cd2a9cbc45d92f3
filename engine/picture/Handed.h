// Inside the picture room: what code handed over to be drawn in this frame. Its memory is kept, so that frames
// allocate nothing.
#pragma once

#include "engine/picture/Camera.h"
#include "engine/picture/DrawList.h"

#include <deque>

namespace engine {

struct Handed {
    struct Meshes {
        Ref<Mesh> mesh;
        int submesh;
        Ref<Material> material;
        size_t firstPlace, placeCount;
        Ref<Camera> camera;
        bool hasCamera, hasBounds;
        int layer, properties;
        Bounds bounds;
    };
    struct Flats {
        size_t firstVertex, vertexCount, firstIndex, indexCount;
        Ref<Texture> texture;
        NameId shader;
        Matrix4 place;
        int order, layer, properties;
        Ref<Camera> camera;
        bool hasCamera, isClipped;
        Rect clip;
    };
    std::vector<Meshes> meshes;
    std::vector<Matrix4> places;
    std::vector<Flats> flats;
    std::vector<FlatVertex> vertices;
    std::vector<uint16_t> indices;
    std::deque<PropertyBlock> properties;
    int propertiesUsed = 0;

    int Keep(const PropertyBlock* block);  // a copy's number, -1 for nothing
    const PropertyBlock* Kept(int number) const { return number < 0 ? nullptr : &properties[size_t(number)]; }
    void AddTo(DrawList& list, const Camera& camera) const;  // what that camera sees
    void Clear();
};

void FillFlat(const DrawList::Room& room, std::span<const FlatVertex> vertices, std::span<const uint16_t> indices);

}  // namespace engine
