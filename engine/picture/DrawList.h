// Inside the picture room: what one camera draws in one frame. Renderers put their parts on the list; it
// sorts them, makes one draw of equal meshes and of small ones that share a material, and draws them. Lists are kept,
// so frames allocate nothing.
#pragma once

#include "engine/picture/Graphics.h"
#include "engine/picture/JoinedMeshes.h"
#include "engine/picture/Shader.h"
#include "engine/picture/TriangleBudget.h"

#include <span>
#include <vector>

namespace engine {

struct DrawCounts {
    int calls = 0, triangles = 0;
};

class DrawList {
public:
    static constexpr int MaximumBones = 64;

    void Begin(Vector3 eye, Vector3 forward);

    struct Part {
        const Mesh* mesh = nullptr;
        int submesh = 0;
        const Material* material = nullptr;
        const PropertyBlock* own = nullptr;  // of the submesh; goes before the renderer's
        const PropertyBlock* renderer = nullptr;
        int order = 0;
        bool isEdge = false;  // drawn with the shader for edges
    };
    void Add(Part part, std::span<const Matrix4> places,
             std::span<const Color32> tints = {});               // tints: one for each place
    void AddSkinned(Part part, std::span<const Matrix4> bones);  // each from the mesh to the world

    // Triangles that live for this frame: particles, lines, sprites, the interface. Fill in what is given;
    // the number of its first vertex is `first`.
    struct Flat {
        NameId shader = "flat";
        const Material* material = nullptr;  // its shader goes before the one above
        Texture* texture = nullptr;          // goes before the material's
        const PropertyBlock* renderer = nullptr;
        int order = 0;
        Vector3 center;  // for sorting by distance
        const Rect* clip = nullptr;
    };
    struct Room {
        std::span<FlatVertex> vertices;
        std::span<uint32_t> indices;
        uint32_t first;
    };
    Room AddFlat(const Flat& flat, int vertexCount, int indexCount, const Matrix4& place = {});
    void AddOverAll(Texture* texture, Vector2 size);  // once over a target of that size

    enum class Sorting { ByDistance, AsAdded };
    static void SetJoining(bool on) { joinsEqual = on; }  // equal things side by side become one draw
    void Finish(Sorting sorting = Sorting::ByDistance);   // sorts and sends everything to the device
    void DrawSolid();                                     // and what lies on it, such as the shores of water
    void DrawBlended();
    void DrawInOrder();  // all that was added, without depth

    // From now on only this submesh is added, with this material alone; null ends it.
    void UseOnly(const Material* material, int submesh = 0) { only = material, onlySubmesh = submesh; }

    bool IsEmpty() const { return items.empty(); }
    int TrianglesAdded() const;
    TriangleBudget& Budget() { return budget; }  // stays from frame to frame
    const TriangleBudget& Budget() const { return budget; }
    DrawCounts Counts() const { return counts; }

private:
    static inline bool joinsEqual = true;
    struct Instance {
        Vector4 rows[3];  // of its place
        Vector4 tint;     // "_Color", in linear light
        Vector4 along;    // "_Along": where on the track a piece of slide begins, and how far each metre leads
        bool operator==(const Instance&) const = default;
    };
    static Instance At(const Matrix4& place, const Part& part);
    struct Item {
        ShaderProgram* program = nullptr;
        const Mesh* mesh = nullptr;  // null: flat triangles
        const PropertyBlock *own = nullptr, *renderer = nullptr, *material = nullptr;
        Texture* texture = nullptr;
        int firstIndex = 0, indexCount = 0;
        int instance = 0, instanceCount = 1;
        int bones = -1, boneCount = 0;  // the first of its rows
        int queue = 0, order = 0, serial = 0;
        float distance = 0;
        bool isMirrored = false, isClipped = false;
        bool isJoined = false;  // its indices are those of `joined`
        Rect clip;

        bool IsPaintedLike(const Item& b) const;
        bool LooksLike(const Item& b) const;  // one draw can do both
    };
    Item& NewItem(ShaderProgram& program, const Part& part, Vector3 at);
    bool Adjust(Part& part) const;
    void Sort(Sorting sorting);
    void JoinSmall(std::vector<Item>& list, bool keepsOrder);
    Item Join(std::span<const Item> members);
    void Draw(std::vector<Item>& wanted);
    void DrawOne(const Item& item, int instanceCount);
    void SetState(const Item& item) const;

    Vector3 eye, forward;
    const Material* only = nullptr;
    int onlySubmesh = 0;
    bool hasDepth = true;
    std::vector<Item> items, solid, onGround, blended, small;
    JoinedMeshes joined;
    std::vector<Instance> instances, sorted;
    std::vector<Vector4> bones;
    std::vector<FlatVertex> vertices;
    std::vector<uint32_t> indices, sortedIndices;
    DeviceObject instanceBuffer{DeviceObject::Kind::Buffer}, boneBuffer{DeviceObject::Kind::Buffer};
    DeviceObject flatArray{DeviceObject::Kind::VertexArray}, flatVertices{DeviceObject::Kind::Buffer},
        flatIndices{DeviceObject::Kind::Buffer};
    TriangleBudget budget;
    DrawCounts counts;
};

}  // namespace engine
