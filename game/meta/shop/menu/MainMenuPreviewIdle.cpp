// How the menu's figure keeps moving, whatever its animation does.
#include "engine/core/Time.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/shop/menu/MainMenuPreviewManager.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr std::string_view IdleBoneSuffixes[] = {"Hips",         "Spine",    "Spine1",   "Spine2",
                                                 "Head",         "LeftArm",  "RightArm", "LeftForeArm",
                                                 "RightForeArm", "LeftHand", "RightHand"};
enum Bone { Hips, Spine, Spine1, Spine2, Head, LeftArm, RightArm, LeftForeArm, RightForeArm, LeftHand, RightHand };

float Wave(float cycle, float phase) { return Sin(2 * Pi * (cycle + phase)); }

// Smooth noise from 0 to 1.
float PerlinNoise(float x, float y) {
    const auto slope = [](int column, int row, float dx, float dy) {
        uint32_t hash = uint32_t(column) * 374761393u + uint32_t(row) * 668265263u;
        hash = (hash ^ (hash >> 13)) * 1274126177u;
        const float angle = float(hash >> 8) / float(1 << 24) * 2 * Pi;
        return Cos(angle) * dx + Sin(angle) * dy;
    };
    const auto fade = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
    const int column = int(std::floor(x)), row = int(std::floor(y));
    const float dx = x - float(column), dy = y - float(row);
    const float low = Lerp(slope(column, row, dx, dy), slope(column + 1, row, dx - 1, dy), fade(dx));
    const float high = Lerp(slope(column, row + 1, dx, dy - 1), slope(column + 1, row + 1, dx - 1, dy - 1), fade(dx));
    return Clamp01(0.5f + Lerp(low, high, fade(dy)) * 0.7f);
}

bool EndsWith(std::string_view name, std::string_view suffix) {
    return name.size() >= suffix.size() &&
           PlainText::EqualsIgnoringCase(name.substr(name.size() - suffix.size()), suffix);
}

void Collect(SceneObject& object, std::vector<SceneObject*>& into) {
    into.push_back(&object);
    for (SceneObject* const child : object.Children()) Collect(*child, into);
}

}  // namespace

void MainMenuPreviewManager::ResolveIdleBones(SceneObject& root) {
    std::vector<SceneObject*> all;
    Collect(root, all);
    idleBones.emplace();
    for (size_t i = 0; i < BoneCount; ++i) {
        const auto found = std::ranges::find_if(
            all, [&](const SceneObject* one) { return EndsWith(one->Name(), IdleBoneSuffixes[i]); });
        if (found != all.end()) (*idleBones)[i] = *found;
    }
}

Vector3 MainMenuPreviewManager::IdleOffsetFor(int bone, float cycle) const {
    constexpr float IdleSeed = 17.3f, NoiseRow = 13.73f;
    const float sway = idleBodySwayDegrees * idleMasterIntensity, breath = idleBreatheDegrees * idleMasterIntensity;
    const auto at = [&](float phase) { return Wave(cycle, phase); };
    const auto flutter = [&](float share, float phase) {
        return idleArmFlutterAxis * (share * idleArmFlutterDegrees * idleMasterIntensity * Wave(3 * cycle, phase));
    };
    switch (bone) {
        case Hips: {
            const float noise = idleNoiseAmount * (2 * PerlinNoise(cycle + IdleSeed, NoiseRow) - 1);
            return {0.5f * breath * at(0.15f), 0, 0.6f * sway * at(0) + 0.2f * sway * noise};
        }
        case Spine: return {0.6f * breath * at(0.2f), 0, 0.7f * sway * at(0.08f)};
        case Spine1: return {0.7f * breath * at(0.28f), 0, 0.8f * sway * at(0.16f)};
        case Spine2: return {0.8f * breath * at(0.36f), 0, 0.9f * sway * at(0.24f)};
        case Head: {  // it holds against the body
            Vector3 body;
            for (const int below : {Hips, Spine, Spine1, Spine2}) body += IdleOffsetFor(below, cycle);
            return {-0.5f * idleHeadStabilize * body.x + 0.6f * idleMasterIntensity * at(0.3f),
                    idleMasterIntensity * idleHeadLookDegrees * at(0),
                    0.5f * idleMasterIntensity * at(0.5f) - idleHeadStabilize * body.z};
        }
        case LeftArm: return idleLeftArmSpread + flutter(1, 0);
        case RightArm: return idleRightArmSpread + flutter(1, 0.08f);
        case LeftForeArm: return flutter(0.7f, 0.14f);
        case RightForeArm: return flutter(0.7f, 0.2f);
        case LeftHand: return idleLeftHandRotation + flutter(0.9f, 0.24f);
        case RightHand: return idleRightHandRotation + flutter(0.9f, 0.3f);
        default: return {};
    }
}

// After the animation.
void MainMenuPreviewManager::OnLateFrame() {
    constexpr float CyclesPerSecond = 0.25f;
    if (!idleBones) return;
    const double cycles = Time::Now() * double(idleMasterSpeed * CyclesPerSecond);
    const float cycle = float(cycles - std::floor(cycles));
    for (int i = 0; i < BoneCount; ++i)
        if (const Object& bone = (*idleBones)[size_t(i)])
            bone->SetLocalRotation(bone->LocalRotation() * Quaternion::Euler(IdleOffsetFor(i, cycle)));
    const Object& hips = (*idleBones)[Hips];
    if (hips && idleHipsBob != 0)
        hips->SetLocalPosition(hips->LocalPosition() +
                               Vector3{0, Wave(cycle, 0.25f) * idleHipsBob * idleMasterIntensity, 0});
}

}  // namespace flumeway
