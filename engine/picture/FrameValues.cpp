/*
 * Fills the block of values that shaders share and puts it on the device. Send derives it from a
 * camera and SendFlat from a size in pixels; both then let SetEnvironment add light, fog, sky and
 * sea before Upload. What was sent stays in force until the next call, so it has to precede the
 * drawing that relies on it.
 */
#include "engine/picture/FrameValues.h"

#include "engine/core/Time.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Device.h"
#include "engine/picture/Shader.h"
#include "engine/picture/StudioLight.h"

#include <GLES3/gl3.h>

namespace engine {
namespace {

Vector4 With(Vector4 color, float w) { return {color.x, color.y, color.z, w}; }

void SetEnvironment(FrameValues& values, const EnvironmentSettings& now) {
    // Compared by address: the scene's light applies just to the environment in force, not to
    // another one that StudioLight chose for a camera.
    const Light* const light = &now == &Environment::Current() ? Light::First() : nullptr;
    Vector3 toSun = now.toSun.Normalized(), sun = now.sun;
    if (light) {
        // The light shines along its forward axis, so the way to the sun is the opposite.
        if (light->turnsSun) toSun = -light->Owner().Forward();
        const Vector4 color = LinearOf(light->color) * light->intensity;
        sun = sun * color.XYZ();
    }
    values.toSun = Vector4(toSun);
    values.sun = Vector4(sun);
    values.shade = Vector4(now.shade);
    values.bounce = Vector4(now.bounce);
    values.ambient = Vector4(now.ambient);
    values.forward.w = now.seaLevel;
    values.rim = With(LinearOf(now.rimColor), now.rimStrength);
    values.glint = LinearOf(now.glintColor);
    values.fog = With(LinearOf(now.fogColor), now.fog ? now.fogMaximum : 0);
    // Reads eye, which the caller must have set. With clearerEvery 100, an eye 100 above the sea
    // gets sight 2, so a fog from 200 to 2200 runs from 400 to 4400. Below the sea sight stays 1.
    const float height = Max(values.eye.y - now.seaLevel, 0.0f);
    const float sight = now.clearerEvery > 0 ? 1 + height / now.clearerEvery : 1;
    // The smallest span of 0.01 prevents a division by zero where start and end meet. The last
    // value is 0 for linear fog and above 0 otherwise, so it also tells the mode.
    values.fogRange = {now.fogStart * sight, 1 / Max((now.fogEnd - now.fogStart) * sight, 0.01f), sight,
                       now.fogMode == FogMode::Linear ? 0 : Max(now.fogDensity, 1e-9f)};
    values.skyLow = LinearOf(now.skyLow);
    values.skyMiddle = LinearOf(now.skyMiddle);
    values.skyTop = LinearOf(now.skyTop);
    values.glow = With(LinearOf(now.glowColor), now.glowStrength);
    // The radius is given as the straight distance between two directions of length 1: 60 degrees
    // gives 1. Without a disc it is -1, which no distance can be below.
    values.glowAt = Vector4(now.glowAt.LengthSquared() > 0 ? now.glowAt.Normalized() : toSun,
                            now.discAngle > 0 ? 2 * Sin(now.discAngle * 0.5f * DegreesToRadians) : -1);
    values.disc = With(LinearOf(now.discColor), now.stars);
    values.seaNear = LinearOf(now.seaNear);
    values.seaMiddle = LinearOf(now.seaMiddle);
    values.seaFar = LinearOf(now.seaFar);
    values.seaLine = LinearOf(now.seaLine);
    values.lagoon = LinearOf(now.lagoon);
    values.cloudLight = With(LinearOf(now.cloudLight), now.lamps);
    values.cloudShade = LinearOf(now.cloudShade);
}

void Upload(const FrameValues& values) {
    static auto* const kept = new DeviceObject(DeviceObject::Kind::Buffer);
    DeviceObject& buffer = *kept;
    buffer.Make();
    glBindBuffer(GL_UNIFORM_BUFFER, buffer.Name());
    // Gives the buffer new storage each time, so draws already issued keep the values they were
    // sent with. The struct goes over as raw bytes, so its order must match the block in the
    // shaders.
    glBufferData(GL_UNIFORM_BUFFER, sizeof values, &values, GL_STREAM_DRAW);
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, buffer.Name());
}

}  // namespace

void FrameValues::Send(const Camera& camera) {
    FrameValues values;
    const Rect rect = camera.PixelRect();
    // Half the picture's height at distance 1: a field of view of 90 degrees gives 1. For an
    // orthographic camera it is 0, which makes right and up vanish and leaves forward alone.
    const float height = camera.orthographic ? 0 : Tan(camera.fieldOfView * 0.5f * DegreesToRadians);
    values.toClip = camera.ToClip();
    values.eye = Vector4(camera.Owner().Position(), float(Time::Now()));
    values.right = Vector4(camera.Owner().Right() * (height * camera.Aspect()));
    values.up = Vector4(camera.Owner().Up() * height);
    values.forward = Vector4(camera.Owner().Forward());
    values.screen = {rect.width, rect.height, 1 / Max(rect.width, 1.0f), 1 / Max(rect.height, 1.0f)};
    // Comes after eye and forward are set: it reads the eye's height and writes the sea level into
    // forward.w, which a later assignment would overwrite.
    SetEnvironment(values, StudioLight::SeenBy(camera));
    Upload(values);
}

void FrameValues::SendFlat(Vector2 size) {
    FrameValues values;
    values.toClip = Matrix4::Orthographic(0, size.x, 0, size.y, -1000, 1000);
    values.eye.w = float(Time::UnscaledNow());
    values.screen = {size.x, size.y, 1 / size.x, 1 / size.y};
    SetEnvironment(values, Environment::Current());
    Upload(values);
}

}  // namespace engine
