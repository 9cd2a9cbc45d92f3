// Inside the picture room: the graphics context and what lives on it. Everything on the device belongs to
// one context; when that is lost, its handles become empty and whoever needs them fills them anew.
#pragma once

#include <cstdint>
#include <string>
#include <utility>

namespace engine {

class Device {
public:
    static uint32_t Context() { return context; }  // 0: none; another number after each loss
    static void Begin();                           // a new context is current
    static void End();                             // it is gone, or about to be

    static const std::string& Name() { return name; }
    static const std::string& Api() { return api; }
    static bool IsSoftware() { return isSoftware; }  // a processor draws, for want of a graphics device

private:
    static inline uint32_t context = 0, last = 0;
    static inline bool isSoftware = false;
    static inline std::string name = "none", api = "none";
};

// One object on the device. Made at its first use, deleted with its owner.
class DeviceObject {
public:
    enum class Kind : uint8_t { Buffer, VertexArray, Texture, Framebuffer, Renderbuffer, Program };

    explicit DeviceObject(Kind kind) : kind(kind) {}
    DeviceObject(DeviceObject&& other) noexcept
        : kind(other.kind), name(std::exchange(other.name, 0)), context(other.context) {}
    DeviceObject& operator=(DeviceObject&& other) noexcept {
        std::swap(name, other.name);
        std::swap(context, other.context);
        return *this;
    }
    ~DeviceObject() { Release(); }

    bool Exists() const { return name != 0 && context == Device::Context(); }
    uint32_t Name() const { return name; }
    bool Make();  // false: it was there already
    void Take(uint32_t madeElsewhere);
    void Release();

private:
    Kind kind;
    uint32_t name = 0, context = 0;
};

}  // namespace engine
