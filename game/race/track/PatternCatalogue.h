// What pattern generation chooses from: authored patterns and single tubes, each with the way that it would lead. Every
// template is measured once, on an instance from its pool; after that, choosing costs no instance.
#pragma once

#include "engine/core/Maths.h"
#include "game/race/track/LevelElementsRepository.h"

#include <map>
#include <memory>
#include <optional>

namespace flumeway {

class SceneManager;

// A way to go on: one or more templates in order. Places are seen from its entry, which heads along z.
struct PatternChoice {
    std::string Id;
    bool IsPattern = false;  // else a single tube
    std::vector<engine::Ref<engine::SceneObject>> Prefabs;
    engine::Vector3 ExitOffset;
    float YawDelta = 0;                         // degrees, not wrapped
    std::vector<engine::Vector3> LocalSamples;  // 8 for each template
    float Drop = 0;
    bool IsDownward = false;
};

class PatternCatalogue {
public:
    using Choices = std::vector<std::shared_ptr<const PatternChoice>>;
    using Choice = std::shared_ptr<const PatternChoice>;  // null: none
    using Template = engine::Ref<engine::SceneObject>;

    explicit PatternCatalogue(SceneManager& track) : track(track) {}

    void EnsurePatternChoicesBuilt(engine::Ref<LevelElementsRepository> repository);  // anew when it is another one
    const Choices& Patterns() const { return _patternChoices; }
    const Choices& Elements() const { return _elementChoices; }
    const Choices& Bridges() const { return _bridgeChoices; }  // single tubes that turn little
    Choice OpeningChoice(bool downwardOnly) const;

    struct PrefabGeometry {
        engine::Vector3 ExitOffset;  // in the template's frame
        float YawDelta = 0;
        std::array<engine::Vector3, 8> LocalSamples;  // evenly along the spline
    };
    std::optional<PrefabGeometry> TryGetPrefabGeometry(const Template& prefab);

private:
    void BuildAllChoices(const LevelElementsRepository& repository);
    Choice ComposeChoice(std::string id, const std::vector<Template>& prefabs, bool isPattern);
    Choice LongestDownwardPattern() const;

    SceneManager& track;
    engine::Ref<LevelElementsRepository> _builtFromRepository;
    Choices _patternChoices, _elementChoices, _bridgeChoices;
    Choice _openingChoice;
    std::map<Template::Key, PrefabGeometry> _prefabGeometry;
};

}  // namespace flumeway
