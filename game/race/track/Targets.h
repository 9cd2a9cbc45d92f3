// Targets to hit from the air: a coin that spins, and rings round a middle that each count more.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Collider;
class Label;
class ParticleSystem;
}  // namespace engine

namespace flumeway {

class CoinTarget : public engine::Component {
    COMPONENT_TYPE(CoinTarget, engine::Component)

public:
    float rotationSpeed = 90;                // degrees per second
    engine::Ref<engine::SceneObject> inner;  // the coin itself
    engine::Ref<engine::ParticleSystem> collectParticles;
    int amount = 1;

    int Amount() const { return amount; }
    void Collect();

protected:
    void OnFrame() override;

private:
    bool collected = false;
};

class ConcentricTarget : public engine::Component {
    COMPONENT_TYPE(ConcentricTarget, engine::Component)

public:
    struct ScoreRing {
        int Priority = 0;  // where rings overlap, the higher one counts
        engine::Vector3 LocalPosition;
        float Radius = 1;
        int Score = 1;
        std::vector<engine::Ref<engine::Label>> Labels;
        static const engine::FieldTable& Fields();
    };
    std::vector<ScoreRing> scoreRings;
    float hideDistance = 60;  // of the labels, from the camera

    // 1 beside all rings. `hitPosition` lies on the target's top.
    int CalculateScore(const engine::SceneObject& character, engine::Vector3& hitPosition) const;

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    std::vector<ScoreRing> orderedScoreRings;
    float topPositionY = 0;
};

}  // namespace flumeway
