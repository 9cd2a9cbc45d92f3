/*
 * Turns the patterns and single elements of a repository into choices: runs of templates with the
 * offset, turn and drop that laying them would bring. A template is measured on a tube borrowed
 * from the track's pool, and its geometry is cached, so composing a choice only chains stored
 * values. Patterns and elements go into separate lists, with the gentler elements also listed as
 * bridges.
 */
#include "game/race/track/PatternCatalogue.h"

#include "engine/core/Log.h"
#include "game/foundation/texts/PlainText.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

// The two ids differ only by the underscore: the first is skipped altogether, and the second
// becomes the opening choice and stays out of the ordinary patterns.
constexpr std::string_view StartPatternId = "Level_Start", OpeningPatternId = "LevelStart";
constexpr float BridgeMaxTurnDegrees = 45;

// Single tubes are named by a code: 0 or 3, then F, L or R.
bool IsElementName(const std::string& name) {
    return name.size() >= 2 && (name[0] == '0' || name[0] == '3') &&
           (name[1] == 'F' || name[1] == 'L' || name[1] == 'R');
}

Ref<TubeSceneController> TubeOf(const Ref<SceneObject>& prefab) { return prefab->FindBelow<TubeSceneController>(true); }

}  // namespace

void PatternCatalogue::EnsurePatternChoicesBuilt(Ref<LevelElementsRepository> repository) {
    // The reference is compared, not the contents, so changes within the same repository don't
    // lead to a rebuild. Null keeps the choices already built.
    if (!repository || repository == _builtFromRepository) return;
    _builtFromRepository = repository;
    BuildAllChoices(*repository);
}

void PatternCatalogue::BuildAllChoices(const LevelElementsRepository& repository) {
    _patternChoices.clear();
    _elementChoices.clear();
    _bridgeChoices.clear();
    _openingChoice = nullptr;
    for (const LevelPattern& pattern : repository.Patterns()) {
        if (pattern.Elements.empty() || PlainText::EqualsIgnoringCase(pattern.Id, StartPatternId)) continue;
        std::vector<Template> prefabs;
        for (const std::string& id : pattern.Elements) prefabs.push_back(repository.GetElementById(id));
        // One unknown element drops the whole pattern, as a gap would make its offset and turn
        // wrong.
        if (std::find(prefabs.begin(), prefabs.end(), nullptr) != prefabs.end()) continue;
        const Choice choice = ComposeChoice(pattern.Id, prefabs, true);
        if (!choice) continue;
        if (PlainText::EqualsIgnoringCase(pattern.Id, OpeningPatternId)) _openingChoice = choice;
        else _patternChoices.push_back(choice);
    }
    for (const Template& prefab : repository.GetAllElements()) {
        const Ref<TubeSceneController> tube = prefab ? TubeOf(prefab) : nullptr;
        if (!tube || tube->isFirstScene || tube->isFinishScene || tube->isCutTube || tube->isCutTubeEnd ||
            !IsElementName(prefab->Name()))
            continue;
        const Choice choice = ComposeChoice(prefab->Name(), {prefab}, false);
        if (!choice) continue;
        _elementChoices.push_back(choice);
        // The limit holds for both sides and includes 45 itself.
        if (Abs(choice->YawDelta) <= BridgeMaxTurnDegrees) _bridgeChoices.push_back(choice);
    }
    if (_patternChoices.empty())
        Log::Warning("Pattern generation found no usable pattern in '{0}'; levels will be built from single elements.",
                     repository.Name());
}

std::optional<PatternCatalogue::PrefabGeometry> PatternCatalogue::TryGetPrefabGeometry(const Template& prefab) {
    const auto known = _prefabGeometry.find(prefab.GetKey());
    if (known != _prefabGeometry.end()) return known->second;
    const Ref<TubeSceneController> tube = track.PopPooledTube(prefab);
    if (!tube || !tube->splineComputer) {
        // A failure isn't cached, so the next request for this template tries again.
        track.RecycleTube(tube);
        return std::nullopt;
    }
    tube->SetPositionOnly(0, nullptr);
    const SceneObject& frame = tube->Owner();
    const SplineCurve& curve = tube->splineComputer->Curve();
    PrefabGeometry geometry;
    // Samples are evenly spaced in the curve's parameter and include both ends; five of them would
    // lie at 0, 0.25, 0.5, 0.75 and 1. Stored in the tube's own frame, they can be moved to
    // wherever a choice puts them.
    for (size_t i = 0; i < geometry.LocalSamples.size(); ++i)
        geometry.LocalSamples[i] =
            frame.ToLocal(curve.Evaluate(double(i) / double(geometry.LocalSamples.size() - 1)).position);
    const Pose exit = tube->LastPoint();
    geometry.ExitOffset = frame.ToLocal(exit.position);
    geometry.YawDelta = DeltaAngle(frame.Euler().y, exit.rotation.ToEuler().y);
    track.RecycleTube(tube);
    return _prefabGeometry[prefab.GetKey()] = geometry;
}

PatternCatalogue::Choice PatternCatalogue::ComposeChoice(std::string id, const std::vector<Template>& prefabs,
                                                         bool isPattern) {
    const auto choice = std::make_shared<PatternChoice>();
    choice->Id = std::move(id);
    choice->IsPattern = isPattern;
    choice->Prefabs = prefabs;
    for (const Template& prefab : prefabs) {
        const std::optional<PrefabGeometry> geometry = TryGetPrefabGeometry(prefab);
        if (!geometry) return nullptr;
        // Uses the yaw gathered before this tube, so samples and offset must be added before the
        // totals grow. Two tubes that each end 10 ahead and turn 90 degrees the same way end 10
        // ahead and 10 to the side, with a yaw of 180.
        const Quaternion turn = Quaternion::Euler(0, choice->YawDelta, 0);
        for (const Vector3 sample : geometry->LocalSamples)
            choice->LocalSamples.push_back(choice->ExitOffset + turn * sample);
        choice->ExitOffset += turn * geometry->ExitOffset;
        choice->YawDelta += geometry->YawDelta;
        // A single downward tube marks the whole choice as downward.
        choice->IsDownward |= TubeOf(prefab)->isDownwardTubeType;
    }
    choice->Drop = -choice->ExitOffset.y;
    return choice;
}

PatternCatalogue::Choice PatternCatalogue::OpeningChoice(bool downwardOnly) const {
    // A missing opening pattern is replaced only in downward-only mode; otherwise the answer is
    // null.
    return _openingChoice || !downwardOnly ? _openingChoice : LongestDownwardPattern();
}

PatternCatalogue::Choice PatternCatalogue::LongestDownwardPattern() const {
    Choice best;
    for (const Choice& choice : _patternChoices) {
        if (!choice->IsDownward) continue;
        // Drops that are nearly equal are decided by the number of tubes, and a full tie keeps the
        // earlier pattern.
        const bool isEqual = best && Approximately(choice->Drop, best->Drop);
        if (!best || (isEqual ? choice->Prefabs.size() > best->Prefabs.size() : choice->Drop > best->Drop))
            best = choice;
    }
    return best;
}

}  // namespace flumeway
