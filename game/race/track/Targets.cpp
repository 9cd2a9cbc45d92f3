#include "game/race/track/Targets.h"

#include "engine/core/Time.h"
#include "engine/interface/Label.h"
#include "engine/picture/Camera.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/space/Physics.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(CoinTarget, rotationSpeed, inner, collectParticles, amount)
FIELDS(ConcentricTarget::ScoreRing, Priority, LocalPosition, Radius, Score, Labels)
FIELDS(ConcentricTarget, scoreRings, hideDistance)

void CoinTarget::Collect() {
    collected = true;
    if (const Ref<Collider> collider = GetComponent<Collider>()) collider->SetEnabled(false);
    inner->SetActive(false);
    collectParticles->Play(true);
}

void CoinTarget::OnFrame() {
    if (!collected) {
        inner->SetLocalRotation(inner->LocalRotation() *
                                Quaternion::AngleAxis(rotationSpeed * Time::Delta(), Vector3::Forward()));
        return;
    }
    inner->SetLocalScale(inner->LocalScale() * 0.3f);
    if (!collectParticles->IsAlive()) Destroy(&Owner());
}

void ConcentricTarget::OnCreate() {
    orderedScoreRings = scoreRings;
    std::stable_sort(orderedScoreRings.begin(), orderedScoreRings.end(),
                     [](const ScoreRing& a, const ScoreRing& b) { return a.Priority > b.Priority; });
    if (const Ref<MeshCollider> collider = FindBelow<MeshCollider>()) topPositionY = collider->WorldBounds().Max().y;
    for (const ScoreRing& ring : scoreRings)
        for (const Ref<Label>& label : ring.Labels) label->SetText(std::to_string(ring.Score));
}

void ConcentricTarget::OnFrame() {
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    const bool isNear =
        (camera->Owner().Position() - Owner().Position()).XZ().LengthSquared() < hideDistance * hideDistance;
    for (const ScoreRing& ring : scoreRings)
        for (const Ref<Label>& label : ring.Labels) label->Owner().SetActive(isNear);
}

int ConcentricTarget::CalculateScore(const SceneObject& character, Vector3& hitPosition) const {
    const Vector3 from = character.Position();
    hitPosition = {from.x, topPositionY, from.z};
    RaycastHit hit;
    if (!character.HasTag("character") || !Physics::Raycast(from, Vector3::Down(), hit)) return 1;
    for (const ScoreRing& ring : orderedScoreRings) {
        const float distance = (Owner().ToWorld(ring.LocalPosition) - hit.point).XZ().Length();
        if (distance >= ring.Radius * Owner().LocalScale().x) continue;
        hitPosition = {hit.point.x, topPositionY, hit.point.z};
        return ring.Score;
    }
    return 1;
}

}  // namespace flumeway
