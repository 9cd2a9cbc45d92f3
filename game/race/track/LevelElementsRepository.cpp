/*
 * Looks up track elements by position or name, and turns a cup and race number into the addresses
 * of their templates. Bad input is answered with null or false instead of an error, and the lists
 * are only read here, so callers must check the answer.
 */
#include "game/race/track/LevelElementsRepository.h"

#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/texts/PlainText.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(LevelPattern, Id, Elements)
FIELDS(LevelElementsRepository, _elements, _patterns)
FIELDS(DecoRepository, _elements)
FIELDS(ObstacleRepository, _elements)
FIELDS(LevelConfiguration::CupLevels, CupTemplateAddress, RaceTemplateAddresses)
FIELDS(LevelConfiguration, _cups)

LevelElementsRepository::Element LevelElementsRepository::GetElementAtIndex(int index) const {
    // The range test comes before the cast, since -1 as a size_t would become a huge index.
    return index >= 0 && index < Count() ? _elements[size_t(index)] : nullptr;
}

LevelElementsRepository::Element LevelElementsRepository::GetElementById(std::string_view id) const {
    if (id.empty()) return nullptr;
    // The first match wins where two elements share a name. Case counts here, while pattern ids
    // are compared without it.
    for (const Element& element : _elements)
        if (element && element->Name() == id) return element;
    Log::Warning("Element with ID or name '{0}' not found in repository.", id);
    return nullptr;
}

void LevelElementsRepository::RemovePatternById(std::string_view patternId) const {
    const auto isSame = [&](const LevelPattern& pattern) {
        return PlainText::EqualsIgnoringCase(pattern.Id, patternId);
    };
    if (!patternId.empty() && std::ranges::none_of(_patterns, isSame))
        Log::Warning("Pattern ID '{0}' not found for removal.", patternId);
}

bool LevelConfiguration::TryGetAddresses(int cupIndex, int raceIndex, std::string& cupAddress,
                                         std::string& raceAddress) const {
    // Clearing first and assigning last means no early return can leave a cup address without its
    // race.
    cupAddress.clear();
    raceAddress.clear();
    if (cupIndex < 0 || cupIndex >= int(_cups.size())) return false;
    const CupLevels& cup = _cups[size_t(cupIndex)];
    if (cup.CupTemplateAddress.empty() || raceIndex < 0 || raceIndex >= int(cup.RaceTemplateAddresses.size()))
        return false;
    const std::string& race = cup.RaceTemplateAddresses[size_t(raceIndex)];
    if (race.empty()) return false;
    cupAddress = cup.CupTemplateAddress;
    raceAddress = race;
    return true;
}

}  // namespace flumeway
