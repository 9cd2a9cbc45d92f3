/*
 * Makes see-through versions of slide materials and shares them. A request finds the template,
 * which is either registered or made from the roof shader, then copies it once per source material
 * and carries over the source's look. Template, copies and the warning flag live in one static
 * state, so a template should be registered before the first request: copies already made are not
 * renewed.
 */
#include "game/race/flow/mechanics/ClosedTubeTransparency.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/picture/Material.h"
#include "engine/scene/Ownership.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr std::string_view TransparentShaderName = "roof";
struct State {
    Ref<Material> material;  // that copies are made of
    std::map<Ref<Material>::Key, Ref<Material>> copies;
    bool missingTemplateLogged = false;
};
Static<State> state;

// A template made from the shader is stored in the same place as a registered one, so it is made
// only once. If the shader doesn't exist, the result is null and each later call tries again, but
// exchange lets the warning through only the first time.
Ref<Material> Template() {
    if (state->material) return state->material;
    if (ShaderValues::Exists(TransparentShaderName)) {
        state->material =
            &UntilRestart(Material::Create(std::string(TransparentShaderName), "ClosedTubeTransparent (runtime)"));
    } else if (!std::exchange(state->missingTemplateLogged, true)) {
        Log::Warning(
            "[TransparentClosedTube] No template is registered and the shader {0} was not found; closed tubes stay "
            "opaque.",
            TransparentShaderName);
    }
    return state->material;
}

}  // namespace

void ClosedTubeTransparency::RegisterTemplate(Ref<Material> material) { state->material = material; }

bool ClosedTubeTransparency::IsEnabled() { return FeatureManager::IsOn(&FeatureConfiguration::TransparentClosedTube); }

Ref<Material> ClosedTubeTransparency::GetTransparentMaterial(Ref<Material> source) {
    const Ref<Material> prototype = source ? Template() : nullptr;
    // Without a source or a template the answer is null. A source that already uses the template's
    // shader is returned as it is, not copied.
    if (!prototype || source->Shader() == prototype->Shader()) return prototype ? source : nullptr;
    // This refers to the map's own entry, empty at first and filled by the last line. Later calls
    // for the same source return that copy, even if the source or the configured alpha has changed
    // since.
    Ref<Material>& known = state->copies[source.GetKey()];
    if (known) return known;

    Material& copy = UntilRestart(Copy(*prototype));
    copy.SetName(source->Name() + " (Transparent Closed Tube)");
    if (const Ref<Texture> texture = source->MainTexture()) copy.SetMainTexture(texture);
    copy.SetTextureScale(source->TextureScale());
    copy.SetTextureOffset(source->TextureOffset());
    const auto& feature = FeatureManager::Configuration().TransparentClosedTube;
    // The source's own alpha is dropped: it comes from the feature's record or, if there is none,
    // from the template's colour.
    const float alpha = feature.Record() ? feature.Config().GetClosedTubeAlpha() : prototype->MainColor().a;
    copy.SetMainColor(source->MainColor().WithAlpha(alpha));
    // Shaders differ in their properties, so a value is carried over only where both materials
    // have it.
    for (const NameId name : {NameId("_HColor"), NameId("_SColor")})
        if (source->HasProperty(name) && copy.HasProperty(name)) copy.SetColor(name, source->GetColor(name));
    for (const NameId name : {NameId("_RampThreshold"), NameId("_RampSmooth")})
        if (source->HasProperty(name) && copy.HasProperty(name)) copy.SetFloat(name, source->GetFloat(name));
    return known = &copy;
}

}  // namespace flumeway
