// What a track has beside plain tubes: roofs, steep drops, gaps to jump, bounce pads, rings, turning blades. Each is a
// component of its own below the manager. While a track is laid, every mechanic that is on in this level sees each tube
// right after it joined the list and before it is placed, and may turn it into something else.
//
// They draw their chance in a fixed order inside the generator's LevelRandom scope, so a seed repeats them.
#pragma once

#include "game/foundation/ExportableScripableObject.h"
#include "game/foundation/SingletonMB.h"
#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

enum class LevelMechanicType {  // bits
    None = 0,
    ClosedTube = 1,
    CutTube = 2,
    DownwardTube = 4,
    AirBoostRing = 8,
    BouncePad = 16,
    MovingObstacle = 32,
    AirObstacle = 64,
    AirBooster = 128,
};
ENUM_NAMES(LevelMechanicType, None, ClosedTube, CutTube, DownwardTube, AirBoostRing, BouncePad, MovingObstacle,
           AirObstacle, AirBooster)
constexpr LevelMechanicType operator&(LevelMechanicType a, LevelMechanicType b) {
    return LevelMechanicType(int(a) & int(b));
}
constexpr LevelMechanicType operator|(LevelMechanicType a, LevelMechanicType b) {
    return LevelMechanicType(int(a) | int(b));
}
constexpr LevelMechanicType operator~(LevelMechanicType a) { return LevelMechanicType(~int(a)); }

enum class LevelMechanicProcessingType {
    Default = 1,
    PreProcess = 2,
    PostProcess = 4
};  // middle, first and last tube; bits
ENUM_NAMES(LevelMechanicProcessingType, Default, PreProcess, PostProcess)

class LevelMechanic : public engine::Component {
    COMPONENT_TYPE(LevelMechanic, engine::Component)

public:
    using Tube = engine::Ref<TubeSceneController>;

    virtual LevelMechanicType Type() const = 0;  // one bit
    virtual void Initialize() = 0;               // before the first tube of a level
    virtual void Process(Tube tube, const TubeList& tubes) = 0;
    virtual bool IsMidSequence() const { return false; }  // the next tube goes on with what it began
    // Whether a tube of this length would be changed if it came next, and how far the next run of changed ones is.
    virtual bool ConvertsNext(float /*spawnedLength*/, float /*nextLength*/) const { return false; }
    virtual float DistanceToNextRun(float /*spawnedLength*/) const { return engine::Infinity; }
    virtual void Dispose() = 0;  // of what it created in this level
};

struct LevelMechanicEntry {
    int ProcessingType = int(LevelMechanicProcessingType::Default);  // the passes in which it runs
    engine::Ref<LevelMechanic> Mechanic;
    static const engine::FieldTable& Fields();
};

class LevelMechanicsConfiguration : public ExportableScripableObject {
    OBJECT_TYPE(LevelMechanicsConfiguration, ExportableScripableObject)

public:
    std::vector<int> LevelMechanics;  // masks, by level; they begin again after the last. Empty: no mechanics

    LevelMechanicType GetLevelMechanicsForLevel(int level) const;
    bool IsLevelMechanicEnabled(int level, LevelMechanicType type) const;
};

class LevelMechanicsManager : public SingletonMB<LevelMechanicsManager> {
    COMPONENT_TYPE(LevelMechanicsManager, SingletonMB<LevelMechanicsManager>)

public:
    engine::Ref<LevelMechanicsConfiguration> configuration;
    std::vector<LevelMechanicEntry> levelMechanics;  // in the order in which they see a tube

    LevelMechanicType GetActiveLevelMechanics() const;
    void ForceMechanic(LevelMechanicType mask);  // for one level, until Clear
    void Initialize();
    void Process(LevelMechanicProcessingType pass, LevelMechanic::Tube tube, const TubeList& tubes);
    void Clear();

    bool IsMidSequence() const;
    bool ConvertsNext(LevelMechanicType type, float spawnedLength, float nextLength) const;
    float DistanceToNextRun(LevelMechanicType type, float spawnedLength) const;
    engine::Ref<LevelMechanic> ActiveMechanic(LevelMechanicType type) const;  // none where it is off in this level
    engine::Ref<LevelMechanic> Get(LevelMechanicType type) const;  // on or off; complains where there is none
    template <class T>
    engine::Ref<T> GetMechanic(LevelMechanicType type) const {
        return engine::Ref<T>(dynamic_cast<T*>(Find(type).Get()));
    }

    // Those that replace a tube's geometry don't go together with lanes.
    static bool SuppressGeometryReplacingMechanics();
    static LevelMechanicType Filter(LevelMechanicType mask);

protected:
    void OnCreate() override;

private:
    engine::Ref<LevelMechanic> Find(LevelMechanicType type) const;
    LevelMechanicType forcedMechanicType = LevelMechanicType::None;
    bool isMechanicForced = false;
};

}  // namespace flumeway
