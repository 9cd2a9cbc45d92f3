// The cups as designers define them, and which of their races have a track that was built by hand.
#pragma once

#include "game/foundation/ExportableScripableObject.h"

namespace flumeway {

class CustomLevelData;

// A named run of races in one world.
struct CupSettings {
    std::string name;
    std::string worldId;
    int levels = 3;                              // races
    std::vector<int> qualifyingSpots{16, 8, 3};  // by race; the last one repeats

    int GetQualifyingSpot(int zeroBasedRaceIndex) const;  // 0: the cup says nothing
    static const engine::FieldTable& Fields();
};

class CupConfiguration : public ExportableScripableObject {
    OBJECT_TYPE(CupConfiguration, ExportableScripableObject)

public:
    std::vector<CupSettings> _cupSettings;  // in the order in which they are played

    bool IsPlayable() const;  // there are cups, and each has a race
};

struct CupLevelMapEntry {
    int _cupNumber = 1;   // its place in the list, from 1
    int _raceNumber = 1;  // from 1
    engine::Ref<CustomLevelData> _level;
    static const engine::FieldTable& Fields();
};

// Holds for the first pass through the cups.
class CupLevelMap : public engine::DataAsset {
    OBJECT_TYPE(CupLevelMap, engine::DataAsset)

public:
    static constexpr const char* ResourcePath = "CupLevelMap";
    std::vector<CupLevelMapEntry> _entries;

    engine::Ref<CustomLevelData> GetLevel(int cupNumber, int raceNumber) const;  // none: the race is generated
};

// For designers' tools that try a cup in a world.
class DebugConfiguration : public engine::DataAsset {
    OBJECT_TYPE(DebugConfiguration, engine::DataAsset)

public:
    bool _isDebug = false;
    std::string _cup;
    std::string _worldId;
};

// The entry of a list by race: the first for what lies before it, the last for what lies beyond. 0 without any.
int SpotsOfRace(const std::vector<int>& spots, int zeroBasedRaceIndex);

}  // namespace flumeway
