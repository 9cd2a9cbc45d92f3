#include "engine/picture/Uploads.h"

#include <GLES3/gl3.h>

#include <cstddef>

namespace engine {
namespace {

uint32_t PackNormal(Vector3 n) {
    const auto part = [](float x) {
        return uint32_t(int(Clamp(x, -1.0f, 1.0f) * 511.0f + (x < 0 ? -0.5f : 0.5f)) & 1023);
    };
    return part(n.x) | part(n.y) << 10 | part(n.z) << 20;
}

// Kept between uploads, so that moving meshes cost no allocation.
std::vector<PackedVertex>& Vertices() {
    static auto* const vertices = new std::vector<PackedVertex>;
    return *vertices;
}
std::vector<uint16_t>& ShortIndices() {
    static auto* const indices = new std::vector<uint16_t>;
    return *indices;
}
std::vector<Color32>& Rows() {
    static auto* const rows = new std::vector<Color32>;
    return *rows;
}

}  // namespace

const std::vector<PackedVertex>& PackedVerticesOf(const Mesh& mesh) {
    const MeshData& data = mesh.Data();
    const Skin* const skin = mesh.GetSkin();
    const size_t count = data.vertices.size();
    std::vector<PackedVertex>& packed = Vertices();
    packed.resize(count);
    const bool normals = data.normals.size() == count, uvs = data.uvs.size() == count,
               colors = data.colors.size() == count, surfaces = data.surfaces.size() == count,
               bones = skin && skin->weights.size() == count;
    for (size_t i = 0; i < count; ++i)
        packed[i] = {data.vertices[i],
                     PackNormal(normals ? data.normals[i] : Vector3::Up()),
                     uvs ? data.uvs[i] : Vector2(),
                     colors ? data.colors[i] : Color32(),
                     surfaces ? data.surfaces[i] : Vinyl,
                     bones ? skin->weights[i] : BoneWeights()};
    return packed;
}

void PointAtPackedVertices(size_t stride) {
    const auto point = [&](int attribute, int parts, GLenum kind, bool normalised, size_t offset) {
        glEnableVertexAttribArray(GLuint(attribute));
        glVertexAttribPointer(GLuint(attribute), parts, kind, normalised, GLsizei(stride),
                              reinterpret_cast<const void*>(offset));
    };
    point(AtPosition, 3, GL_FLOAT, false, offsetof(PackedVertex, position));
    point(AtNormal, 4, GL_INT_2_10_10_10_REV, true, offsetof(PackedVertex, normal));
    point(AtUv, 2, GL_FLOAT, false, offsetof(PackedVertex, uv));
    point(AtColor, 4, GL_UNSIGNED_BYTE, true, offsetof(PackedVertex, color));
    point(AtSurface, 4, GL_UNSIGNED_BYTE, true, offsetof(PackedVertex, surface));
    point(AtWeights, 4, GL_UNSIGNED_BYTE, true, offsetof(PackedVertex, bones) + offsetof(BoneWeights, weights));
    glEnableVertexAttribArray(AtBones);
    glVertexAttribIPointer(AtBones, 4, GL_UNSIGNED_BYTE, GLsizei(stride),
                           reinterpret_cast<const void*>(offsetof(PackedVertex, bones)));
}

void Mesh::Uploaded::Refresh(const Mesh& mesh) {
    const bool isNew = array.Make();
    if (!isNew && !isOld) return;
    static uint32_t lastEdition = 0;
    isOld = false;
    edition = ++lastEdition;
    changes = isNew ? 0 : changes + 1;
    vertices.Make();
    indices.Make();
    glBindVertexArray(array.Name());
    glBindBuffer(GL_ARRAY_BUFFER, vertices.Name());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices.Name());

    const MeshData& data = mesh.Data();
    const std::vector<PackedVertex>& packed = PackedVerticesOf(mesh);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(packed.size() * sizeof(PackedVertex)), packed.data(), GL_STATIC_DRAW);
    wideIndices = data.vertices.size() > 65536;
    if (wideIndices) {
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(data.indices.size() * 4), data.indices.data(), GL_STATIC_DRAW);
    } else {
        ShortIndices().assign(data.indices.begin(), data.indices.end());
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(data.indices.size() * 2), ShortIndices().data(),
                     GL_STATIC_DRAW);
    }
    if (isNew) {
        PointAtPackedVertices(sizeof(PackedVertex));
        for (int row = AtPlace; row <= AtAlong; ++row) {  // pointed at the instances by each draw
            glEnableVertexAttribArray(GLuint(row));
            glVertexAttribDivisor(GLuint(row), 1);
        }
    }
    glBindVertexArray(0);
}

void Texture::Uploaded::Refresh(const Texture& source) {
    const bool isNew = texture.Make();
    const bool isDrawn = dynamic_cast<const RenderTexture*>(&source) != nullptr;
    const bool resized = isNew || width != source.width || height != source.height;
    if (!resized && (isDrawn || right <= left || top <= bottom)) return;
    glBindTexture(GL_TEXTURE_2D, texture.Name());
    if (resized) {
        width = source.width, height = source.height;
        left = 0, bottom = 0, right = width, top = height;
        drawn.Release();  // made again with the new size
        const GLint wrap = source.settings.wrap == TextureWrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
        const bool smooth = source.settings.filter == TextureFilter::Smooth;
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                        source.settings.mipmaps ? GL_LINEAR_MIPMAP_NEAREST
                        : smooth                ? GL_LINEAR
                                                : GL_NEAREST);
    }
    if (source.settings.mipmaps && !isDrawn) {  // not left to the driver, which may compile code for it first
        PictureFile picture{.width = width, .height = height, .levels = std::exchange(source.levels, {})};
        if (picture.levels.empty()) {
            picture.pixels.assign(source.Pixels().begin(), source.Pixels().end());
            picture.MakeLevels(source.settings.isColor);
        }
        for (size_t i = 0; i < picture.levels.size(); ++i)
            glTexImage2D(GL_TEXTURE_2D, GLint(i), GL_RGBA8, Max(width >> i, 1), Max(height >> i, 1), 0, GL_RGBA,
                         GL_UNSIGNED_BYTE, picture.levels[i].data());
        left = width, bottom = height, right = 0, top = 0;
        return;
    }
    if (resized) glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    const std::span<const Color32> pixels = source.Pixels();
    if (!isDrawn && pixels.size() == size_t(width) * size_t(height)) {
        std::vector<Color32>& rows = Rows();
        rows.clear();
        for (int y = bottom; y < top; ++y) {
            const Color32* const row = pixels.data() + size_t(y) * size_t(width);
            rows.insert(rows.end(), row + left, row + right);
        }
        if (source.settings.isColor)
            for (Color32& c : rows)
                if (c.a != 255) c = {(c.r * c.a + 127) / 255, (c.g * c.a + 127) / 255, (c.b * c.a + 127) / 255, c.a};
        glTexSubImage2D(GL_TEXTURE_2D, 0, left, bottom, right - left, top - bottom, GL_RGBA, GL_UNSIGNED_BYTE,
                        rows.data());
    }
    left = width, bottom = height, right = 0, top = 0;
}

void RenderTexture::Read() {
    pixels.assign(size_t(width) * size_t(height), Color32(0, 0, 0, 0));
    if (!Device::Context()) return;
    GLint before = 0;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &before);
    OnDevice().resolved.Make();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, OnDevice().resolved.Name());
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    glBindFramebuffer(GL_READ_FRAMEBUFFER, GLuint(before));
    for (Color32& c : pixels)  // what was drawn is multiplied with its alpha already
        if (c.a > 0 && c.a < 255)
            c = {Min(c.r * 255 / c.a, 255), Min(c.g * 255 / c.a, 255), Min(c.b * 255 / c.a, 255), c.a};
}

}  // namespace engine
