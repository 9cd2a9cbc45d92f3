/*
 * Feeds a shader's value, smoothness and colour through a material that the component creates and
 * destroys itself. The setters send one number each; the image's colour is sent only by
 * UpdateProperties.
 */
#include "game/foundation/interface/CircularTransition.h"

namespace flumeway {

using namespace engine;

FIELDS(CircularTransition, Value, Smoothness)

void CircularTransition::OnCreate() {
    _image = GetComponent<Image>();
    _material = &Material::Create(ShaderName, "CircularTransition");
    _image->SetMaterial(_material);
    UpdateProperties();
}
void CircularTransition::OnDestroy() { Destroy(_material); }

void CircularTransition::UpdateProperties() {
    _material->SetFloat("_Value", Value);
    _material->SetFloat("_Smoothness", Smoothness);
    _material->SetColor("_Color", _image->GetColor());
}

void CircularTransition::SetValue(float value) {
    Value = Clamp01(value);
    // Without a material the clamped value waits in the field until OnCreate sends it.
    if (_material) _material->SetFloat("_Value", Value);
}
void CircularTransition::SetSmoothness(float value) {
    Smoothness = Clamp01(value);
    if (_material) _material->SetFloat("_Smoothness", Smoothness);
}

}  // namespace flumeway
