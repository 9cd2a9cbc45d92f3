// What changes a generated layout: edits by hand, and the pieces that embrace the track. Both name what they replace
// by its key, which is its kit and where it stands.
#pragma once

#include "game/meta/cups/skyline/authoring/SkylinePlacement.h"

#include <span>

namespace flumeway {

enum class SkylineEditKind { Move = 0, Remove = 1, Add = 2 };
ENUM_NAMES(SkylineEditKind, Move, Remove, Add)

struct SkylinePlacementEdit {
    std::string _key;
    SkylineEditKind _kind = SkylineEditKind::Move;
    std::string _kitId;
    SkylinePlacementRole _role = SkylinePlacementRole::Fill;
    int _detail = 0;
    engine::Vector3 _position;
    float _yaw = 0;
    float _scale = 1;
    engine::Vector2 _unitFootprint;  // at scale 1
    float _unitHeight = 0;
    float _verticalScale = 1;
    static const engine::FieldTable& Fields();

    static SkylinePlacementEdit Move(std::string key, const SkylinePlacement& placement);
    static SkylinePlacementEdit Remove(std::string key, const SkylinePlacement& placement);
    static SkylinePlacementEdit Add(std::string key, const SkylinePlacement& placement);
    SkylinePlacement ToPlacement() const;
};

struct SkylineRaceEdits {
    int _raceInCup = 0;
    std::vector<SkylinePlacementEdit> _edits;
    static const engine::FieldTable& Fields();
};

class SkylineLayoutEditsData : public engine::DataAsset {
    OBJECT_TYPE(SkylineLayoutEditsData, engine::DataAsset)

public:
    std::vector<SkylineRaceEdits> _races;

    std::vector<SkylinePlacementEdit> For(int raceInCup) const;
};

struct SkylineLayoutEdits {
    static std::string KeyOf(const SkylinePlacement& placement);
    // `unmatched` gets the keys of edits that found nothing, `keys` those of all that is given back.
    static std::vector<SkylinePlacement> Apply(std::span<const SkylinePlacement> generated,
                                               std::span<const SkylinePlacementEdit> edits,
                                               std::vector<std::string>& unmatched,
                                               std::vector<std::string>* keys = nullptr);
};

struct SkylineRaceClashes {
    int _raceInCup = 0;
    std::vector<SkylinePlacement> _pieces;
    std::vector<std::string> _removedKeys;
    static const engine::FieldTable& Fields();
};

class SkylineClashData : public engine::DataAsset {
    OBJECT_TYPE(SkylineClashData, engine::DataAsset)

public:
    inline static const SkylineRaceClashes None;

    std::vector<SkylineRaceClashes> _races;

    const SkylineRaceClashes& For(int raceInCup) const;
    static std::vector<SkylinePlacement> Apply(std::span<const SkylinePlacement> generated,
                                               const SkylineRaceClashes& clashes);
};

}  // namespace flumeway
