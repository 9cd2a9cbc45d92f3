// The pieces that tracks and their surroundings are made of, and the named chains of them that patterns lay.
#pragma once

#include "engine/data/DataAsset.h"

namespace engine {
class SceneObject;
}

namespace flumeway {

struct LevelPattern {
    std::string Id;
    std::vector<std::string> Elements;  // names, in track order
    static const engine::FieldTable& Fields();
};

class LevelElementsRepository : public engine::DataAsset {
    OBJECT_TYPE(LevelElementsRepository, engine::DataAsset)

public:
    using Element = engine::Ref<engine::SceneObject>;  // a template, known by its name
    std::vector<Element> _elements;
    std::vector<LevelPattern> _patterns;

    int Count() const { return int(_elements.size()); }
    const std::vector<LevelPattern>& Patterns() const { return _patterns; }
    int GetPatternsCount() const { return int(_patterns.size()); }
    Element GetElementAtIndex(int index) const;         // none outside the list
    Element GetElementById(std::string_view id) const;  // complains where there is none of that name
    const std::vector<Element>& GetAllElements() const { return _elements; }
    void RemovePatternById(
        std::string_view patternId) const;  // complains where there is none; whoever edits the file removes it
};

class DecoRepository : public engine::DataAsset {
    OBJECT_TYPE(DecoRepository, engine::DataAsset)

public:
    std::vector<engine::Ref<engine::SceneObject>> _elements;
    const std::vector<engine::Ref<engine::SceneObject>>& GetAllElements() const { return _elements; }
};

class ObstacleRepository : public engine::DataAsset {
    OBJECT_TYPE(ObstacleRepository, engine::DataAsset)

public:
    std::vector<std::string> _elements;  // addresses
    const std::vector<std::string>& GetAllElements() const { return _elements; }
};

class LevelConfiguration : public engine::DataAsset {
    OBJECT_TYPE(LevelConfiguration, engine::DataAsset)

public:
    struct CupLevels {
        std::string CupTemplateAddress;
        std::vector<std::string> RaceTemplateAddresses;
        static const engine::FieldTable& Fields();
    };
    std::vector<CupLevels> _cups;

    // False, and both empty, where either is missing.
    bool TryGetAddresses(int cupIndex, int raceIndex, std::string& cupAddress, std::string& raceAddress) const;
};

}  // namespace flumeway
