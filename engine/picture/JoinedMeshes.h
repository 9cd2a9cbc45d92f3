// Inside the picture room: lets one call draw many different small meshes, each at its own place or with its own bones.
// A mesh is copied once to a seat in a common buffer, whose number its corners carry; shaders look up in a texture
// what stands on that seat in this frame (JOINED in content/shaders/common.glsl). Seats stay from frame to frame; when
// there is no room for more, all are given out anew.
#pragma once

#include "engine/picture/Uploads.h"

#include <span>
#include <vector>

namespace engine {

class JoinedMeshes {
public:
    static constexpr int TextureUnit = 7;

    struct Member {
        const Mesh* mesh = nullptr;
        Submesh part;
        Vector4 tint, along;
        std::span<const Vector4> rows;  // three of its place, or three for each bone
    };

    void Begin();
    void Add(const Member& member);                // drawn in this order
    int IndexCount() const { return indexCount; }  // of all that were added
    void Send();                                   // after the last Add
    void Draw(int firstIndex, int count) const;

private:
    struct Key {
        uint32_t edition;  // of the mesh
        int firstIndex;
        auto operator<=>(const Key&) const = default;
    };
    struct Seat {
        Key key;
        int number;
        int firstIndex;  // in `seatIndices`
        uint32_t takenIn = 0;
    };
    struct Guest {
        Member member;  // without its rows
        Key key;
        int firstRow;
        int seat = 0, firstIndex = 0;
    };
    struct Corner {
        PackedVertex vertex;
        uint32_t seat;
    };

    void StartAfresh();  // with room for several frames like this one
    bool SeatAll();      // false: there is no room
    Seat MakeSeat(const Guest& guest);
    void SendIndices();
    void SendPlaces();

    std::vector<Guest> guests;
    std::vector<Vector4> rows, texels;
    int indexCount = 0;

    std::vector<Seat> seats;  // by key
    std::vector<uint32_t> seatIndices, indices;
    std::vector<int> sentOrder;  // the seats whose triangles the device has
    std::vector<Corner> corners;
    int cornerCount = 0, cornerRoom = 0, textureHeight = 0;
    uint32_t round = 0;
    DeviceObject array{DeviceObject::Kind::VertexArray};
    DeviceObject cornerBuffer{DeviceObject::Kind::Buffer};
    DeviceObject indexBuffer{DeviceObject::Kind::Buffer};
    DeviceObject texture{DeviceObject::Kind::Texture};
};

}  // namespace engine
