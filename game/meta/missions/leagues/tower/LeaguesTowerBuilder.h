// Stacks the tower, one object for each step, in front of its backdrop.
#pragma once

#include "engine/interface/RectTransform.h"
#include "game/meta/missions/leagues/LeaguesConfiguration.h"

namespace flumeway {

class LeaguesTowerStep : public engine::Component {
    COMPONENT_TYPE(LeaguesTowerStep, engine::Component)

public:
    void SetData(const LeaguesStepData& step);
    const LeaguesStepData& Data() const { return *_stepData; }
    engine::Vector3 StepPointPosition() const { return _stepPoint->Position(); }

private:
    engine::Ref<engine::SceneObject> _stepPoint;  // where its reward and its label stand
    engine::Ref<engine::SceneObject> _body;
    std::vector<engine::Ref<engine::SceneObject>> _looks;  // templates, which the steps wear in turn
    const LeaguesStepData* _stepData = nullptr;
};

class LeaguesTowerBuilder : public engine::Component {
    COMPONENT_TYPE(LeaguesTowerBuilder, engine::Component)

public:
    float Build(const std::vector<LeaguesStepData>& steps);  // its height
    const std::vector<engine::Ref<LeaguesTowerStep>>& Steps() const { return _steps; }
    static std::string GetStepName(const LeaguesStepData& step);

private:
    engine::Ref<engine::SceneObject> _origin;
    engine::Ref<LeaguesTowerStep> _stepPrefab;
    float _stepHeight = 28;
    std::vector<engine::Ref<LeaguesTowerStep>> _steps;
};

struct BackgroundImage {
    engine::Ref<engine::SceneObject> Image;
    float PositionX = 0;  // parts of the backdrop, from its lower left
    float PositionY = 0;
    float PositionZ = 0;
    float Scale = 0.1f;
    static const engine::FieldTable& Fields();
};

class LeaguesBackgroundView : public engine::Component {
    COMPONENT_TYPE(LeaguesBackgroundView, engine::Component)

public:
    void SetSize(float width, float height);  // and spreads its images

private:
    engine::Ref<engine::RectTransform> _backgroundImage;
    std::vector<BackgroundImage> _backgroundImages;
};

}  // namespace flumeway
