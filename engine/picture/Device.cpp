/*
 * Numbers each graphics context and ties device objects to the number under which they were made.
 * Begin gives out a new number and End sets it to 0, so older handles stop existing without being
 * visited one by one.
 */
#include "engine/picture/Device.h"

#include <GLES3/gl3.h>

namespace engine {

void Device::Begin() {
    context = ++last;
    const auto text = [](GLenum what) {
        // glGetString may return null, and a string must not be built from that.
        const auto* const given = reinterpret_cast<const char*>(glGetString(what));
        return std::string(given ? given : "unknown");
    };
    name = text(GL_RENDERER);
    api = text(GL_VERSION);
    isSoftware = name.find("llvmpipe") != std::string::npos || name.find("softpipe") != std::string::npos;
}

void Device::End() {
    context = 0;
    isSoftware = false;
}

bool DeviceObject::Make() {
    if (Exists()) return false;
    context = Device::Context();
    switch (kind) {
        case Kind::Buffer: glGenBuffers(1, &name); break;
        case Kind::VertexArray: glGenVertexArrays(1, &name); break;
        case Kind::Texture: glGenTextures(1, &name); break;
        case Kind::Framebuffer: glGenFramebuffers(1, &name); break;
        case Kind::Renderbuffer: glGenRenderbuffers(1, &name); break;
        case Kind::Program: name = glCreateProgram(); break;
    }
    return true;
}

void DeviceObject::Take(uint32_t madeElsewhere) {
    Release();
    name = madeElsewhere;
    context = Device::Context();
}

void DeviceObject::Release() {
    // Names from a lost context are only forgotten: the new context may have given the same
    // numbers to other objects, and deleting would hit those.
    if (Exists()) {
        switch (kind) {
            case Kind::Buffer: glDeleteBuffers(1, &name); break;
            case Kind::VertexArray: glDeleteVertexArrays(1, &name); break;
            case Kind::Texture: glDeleteTextures(1, &name); break;
            case Kind::Framebuffer: glDeleteFramebuffers(1, &name); break;
            case Kind::Renderbuffer: glDeleteRenderbuffers(1, &name); break;
            case Kind::Program: glDeleteProgram(name); break;
        }
    }
    name = 0;
}

}  // namespace engine
