#include "engine/picture/Targets.h"

#include "engine/core/Log.h"
#include "engine/input/Screen.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Uploads.h"
#include "engine/picture/Window.h"

#include <SDL2/SDL_video.h>

#include <GLES3/gl3.h>

#include <GLES2/gl2ext.h>

namespace engine {
namespace {

struct Smooth {
    std::unique_ptr<RenderTexture> screen;
    Vector2 boundSize;
    bool isSmooth = true;
    std::optional<int> samples;
    uint32_t refusedBy = 0;  // the context whose device cannot draw apart from the window
};
Smooth& The() {
    static auto* const smooth = new Smooth;
    return *smooth;
}

// Several samples for each pixel of a texture, of which only what they come to leaves the chip. Null where a device
// doesn't know that.
struct ChipSamples {
    uint32_t context = 0;
    PFNGLRENDERBUFFERSTORAGEMULTISAMPLEEXTPROC store = nullptr;
    PFNGLFRAMEBUFFERTEXTURE2DMULTISAMPLEEXTPROC attach = nullptr;
};
ChipSamples& OnChip() {
    static ChipSamples found;
    if (found.context == Device::Context()) return found;
    found = {.context = Device::Context()};
    if (!SDL_GL_ExtensionSupported("GL_EXT_multisampled_render_to_texture")) return found;
    const auto find = [](auto& function, const char* name) {
        function = reinterpret_cast<std::remove_reference_t<decltype(function)>>(SDL_GL_GetProcAddress(name));
    };
    find(found.store, "glRenderbufferStorageMultisampleEXT");
    find(found.attach, "glFramebufferTexture2DMultisampleEXT");
    if (!found.store) found.attach = nullptr;
    return found;
}

// Smooth edges on the screen need a target of their own: what the window offers cannot be changed, nor read back
// everywhere. Null: the window itself. Where a processor draws, only pictures that are kept are worth the time.
RenderTexture* ScreenTarget() {
    const bool isCheap = The().isSmooth && !Device::IsSoftware() && OnChip().attach;
    const int samples = Window::IsPictureWanted() ? 4 : isCheap ? The().samples.value_or(Quality::AntiAliasing()) : 0;
    if (samples < 2 || The().refusedBy == Device::Context()) return nullptr;
    std::unique_ptr<RenderTexture>& target = The().screen;
    if (!target || target->Samples() != samples)
        target.reset(&RenderTexture::Create("Screen", Screen::Width(), Screen::Height(), samples));
    if (target->Width() != Screen::Width() || target->Height() != Screen::Height())
        target->Resize(Screen::Width(), Screen::Height());
    return target.get();
}

// False: the device refuses to draw into it, and would leave it black.
bool AttachBuffers(const RenderTexture& target, Texture::Uploaded& on) {
    GLint most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    const GLsizei samples = target.Samples() > 1 ? Min(target.Samples(), int(most)) : 0;
    const bool staysOnChip = samples > 0 && OnChip().attach;
    const auto storage = staysOnChip ? OnChip().store : &glRenderbufferStorageMultisample;
    on.resolved.Make();
    glBindFramebuffer(GL_FRAMEBUFFER, on.resolved.Name());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, on.texture.Name(), 0);

    on.depth.Make();
    glBindRenderbuffer(GL_RENDERBUFFER, on.depth.Name());
    storage(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, target.Width(), target.Height());
    glBindFramebuffer(GL_FRAMEBUFFER, on.drawn.Name());
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, on.depth.Name());
    if (staysOnChip) {
        OnChip().attach(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, on.texture.Name(), 0, samples);
    } else if (samples == 0) {
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, on.texture.Name(), 0);
    } else {
        on.samples.Make();
        glBindRenderbuffer(GL_RENDERBUFFER, on.samples.Name());
        storage(GL_RENDERBUFFER, samples, GL_RGBA8, target.Width(), target.Height());
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, on.samples.Name());
    }
    GLint color = GL_NONE;  // a refused one leaves nothing behind, and the depth alone counts as complete
    glGetFramebufferAttachmentParameteriv(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_FRAMEBUFFER_ATTACHMENT_OBJECT_TYPE,
                                          &color);
    return color != GL_NONE && glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
}

// Leaves out what the device has just refused, for as long as the context lasts. False: nothing is left to try.
bool TakePlainerWay(const RenderTexture& target) {
    const bool isScreen = &target == The().screen.get();
    if (target.Samples() > 1 && OnChip().attach) {
        Log::Warning("the device refuses samples that stay on its chip; edges get rougher");
        OnChip().attach = nullptr;
    } else if (isScreen) {
        Log::Warning("the device refuses a target of {0} samples; the window is drawn on instead", target.Samples());
        The().refusedBy = Device::Context();
    } else {
        Log::Error("the device refuses to draw into the texture '{0}'", target.Name());
        return false;
    }
    if (isScreen) The().screen.reset();
    else target.OnDevice().drawn.Release();
    return true;
}

}  // namespace

void Targets::SetSamples(std::optional<int> samples) { The().samples = samples; }
void Targets::SetSmooth(bool smooth) { The().isSmooth = smooth; }

void Targets::Bind(RenderTexture* wanted) {
    RenderTexture* const target = wanted ? wanted : ScreenTarget();
    The().boundSize = target ? target->Size() : Screen::Size();
    if (!target) return glBindFramebuffer(GL_FRAMEBUFFER, 0);
    Texture::Uploaded& on = target->OnDevice();
    if (on.drawn.Make() && !AttachBuffers(*target, on) && TakePlainerWay(*target)) return Bind(wanted);
    glBindFramebuffer(GL_FRAMEBUFFER, on.drawn.Name());
}

void Targets::Finish(RenderTexture& target) {
    Texture::Uploaded& on = target.OnDevice();
    const int width = target.Width(), height = target.Height();
    const GLenum depth = GL_DEPTH_ATTACHMENT, color = GL_COLOR_ATTACHMENT0;
    glBindFramebuffer(GL_FRAMEBUFFER, on.drawn.Name());
    glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, &depth);  // before the copy, which ends the pass
    if (!on.samples.Exists()) return;                    // it was drawn into the texture
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, on.resolved.Name());
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    // More may be drawn into other textures later in the frame.
    if (&target == The().screen.get()) glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 1, &color);
}

Texture* Targets::BeginWindow() {
    RenderTexture* const apart = ScreenTarget();
    if (apart) Finish(*apart);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    The().boundSize = Screen::Size();
    if (apart) ClearAll();
    return apart;
}

void Targets::EndWindow() {
    const GLenum depth = GL_DEPTH;
    glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, &depth);
}

void Targets::ClearAll() {
    const Vector2 size = The().boundSize;
    Clear({0, 0, size.x, size.y}, true, true, Color::Black());
}

void Targets::Clear(const Rect& rect, bool color, bool depth, Color value) {
    if (!color && !depth) return;
    const bool isPart = rect.x > 0 || rect.y > 0 || rect.Size() != The().boundSize;
    if (isPart) glEnable(GL_SCISSOR_TEST);
    glScissor(RoundToInt(rect.x), RoundToInt(rect.y), RoundToInt(rect.width), RoundToInt(rect.height));
    glDepthMask(true);
    glClearColor(value.r * value.a, value.g * value.a, value.b * value.a, value.a);
    glClear((color ? GLbitfield(GL_COLOR_BUFFER_BIT) : 0u) | (depth ? GLbitfield(GL_DEPTH_BUFFER_BIT) : 0u));
    glDisable(GL_SCISSOR_TEST);
}

}  // namespace engine
