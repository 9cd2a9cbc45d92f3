#include "engine/picture/Targets.h"

#include "engine/input/Screen.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Uploads.h"
#include "engine/picture/Window.h"

#include <GLES3/gl3.h>

namespace engine {
namespace {

struct Smooth {
    std::unique_ptr<RenderTexture> screen;
    bool isSmooth = true;
    std::optional<int> samples;
};
Smooth& The() {
    static auto* const smooth = new Smooth;
    return *smooth;
}

// Smooth edges on the screen need a target of their own: what the window offers cannot be changed, nor read back
// everywhere. Null: the window itself. Where a processor draws, only pictures that are kept are worth the time.
RenderTexture* ScreenTarget() {
    const int samples = Window::IsPictureWanted()                 ? 4
                        : Device::IsSoftware() || !The().isSmooth ? 0
                                                                  : The().samples.value_or(Quality::AntiAliasing());
    if (samples < 2) return nullptr;
    std::unique_ptr<RenderTexture>& target = The().screen;
    if (!target || target->Samples() != samples)
        target.reset(&RenderTexture::Create("Screen", Screen::Width(), Screen::Height(), samples));
    if (target->Width() != Screen::Width() || target->Height() != Screen::Height())
        target->Resize(Screen::Width(), Screen::Height());
    return target.get();
}

void AttachBuffers(const RenderTexture& target, Texture::Uploaded& on) {
    GLint most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    const GLsizei samples = target.Samples() > 1 ? Min(target.Samples(), int(most)) : 0;
    on.samples.Make();
    on.depth.Make();
    glBindRenderbuffer(GL_RENDERBUFFER, on.samples.Name());
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, target.Width(), target.Height());
    glBindRenderbuffer(GL_RENDERBUFFER, on.depth.Name());
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, target.Width(), target.Height());
    glBindFramebuffer(GL_FRAMEBUFFER, on.drawn.Name());
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, on.samples.Name());
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, on.depth.Name());
}

}  // namespace

void Targets::SetSamples(std::optional<int> samples) { The().samples = samples; }
void Targets::SetSmooth(bool smooth) { The().isSmooth = smooth; }

void Targets::Bind(RenderTexture* target) {
    if (!target) target = ScreenTarget();
    if (!target) return glBindFramebuffer(GL_FRAMEBUFFER, 0);
    Texture::Uploaded& on = target->OnDevice();
    if (on.drawn.Make()) {
        AttachBuffers(*target, on);
        if (target != The().screen.get()) {
            on.resolved.Make();
            glBindFramebuffer(GL_FRAMEBUFFER, on.resolved.Name());
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, on.texture.Name(), 0);
        }
    }
    glBindFramebuffer(GL_FRAMEBUFFER, on.drawn.Name());
}

void Targets::Finish(RenderTexture* target) {
    const bool isScreen = !target;
    if (isScreen) target = ScreenTarget();
    if (target) {
        Texture::Uploaded& on = target->OnDevice();
        const int width = target->Width(), height = target->Height();
        glBindFramebuffer(GL_READ_FRAMEBUFFER, on.drawn.Name());
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, isScreen ? 0 : on.resolved.Name());
        glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        // Spares phones from writing them to memory. More may be drawn into a texture later in the frame.
        const GLenum over[] = {GL_DEPTH_ATTACHMENT, GL_COLOR_ATTACHMENT0};
        glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, isScreen ? 2 : 1, over);
    }
    if (isScreen) {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        const GLenum depth = GL_DEPTH;
        glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, &depth);
    }
}

void Targets::Clear(const Rect& rect, bool color, bool depth, Color value) {
    if (!color && !depth) return;
    glEnable(GL_SCISSOR_TEST);
    glScissor(RoundToInt(rect.x), RoundToInt(rect.y), RoundToInt(rect.width), RoundToInt(rect.height));
    glDepthMask(true);
    glClearColor(value.r * value.a, value.g * value.a, value.b * value.a, value.a);
    glClear((color ? GLbitfield(GL_COLOR_BUFFER_BIT) : 0u) | (depth ? GLbitfield(GL_DEPTH_BUFFER_BIT) : 0u));
    glDisable(GL_SCISSOR_TEST);
}

}  // namespace engine
