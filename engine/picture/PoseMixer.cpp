#include "engine/picture/PoseMixer.h"

#include <algorithm>

namespace engine {

Vector4 AnimationClip::Track::At(float time) const {
    if (time < times.front()) return values.front();
    if (!(time < times.back())) return values[times.size() - 1];
    // The later key: most tracks have theirs evenly apart.
    size_t i = Min(size_t((time - times.front()) / (times.back() - times.front()) * float(times.size() - 1)) + 1,
                   times.size() - 1);
    if (time < times[i - 1] || time >= times[i])
        i = size_t(std::upper_bound(times.begin(), times.end(), time) - times.begin());
    const float t = (time - times[i - 1]) / (times[i] - times[i - 1]);
    const Vector4 a = values[i - 1];
    Vector4 b = values[i];
    if (kind == Kind::Rotation && a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0) b = b * -1;
    return a + (b - a) * t;
}

namespace {

void AddTurn(Quaternion& sum, Quaternion turn, float weight) {  // the shorter way round
    if (Dot(sum, turn) < 0) weight = -weight;
    sum = {sum.x + turn.x * weight, sum.y + turn.y * weight, sum.z + turn.z * weight, sum.w + turn.w * weight};
}

}  // namespace

int PoseMixer::TargetFor(NameId name) {
    for (size_t i = 0; i < targets.size(); ++i)
        if (targets[i].name == name) return int(i);
    Target& target = targets.emplace_back();
    target.name = name;
    target.object = root->Name() == name.Text() ? root : root->FindBelow(name.Text());
    if (target.object) {
        target.restPosition = target.object->LocalPosition();
        target.restRotation = target.object->LocalRotation();
        target.restScale = target.object->LocalScale();
    }
    return int(targets.size()) - 1;
}

const PoseMixer::Binding& PoseMixer::BindingOf(const AnimationClip& clip) {
    for (const Binding& binding : bindings)
        if (binding.clip == &clip && binding.clipId == clip.InstanceId()) return binding;
    Binding& binding = bindings.emplace_back(Binding{&clip, clip.InstanceId(), {}});
    binding.targets.reserve(clip.tracks.size());
    for (const AnimationClip::Track& track : clip.tracks) binding.targets.push_back(TargetFor(track.object));
    return binding;
}

void PoseMixer::Begin() {
    for (Target& target : targets) target.result = {};
}

void PoseMixer::BeginLayer(std::string_view mask, float weight) {
    layerWeight = weight;
    const Ref<SceneObject> top = mask.empty() ? nullptr : root->FindBelow(mask);
    for (Target& target : targets) {
        target.layer = {};
        target.isMasked = !mask.empty() && !(top && target.object && target.object->IsBelow(*top));
    }
}

void PoseMixer::Add(const AnimationClip& clip, float time, float weight) {
    if (weight <= 0) return;
    const Binding& binding = BindingOf(clip);
    for (size_t i = 0; i < clip.tracks.size(); ++i) {
        const AnimationClip::Track& track = clip.tracks[i];
        Values& values = targets[size_t(binding.targets[i])].layer;
        const Vector4 v = track.At(time);
        switch (track.kind) {
            case AnimationClip::Track::Kind::Position:
                values.position += v.XYZ() * weight;
                values.positionWeight += weight;
                break;
            case AnimationClip::Track::Kind::Rotation:
                AddTurn(values.rotation, {v.x, v.y, v.z, v.w}, weight);
                values.rotationWeight += weight;
                break;
            case AnimationClip::Track::Kind::Scale:
                values.scale += v.XYZ() * weight;
                values.scaleWeight += weight;
                break;
        }
    }
}

void PoseMixer::AddLast(float weight) {
    for (Target& target : targets) {
        const Values& last = target.last;
        if (last.positionWeight > 0)
            target.layer.position += last.position * weight, target.layer.positionWeight += weight;
        if (last.rotationWeight > 0)
            AddTurn(target.layer.rotation, last.rotation, weight), target.layer.rotationWeight += weight;
        if (last.scaleWeight > 0) target.layer.scale += last.scale * weight, target.layer.scaleWeight += weight;
    }
}

void PoseMixer::KeepLast() {
    for (Target& target : targets) target.last = target.result;
}

void PoseMixer::EndLayer() {
    for (Target& target : targets) {
        Values& from = target.layer;
        Values& to = target.result;
        if (target.isMasked) continue;
        if (from.positionWeight > 0) {
            const Vector3 value = from.position + target.restPosition * Max(1 - from.positionWeight, 0.0f);
            to.position = Lerp(to.positionWeight > 0 ? to.position : target.restPosition, value, layerWeight);
            to.positionWeight = 1;
        }
        if (from.rotationWeight > 0) {
            if (from.rotationWeight < 1) AddTurn(from.rotation, target.restRotation, 1 - from.rotationWeight);
            to.rotation = Lerp(to.rotationWeight > 0 ? to.rotation : target.restRotation, from.rotation.Normalized(),
                               layerWeight);
            to.rotationWeight = 1;
        }
        if (from.scaleWeight > 0) {
            const Vector3 value = from.scale + target.restScale * Max(1 - from.scaleWeight, 0.0f);
            to.scale = Lerp(to.scaleWeight > 0 ? to.scale : target.restScale, value, layerWeight);
            to.scaleWeight = 1;
        }
    }
}

void PoseMixer::Write(bool rootToo) {
    for (Target& target : targets) {
        const Values& values = target.result;
        const bool moves = values.positionWeight > 0, turns = values.rotationWeight > 0,
                   scales = values.scaleWeight > 0;
        SceneObject* const object = rootToo || target.object != root ? target.object.Get() : nullptr;
        if (object) {  // what no clip moves any more goes back to rest, once
            if (moves || target.moved) object->SetLocalPosition(moves ? values.position : target.restPosition);
            if (turns || target.turned) object->SetLocalRotation(turns ? values.rotation : target.restRotation);
            if (scales || target.scaled) object->SetLocalScale(scales ? values.scale : target.restScale);
        }
        target.moved = moves, target.turned = turns, target.scaled = scales;
    }
}

}  // namespace engine
