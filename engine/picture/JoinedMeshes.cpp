/*
 * Merges the triangles of many small meshes into one vertex and one index buffer, and puts what
 * differs between them into a float texture. Begin empties the frame's lists, Add collects guests
 * and their rows, and Send finds each guest a seat, then uploads new corners, the index order and
 * the texture. Draw comes after Send and takes a range of the joined indices, counted in the order
 * of Add. Seats and corners outlive the frame, while guests and rows are collected anew.
 */
#include "engine/picture/JoinedMeshes.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cstddef>

namespace engine {
namespace {

constexpr int TexelsInRow = 256;  // as in the shaders
constexpr int TexelsOfSeat = 2;   // its tint; where it lies on the track, and its first row
constexpr int FramesOfRoom = 4;
constexpr int LeastCornerRoom = 1 << 15;

}  // namespace

void JoinedMeshes::Begin() {
    guests.clear();
    rows.clear();
    indexCount = 0;
}

void JoinedMeshes::Add(const Member& member) {
    // The key holds the part's first index too, so two parts of one mesh get different seats. The
    // row number is taken before this member's rows are appended.
    guests.push_back({member, {member.mesh->OnDevice().edition, member.part.firstIndex}, int(rows.size())});
    // The rows are copied into the common list below, so the guest must not keep a span into the
    // caller's memory.
    guests.back().member.rows = {};
    rows.insert(rows.end(), member.rows.begin(), member.rows.end());
    indexCount += member.part.indexCount;
}

void JoinedMeshes::Send() {
    if (guests.empty()) return;
    const bool isNew = array.Make();
    cornerBuffer.Make();
    indexBuffer.Make();
    glBindVertexArray(array.Name());
    glBindBuffer(GL_ARRAY_BUFFER, cornerBuffer.Name());
    // The vertex array remembers the attributes and the index buffer, so this is needed once. The
    // buffers keep their names when they get new storage.
    if (isNew) {
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer.Name());
        PointAtPackedVertices(sizeof(Corner));
        glEnableVertexAttribArray(AtSeat);
        glVertexAttribIPointer(AtSeat, 1, GL_UNSIGNED_INT, sizeof(Corner),
                               reinterpret_cast<const void*>(offsetof(Corner, seat)));
    }
    // A new array has no corner storage yet, so seating is not even tried. After StartAfresh the
    // second SeatAll fits, since the room is at least four times what these guests need.
    if (isNew || !SeatAll()) {
        StartAfresh();
        SeatAll();
    }
    SendIndices();
    SendPlaces();
    glBindVertexArray(0);
}

void JoinedMeshes::StartAfresh() {
    int needed = 0;
    for (const Guest& guest : guests) needed += guest.member.mesh->VertexCount();
    // Guests with 15000 corners in all ask for 60000; with 5000 they would ask for 20000 and get
    // the least, 32768. The room never shrinks.
    cornerRoom = Max(cornerRoom, Max(needed * FramesOfRoom, LeastCornerRoom));
    cornerCount = 0;
    seats.clear();
    seatIndices.clear();
    sentOrder.clear();
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(size_t(cornerRoom) * sizeof(Corner)), nullptr, GL_DYNAMIC_DRAW);
}

bool JoinedMeshes::SeatAll() {
    // A seat holds one tint and one place, so a mesh added twice in a frame needs two seats. The
    // round marks those already taken in this pass, without a reset of all seats.
    ++round;
    corners.clear();
    for (Guest& guest : guests) {
        auto seat = std::ranges::lower_bound(seats, guest.key, {}, &Seat::key);
        while (seat != seats.end() && seat->key == guest.key && seat->takenIn == round) ++seat;
        if (seat == seats.end() || seat->key != guest.key) {
            // Corners that wait in `corners` count as well, as they are not sent yet. On false,
            // seats made in this pass refer to corners that never reach the device, so StartAfresh
            // has to follow.
            if (cornerCount + int(corners.size()) + guest.member.mesh->VertexCount() > cornerRoom) return false;
            // Inserting at the end of the equal keys keeps the order that lower_bound needs. It
            // also moves seats about, which is why a guest copies the number and first index and
            // keeps no pointer.
            seat = seats.insert(seat, MakeSeat(guest));
        }
        seat->takenIn = round;
        guest.seat = seat->number;
        guest.firstIndex = seat->firstIndex;
    }
    if (corners.empty()) return true;
    glBufferSubData(GL_ARRAY_BUFFER, GLintptr(size_t(cornerCount) * sizeof(Corner)),
                    GLsizeiptr(corners.size() * sizeof(Corner)), corners.data());
    cornerCount += int(corners.size());
    return true;
}

JoinedMeshes::Seat JoinedMeshes::MakeSeat(const Guest& guest) {
    const Seat seat{guest.key, int(seats.size()), int(seatIndices.size())};
    const Mesh& mesh = *guest.member.mesh;
    const Submesh part = guest.member.part;
    // Indices are rebased once, when the seat is made: with 1000 corners sent and 24 waiting,
    // index 5 becomes 1029. The whole mesh's corners are copied even for one part, because its
    // indices count from the mesh's first corner.
    const uint32_t firstCorner = uint32_t(cornerCount) + uint32_t(corners.size());
    for (const int32_t index : std::span(mesh.Data().indices).subspan(size_t(part.firstIndex), size_t(part.indexCount)))
        seatIndices.push_back(firstCorner + uint32_t(index));
    for (const PackedVertex& vertex : PackedVerticesOf(mesh)) corners.push_back({vertex, uint32_t(seat.number)});
    return seat;
}

void JoinedMeshes::SendIndices() {
    // A seat fixes its triangles, so the same seats in the same order need no upload. StartAfresh
    // clears `sentOrder`, since equal numbers could then stand for other meshes.
    if (std::ranges::equal(guests, sentOrder, {}, &Guest::seat)) return;
    sentOrder.clear();
    indices.clear();
    for (const Guest& guest : guests) {
        const auto first = seatIndices.begin() + guest.firstIndex;
        indices.insert(indices.end(), first, first + guest.member.part.indexCount);
        sentOrder.push_back(guest.seat);
    }
    // This goes to the buffer that the bound vertex array remembers, so Send must still have that
    // array bound.
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(uint32_t)), indices.data(),
                 GL_STREAM_DRAW);
}

void JoinedMeshes::SendPlaces() {
    // Two texels for each seat come first, then the rows. With 100 seats and 60 rows, the rows
    // start at texel 200 and the 260 texels take two lines of 256.
    const int firstRow = int(seats.size()) * TexelsOfSeat;
    const int height = (firstRow + int(rows.size()) + TexelsInRow - 1) / TexelsInRow;
    texels.resize(size_t(height * TexelsInRow));
    // Seats without a guest keep old texels; no index sent for this frame leads to their corners.
    for (const Guest& guest : guests) {
        texels[size_t(guest.seat * TexelsOfSeat)] = guest.member.tint;
        texels[size_t(guest.seat * TexelsOfSeat + 1)] =
            Vector4(guest.member.along.XYZ(), float(firstRow + guest.firstRow));
    }
    std::ranges::copy(rows, texels.begin() + firstRow);

    const bool isNew = texture.Make();
    glActiveTexture(GL_TEXTURE0 + TextureUnit);
    glBindTexture(GL_TEXTURE_2D, texture.Name());
    // Doubling the height spares a new allocation for each few seats more. Nearest filtering is
    // needed because 32-bit float textures can't be filtered in plain OpenGL ES 3.
    if (isNew || height > textureHeight) {
        textureHeight = height * 2;
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, TexelsInRow, textureHeight, 0, GL_RGBA, GL_FLOAT, nullptr);
    }
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, TexelsInRow, height, GL_RGBA, GL_FLOAT, texels.data());
    glActiveTexture(GL_TEXTURE0);
}

void JoinedMeshes::Draw(int firstIndex, int count) const {
    glActiveTexture(GL_TEXTURE0 + TextureUnit);
    glBindTexture(GL_TEXTURE_2D, texture.Name());
    glActiveTexture(GL_TEXTURE0);
    glBindVertexArray(array.Name());
    // The range promises the driver that no index goes beyond the corners sent. The offset is in
    // bytes: first index 300 starts at 1200.
    glDrawRangeElements(GL_TRIANGLES, 0, GLuint(cornerCount - 1), count, GL_UNSIGNED_INT,
                        reinterpret_cast<const void*>(size_t(firstIndex) * sizeof(uint32_t)));
}

}  // namespace engine
