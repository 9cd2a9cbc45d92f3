/*
 * Collects the parts of a picture, puts them in order and draws them, with calls merged where the
 * order allows. Begin empties the list, the Add functions append items and their instances, Finish
 * sorts, joins and uploads, and DrawSolid, DrawBlended or DrawInOrder then issue the calls. An
 * item's `instance` counts into `instances` until Finish copies these into `sorted` in drawing
 * order and renumbers the items. Equal items side by side become one instanced draw; small
 * different ones with the same paint are copied together into `joined`.
 */
#include "engine/picture/DrawList.h"

#include "engine/picture/DrawingTally.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cstddef>
#include <tuple>

namespace engine {
namespace {

const NameId colorName("_Color"), alongName("_Along");
constexpr int LastGround = 2;  // the last turn of what lies near the eye; sea and sky follow

// Of a mesh and its equals beside it. With more, a draw of their own is cheaper than copies of their triangles.
constexpr int MostCornersToJoin = 1200;
constexpr int MostChangesToJoin = 2;  // each change takes a new seat

// A block needs a draw of its own only where the shader reads something else from it than from those below. Tint and
// place on the track travel with the instances, and much is told to each renderer alike, such as how fast water runs.
const PropertyBlock* Needed(const PropertyBlock* block, const ShaderSource& source,
                            std::initializer_list<const PropertyBlock*> below) {
    using enum PropertyBlock::Value::Kind;
    // Values the shader does not know are no news; matrices and textures it knows count without a
    // comparison. A vector is compared with the first block below that has it, or with the
    // shader's default if none has. A renderer that sets 2 over a material with 2 therefore adds
    // nothing.
    const auto isNews = [&](const PropertyBlock::Value& value) {
        const ShaderSource::Default* const usual = source.FindDefault(value.name);
        if (!usual || value.kind == Matrix || value.kind == Texture) return usual != nullptr;
        for (const PropertyBlock* const other : below)
            if (const PropertyBlock::Value* const known = other ? other->Find(value.name) : nullptr)
                return value.vector != known->vector;
        return value.vector != usual->value;
    };
    // Null for a block without news lets IsPaintedLike compare items by pointer alone.
    return block && std::ranges::any_of(block->Values(), isNews) ? block : nullptr;
}

Vector4 ValueOf(const DrawList::Part& part, NameId name, Vector4 otherwise) {
    if (!part.material) return otherwise;
    for (const PropertyBlock* const block : {part.own, part.renderer, &part.material->Properties()})
        if (const PropertyBlock::Value* const value = block ? block->Find(name) : nullptr) return value->vector;
    return otherwise;
}

void SetRows(Vector4* rows, const Matrix4& m) {
    // The matrix is stored by columns; the translation ends up as the last number of each row. The
    // fourth row is left out, so this holds only for matrices where that is 0, 0, 0, 1.
    for (int row = 0; row < 3; ++row) rows[row] = {m.m[row], m.m[4 + row], m.m[8 + row], m.m[12 + row]};
}

// The sign of the determinant: a scale of (-1, 1, 1) gives -1 and turns the winding of the
// triangles round.
bool IsMirrored(const Matrix4& m) { return Dot(Cross(m.Column(0), m.Column(1)), m.Column(2)) < 0; }

const void* Offset(size_t bytes) { return reinterpret_cast<const void*>(bytes); }

// Replaces the whole content and leaves the buffer bound, which the attribute pointers set in
// Finish rely on.
void Fill(GLenum target, DeviceObject& buffer, const void* data, size_t bytes) {
    buffer.Make();
    glBindBuffer(target, buffer.Name());
    glBufferData(target, GLsizeiptr(bytes), data, GL_STREAM_DRAW);
}

}  // namespace

void DrawList::Begin(Vector3 newEye, Vector3 newForward) {
    eye = newEye, forward = newForward;
    items.clear();
    instances.clear();
    bones.clear();
    vertices.clear();
    indices.clear();
}

DrawList::Item& DrawList::NewItem(ShaderProgram& program, const Part& part, Vector3 at) {
    Item& item = items.emplace_back();
    item.program = &program;
    item.mesh = part.mesh;
    const PropertyBlock* const material = part.material ? &part.material->Properties() : nullptr;
    const PropertyBlock* const global = &ShaderValues::Global();
    item.own = Needed(part.own, program.Source(), {part.renderer, material, global});
    item.renderer = Needed(part.renderer, program.Source(), {material, global});
    item.material = Needed(material, program.Source(), {global});
    item.order = part.order;
    item.queue = part.material ? part.material->queue : 0;
    item.serial = int(items.size());
    // Measured along the view direction, so things side by side on one plane before the eye count
    // as equally far.
    item.distance = Dot(at - eye, forward);
    // The number of the instance that comes next: callers append theirs after NewItem, not before.
    item.instance = int(instances.size());
    return item;
}

DrawList::Instance DrawList::At(const Matrix4& place, const Part& part) {
    Instance instance{{}, ValueOf(part, colorName, {1, 1, 1, 1}), ValueOf(part, alongName, {0, 1, 0, 0})};
    SetRows(instance.rows, place);
    return instance;
}

bool DrawList::Adjust(Part& part) const {
    // With `only` set, the list takes a single submesh and paints it with that one material; the
    // blocks are dropped, so they cannot split the draws.
    if (!only) return true;
    if (part.submesh != onlySubmesh) return false;
    part.isEdge = false;
    part.material = only;
    part.own = part.renderer = nullptr;
    return true;
}

void DrawList::Add(Part part, std::span<const Matrix4> places, std::span<const Color32> tints) {
    if (!Adjust(part)) return;
    const Submesh submesh = part.mesh->GetSubmesh(part.submesh);
    if (submesh.indexCount <= 0 || places.empty()) return;
    ShaderProgram& program = ShaderProgram::Get(part.material->Shader(), false);
    Item& item =
        NewItem(part.isEdge ? program.Edges() : program, part, places[0].Point(part.mesh->LocalBounds().center));
    item.firstIndex = submesh.firstIndex;
    item.indexCount = submesh.indexCount;
    item.instanceCount = int(places.size());
    // The first place speaks for the whole batch, here and in the distance above, so the places of
    // one call must not mix mirrored and plain ones.
    item.isMirrored = IsMirrored(places[0]);
    // All start as copies of the first. The others then get their own rows, and tints go only as
    // far as their list does, so the rest keep the part's colour.
    instances.insert(instances.end(), places.size(), At(places[0], part));
    const std::span<Instance> added = std::span(instances).last(places.size());
    for (size_t i = 1; i < places.size(); ++i) SetRows(added[i].rows, places[i]);
    for (size_t i = 0; i < Min(places.size(), tints.size()); ++i) added[i].tint = LinearOf(tints[i]);
}

void DrawList::AddSkinned(Part part, std::span<const Matrix4> matrices) {
    if (!Adjust(part)) return;
    const Submesh submesh = part.mesh->GetSubmesh(part.submesh);
    if (submesh.indexCount <= 0 || matrices.empty()) return;
    Item& item = NewItem(ShaderProgram::Get(part.material->Shader(), true), part,
                         matrices[0].Point(part.mesh->LocalBounds().center));
    item.firstIndex = submesh.firstIndex;
    item.indexCount = submesh.indexCount;
    item.isMirrored = IsMirrored(matrices[0]);
    // With 18 rows in use this gives (18 + 15) / 16 * 16 = 32 rows of 16 bytes, so the next range
    // begins at byte 512.
    bones.resize((bones.size() + 15) / 16 * 16);  // ranges of a uniform buffer begin at multiples of 256 bytes
    item.bones = int(bones.size());
    // Bones beyond MaximumBones are left out, as the range bound in DrawOne has no room for more.
    item.boneCount = Min(int(matrices.size()), MaximumBones);
    bones.resize(bones.size() + size_t(item.boneCount) * 3);
    for (int i = 0; i < item.boneCount; ++i) SetRows(&bones[size_t(item.bones + i * 3)], matrices[size_t(i)]);
    // The bone matrices hold the place, so the instance gets a default one.
    instances.push_back(At({}, part));
}

DrawList::Room DrawList::AddFlat(const Flat& flat, int vertexCount, int indexCount, const Matrix4& m) {
    Part part;
    part.material = flat.material;
    part.renderer = flat.renderer;
    part.order = flat.order;
    Item& item = NewItem(
        ShaderProgram::Get(flat.material ? std::string_view(flat.material->Shader()) : flat.shader.Text(), false), part,
        flat.center);
    item.texture = flat.texture;
    item.firstIndex = int(indices.size());
    item.indexCount = indexCount;
    if (flat.clip) item.isClipped = true, item.clip = *flat.clip;
    instances.push_back(At(m, part));
    const size_t firstVertex = vertices.size();
    vertices.resize(firstVertex + size_t(vertexCount));
    indices.resize(indices.size() + size_t(indexCount));
    // The caller must write through these spans before the next AddFlat, which may move the
    // vectors. Indices count from the start of the whole vertex list, so the caller adds `first`
    // to each.
    return {std::span(vertices).subspan(firstVertex), std::span(indices).subspan(size_t(item.firstIndex)),
            uint32_t(firstVertex)};
}

void DrawList::AddOverAll(Texture* texture, Vector2 size) {
    const Room room = AddFlat({.texture = texture}, 3, 3);
    for (uint32_t i = 0; i < 3; ++i) {
        // One triangle with corners at 0 and at twice the size covers the whole rectangle: its far
        // corner (1, 1) lies just on the long edge. Texture coordinates run from 0 to 1 within the
        // rectangle.
        const Vector2 corner(i == 1 ? 2.0f : 0.0f, i == 2 ? 2.0f : 0.0f);
        room.vertices[i] = {Vector3(corner.x * size.x, corner.y * size.y, 0), corner, {}, {}};
        room.indices[i] = room.first + i;
    }
}

int DrawList::TrianglesAdded() const {
    int triangles = 0;
    for (const Item& item : items) triangles += item.indexCount / 3 * item.instanceCount;
    return triangles;
}

bool DrawList::Item::IsPaintedLike(const Item& b) const {
    // Sources are compared, not programs, so two programs of one source can still be joined.
    return &program->Source() == &b.program->Source() && material == b.material && own == b.own &&
           renderer == b.renderer && texture == b.texture && isMirrored == b.isMirrored && isClipped == b.isClipped &&
           (!isClipped || clip == b.clip);
}

// Tells whether one instanced draw can cover both: the same range of the same mesh. Items with
// bones never match, since each needs its own range of the bone buffer.
bool DrawList::Item::LooksLike(const Item& b) const {
    return mesh == b.mesh && firstIndex == b.firstIndex && bones < 0 && b.bones < 0 && !isJoined && !b.isJoined &&
           IsPaintedLike(b);
}

DrawList::Item DrawList::Join(std::span<const Item> members) {
    Item all = members[0];
    all.program = &all.program->Joined();
    all.isJoined = true;
    all.firstIndex = joined.IndexCount();
    for (const Item& item : members) {
        // Reads `instances`, so joining has to come before Finish renumbers the items.
        const Instance& instance = instances[size_t(item.instance)];
        joined.Add({.mesh = item.mesh,
                    .part = {item.firstIndex, item.indexCount},
                    .tint = instance.tint,
                    .along = instance.along,
                    .rows = item.bones < 0 ? std::span<const Vector4>(instance.rows)
                                           : std::span(bones).subspan(size_t(item.bones), size_t(item.boneCount) * 3)});
    }
    all.indexCount = joined.IndexCount() - all.firstIndex;
    return all;
}

// Where the order is free, small things wait for each other past the large ones of their material.
void DrawList::JoinSmall(std::vector<Item>& list, bool keepsOrder) {
    // The list is rewritten in place. `kept` cannot pass the reading position, because the items
    // waiting in `small` were read but not yet written.
    size_t kept = 0;
    const auto keepSmall = [&] {
        const auto isLikeFirst = [&](const Item& item) { return item.LooksLike(small[0]); };
        // A lone item, or copies of one mesh, stay as they are: Draw can make one instanced call
        // of them anyway.
        if (small.size() > 1 && !std::ranges::all_of(small, isLikeFirst)) list[kept++] = Join(small);
        else
            for (const Item& item : small) list[kept++] = item;
        small.clear();
    };
    for (size_t first = 0, end = 0; first < list.size(); first = end) {
        const Item item = list[first];
        int copies = item.instanceCount;
        for (end = first + 1; end < list.size() && item.mesh && item.LooksLike(list[end]); ++end)
            copies += list[end].instanceCount;
        // Four copies of a mesh with 300 vertices make 1200 and may be joined; five make 1500 and
        // are left to instancing. Comparing `copies` with the length of the run shuts out items
        // with several instances. A mesh with a skin must come with bones, and one that changes
        // often stays out.
        const bool isSmall = item.mesh && item.program->Source().joins && copies == int(end - first) &&
                             item.mesh->VertexCount() * copies <= MostCornersToJoin &&
                             (item.bones >= 0) == (item.mesh->GetSkin() != nullptr) &&
                             item.mesh->OnDevice().changes <= MostChangesToJoin;
        // Waiting items are written out when the paint changes, or before a large item if the
        // order has to hold.
        if (!small.empty() && (!item.IsPaintedLike(small[0]) || (keepsOrder && !isSmall))) keepSmall();
        for (size_t i = first; i < end; ++i) (isSmall ? small.emplace_back() : list[kept++]) = list[i];
    }
    keepSmall();
    list.resize(kept);
}

void DrawList::Sort(Sorting sorting) {
    solid.clear();
    onGround.clear();
    blended.clear();
    for (const Item& item : items) {
        const ShaderSource& source = item.program->Source();
        (source.blend == ShaderSource::Blend::Off ? solid : source.turn < 0 ? onGround : blended).push_back(item);
    }

    // Solid: equal things side by side, so that they become one draw; those that hide much first. What is far and has
    // no turn of its own comes after near things and the ground, which often hide it.
    constexpr float far = 40;
    // A thing 50 metres away without a turn of its own gets 2.5, after the turns up to 2 and
    // before 3.
    const auto turn = [](const Item& i) {
        const int own = i.program->Source().turn;
        return own == 0 && i.distance > far ? LastGround + 0.5f : float(own);
    };
    // Pointers serve only to bring equal things together. For sources that join, the first
    // distance is 0, so items are grouped by mesh and the last entry then sorts the copies from
    // near to far.
    const auto state = [&](const Item& i) {
        const float distance = i.program->Source().joins ? 0 : i.distance;  // large things: the nearest hides others
        return std::tuple(turn(i), &i.program->Source(), i.material, i.own, i.renderer, i.isMirrored, distance, i.mesh,
                          i.firstIndex, i.distance);
    };
    std::sort(solid.begin(), solid.end(), [&](const Item& a, const Item& b) { return state(a) < state(b); });
    // Blended: by queue and order, and from far to near; what lies on the ground by turns, with equal ones side by side.
    if (sorting != Sorting::ByDistance) return;
    for (std::vector<Item>* const list : {&onGround, &blended})
        std::sort(list->begin(), list->end(), [](const Item& a, const Item& b) {
            const auto place = [](const Item& i) {
                const int turn = i.program->Source().turn;
                // The distance is negated to put far things first, and the serial settles ties,
                // since std::sort does not keep the order of equals.
                return std::tuple(turn, i.queue, i.order, turn < 0 ? i.mesh : nullptr, -i.distance, i.serial);
            };
            return place(a) < place(b);
        });
}

void DrawList::Finish(Sorting sorting) {
    counts = {};
    Sort(sorting);
    if (!Device::Context() || items.empty()) return;
    joined.Begin();
    if (joinsEqual) {
        JoinSmall(solid, false);
        JoinSmall(onGround, true);
        JoinSmall(blended, true);
    }
    joined.Send();

    sorted.clear();
    sortedIndices.clear();
    for (std::vector<Item>* const list : {&solid, &onGround, &blended})
        for (Item& item : *list) {
            if (!item.mesh) {  // flat triangles in the order of drawing: then equal ones side by side are one draw
                const auto own = indices.begin() + item.firstIndex;
                item.firstIndex = int(sortedIndices.size());
                sortedIndices.insert(sortedIndices.end(), own, own + item.indexCount);
            }
            // Instances are copied in drawing order, so those of equal neighbours adjoin: counts
            // of 3 and 2 land at 0 and 3, and one draw of 5 from 0 covers both.
            const size_t first = size_t(item.instance);
            item.instance = int(sorted.size());
            sorted.insert(sorted.end(), instances.begin() + ptrdiff_t(first),
                          instances.begin() + ptrdiff_t(first) + item.instanceCount);
        }
    Fill(GL_ARRAY_BUFFER, instanceBuffer, sorted.data(), sorted.size() * sizeof(Instance));
    if (!bones.empty()) {
        bones.resize(bones.size() + MaximumBones * 3);  // a bound range is as long as the shader's block
        Fill(GL_UNIFORM_BUFFER, boneBuffer, bones.data(), bones.size() * sizeof(Vector4));
    }
    if (!indices.empty()) {
        const bool isNew = flatArray.Make();
        // Bound before the fills, because the vertex array that is bound remembers the element
        // buffer.
        glBindVertexArray(flatArray.Name());
        Fill(GL_ARRAY_BUFFER, flatVertices, vertices.data(), vertices.size() * sizeof(FlatVertex));
        Fill(GL_ELEMENT_ARRAY_BUFFER, flatIndices, sortedIndices.data(), sortedIndices.size() * sizeof(uint32_t));
        // The buffers keep their names from frame to frame within a context, so the attributes are
        // set only for a new array.
        if (isNew) {
            const auto point = [](int attribute, int parts, GLenum kind, bool normalised, size_t offset) {
                glEnableVertexAttribArray(GLuint(attribute));
                glVertexAttribPointer(GLuint(attribute), parts, kind, normalised, sizeof(FlatVertex), Offset(offset));
            };
            point(AtPosition, 3, GL_FLOAT, false, offsetof(FlatVertex, position));
            point(AtUv, 2, GL_FLOAT, false, offsetof(FlatVertex, uv));
            point(AtColor, 4, GL_UNSIGNED_BYTE, true, offsetof(FlatVertex, color));
            point(AtSurface, 4, GL_UNSIGNED_BYTE, true, offsetof(FlatVertex, extra));
        }
        glBindVertexArray(0);
    }
}

void DrawList::SetState(const Item& item) const {
    const ShaderSource& source = item.program->Source();
    const auto set = [](GLenum what, bool on) { on ? glEnable(what) : glDisable(what); };
    set(GL_CULL_FACE, source.cull && item.mesh);
    glFrontFace(item.isMirrored ? GL_CCW : GL_CW);
    set(GL_BLEND, source.blend != ShaderSource::Blend::Off);
    switch (source.blend) {  // colours come weighed with their alpha
        case ShaderSource::Blend::Off: break;
        case ShaderSource::Blend::Alpha: glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
        case ShaderSource::Blend::Add: glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE); break;
        case ShaderSource::Blend::Multiply: glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE); break;
    }
    set(GL_DEPTH_TEST, hasDepth && source.depthRead);
    glDepthFunc(GL_LEQUAL);  // the sky lies on the far plane
    glDepthMask(hasDepth && source.depthWrite && source.blend == ShaderSource::Blend::Off);
    set(GL_SCISSOR_TEST, item.isClipped);
    if (item.isClipped) {
        // Rounded outwards: 10.4 to 20.2 becomes 10 to 21, a width of 11. glScissor refuses
        // negative sizes, hence the Max.
        const int left = FloorToInt(item.clip.x), bottom = FloorToInt(item.clip.y);
        glScissor(left, bottom, Max(CeilToInt(item.clip.Right()) - left, 0),
                  Max(CeilToInt(item.clip.Top()) - bottom, 0));
    }
}

void DrawList::DrawOne(const Item& item, int instanceCount) {
    const Instance& instance = sorted[size_t(item.instance)];
    int indexCount = item.indexCount;
    if (item.isJoined) {
        joined.Draw(item.firstIndex, indexCount);
    } else if (item.mesh) {
        const Mesh::Uploaded& uploaded = item.mesh->OnDevice();
        glBindVertexArray(uploaded.array.Name());
        glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer.Name());
        // OpenGL ES 3.0 has no first instance in its draw call, so the pointers themselves begin
        // at the item's instance. This relies on Instance being a row of Vector4s in the order of
        // the attribute numbers from AtPlace to AtAlong.
        for (int row = 0; row <= AtAlong - AtPlace; ++row)
            glVertexAttribPointer(GLuint(AtPlace + row), 4, GL_FLOAT, false, sizeof(Instance),
                                  Offset(size_t(item.instance) * sizeof(Instance) + size_t(row) * sizeof(Vector4)));
        if (item.bones >= 0)
            glBindBufferRange(GL_UNIFORM_BUFFER, 1, boneBuffer.Name(), GLintptr(size_t(item.bones) * sizeof(Vector4)),
                              GLsizeiptr(MaximumBones * 3 * sizeof(Vector4)));
        const size_t width = uploaded.wideIndices ? 4 : 2;
        glDrawElementsInstanced(GL_TRIANGLES, indexCount, uploaded.wideIndices ? GL_UNSIGNED_INT : GL_UNSIGNED_SHORT,
                                Offset(size_t(item.firstIndex) * width), instanceCount);
    } else {
        glBindVertexArray(flatArray.Name());
        // These attributes have no array in flatArray, so one constant serves for all vertices of
        // the draw.
        for (int row = 0; row < 3; ++row) glVertexAttrib4fv(GLuint(AtPlace + row), &instance.rows[row].x);
        glVertexAttrib4fv(AtTint, &instance.tint.x);
        glVertexAttrib4fv(AtAlong, &instance.along.x);
        // With the range, drivers need not search for it.
        glDrawRangeElements(GL_TRIANGLES, 0, GLuint(vertices.size() - 1), indexCount, GL_UNSIGNED_INT,
                            Offset(size_t(item.firstIndex) * 4));
    }
    ++counts.calls;
    counts.triangles += indexCount / 3 * instanceCount;
    DrawingTally::AddCall(*item.program, item.isJoined ? nullptr : item.mesh, indexCount / 3 * instanceCount);
}

void DrawList::Draw(std::vector<Item>& wanted) {
    for (size_t i = 0; i < wanted.size();) {
        Item item = wanted[i];
        int instanceCount = item.instanceCount;
        size_t next = i + 1;
        for (; joinsEqual && next < wanted.size(); ++next) {
            const Item& other = wanted[next];
            if (item.mesh) {
                if (!item.LooksLike(other)) break;
                instanceCount += other.instanceCount;
            } else {  // flat triangles join where they lie side by side
                // Given the same firstIndex, so that LooksLike compares only the paint; then the
                // ranges must touch and the instances be equal. Indices 0 to 5 followed by 6 to 11
                // become one draw of 12.
                Item same = other;
                same.firstIndex = item.firstIndex;
                if (!item.LooksLike(same) || other.firstIndex != item.firstIndex + item.indexCount ||
                    !(sorted[size_t(item.instance)] == sorted[size_t(other.instance)]))
                    break;
                item.indexCount += other.indexCount;
            }
        }
        item.program->Use();
        item.program->SetValues({item.own, item.renderer, item.material}, item.texture);
        SetState(item);
        DrawOne(item, instanceCount);
        i = next;
    }
    glBindVertexArray(0);
    // Clearing a target obeys the scissor and the depth mask, so both are put back.
    glDisable(GL_SCISSOR_TEST);
    glDepthMask(true);
}

void DrawList::DrawSolid() {
    Draw(solid);
    Draw(onGround);
}
void DrawList::DrawBlended() { Draw(blended); }
void DrawList::DrawInOrder() {
    // Neither tests nor writes depth while this is off; solid and onGround are not drawn here.
    hasDepth = false;
    Draw(blended);
    hasDepth = true;
}

}  // namespace engine
