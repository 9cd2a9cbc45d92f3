/*
 * Sweeps a band of light over a graphic through a material of its own. OnFrame counts unscaled
 * time, and Show turns that time into the shader's vector after each change.
 */
#include "engine/interface/ShineEffect.h"

#include "engine/core/Time.h"

namespace engine {

FIELDS(ShineEffect, playOnEnable, loop, duration, pause, width, strength)

void ShineEffect::Play(bool fromStart) {
    if (fromStart) time = 0;
    isPlaying = true;
    Show();
}
void ShineEffect::Stop(bool reset) {
    isPlaying = false;
    if (reset) time = 0;
    Show();
}

void ShineEffect::Show() const {
    if (!material) return;
    const float share = duration > 0 ? time / duration : 1;
    const bool isOn = share > 0 && share < 1;
    // With width 0.25 the first number runs from -0.25 to 1.25, so the sweep starts and ends
    // beyond the edges. At share 0, and from 1 on through the pause, the strength is 0.
    material->SetVector("_Shine", {LerpUnclamped(-width, 1 + width, share), width, isOn ? strength : 0, 0});
}

void ShineEffect::OnEnable() {
    if (!material) material = &Material::Create("interface", "shine");
    if (const Ref<Graphic> graphic = GetComponent<Graphic>()) graphic->SetMaterial(material);
    if (playOnEnable) Play();
    else Show();
}

void ShineEffect::OnFrame() {
    if (!isPlaying) return;
    time += Time::UnscaledDelta();
    if (time >= duration + (loop ? pause : 0)) {
        time = 0;
        isPlaying = loop;
    }
    Show();
}

void ShineEffect::OnDisable() {
    const Ref<Graphic> graphic = GetComponent<Graphic>();
    // A material that others set in the meantime stays.
    if (graphic && graphic->GetMaterial() == material) graphic->SetMaterial(nullptr);
    Stop();
}
void ShineEffect::OnDestroy() { Destroy(material); }

}  // namespace engine
