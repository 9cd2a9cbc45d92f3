// Whole records of the player's, each stored as one JSON text with a copy of the text before it, which stands in
// when the first is damaged. Change the live record, then ask for its saving:
//
//     PlayerDataManager::Instance()->Get<AdsData>().FirstOpenCheck = true;
//     PlayerDataManager::Instance()->Save<AdsData>();
#pragma once

#include "engine/core/StaticEvent.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

struct AdsData {
    bool IsInterGradePeriodOver = false;
    bool FirstOpenCheck = false;
    float TimeWithoutInters = 0;
    static const engine::FieldTable& Fields();
};

class PlayerDataManager : public SingletonMB<PlayerDataManager> {
    COMPONENT_TYPE(PlayerDataManager, SingletonMB<PlayerDataManager>)

public:
    static constexpr const char* PREFIX = "Flumeway_";
    static constexpr const char* PREVIOUS_PREFIX = "Flumeway_Previous_";
    inline static engine::StaticEvent<> StateLoadedEvent;

    template <class T>
    T& Get() {  // throws for what was not loaded
        return *static_cast<T*>(Find(engine::TypeName<T>()).record.get());
    }
    template <class T>
    void Save() {  // at once, or with others when the last save is old enough
        Save(Find(engine::TypeName<T>()));
    }
    void ClearAll();  // the copies stay

protected:
    void OnCreate() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override;

private:
    struct Entry {
        std::string type;
        const engine::FieldTable* fields;
        std::shared_ptr<void> record;
    };
    template <class T>
    void Load() {
        Load({std::string(engine::TypeName<T>()), &T::Fields(), std::make_shared<T>()});
    }
    void Load(Entry entry);
    Entry& Find(std::string_view type);
    void Save(Entry& entry);
    static void Write(const Entry& entry);
    void DrainQueue();
    engine::Routine SaveWhenDue();

    std::vector<std::unique_ptr<Entry>> entries;
    std::vector<Entry*> savingQueue;  // each once
    int64_t lastSaveTimestamp = 0;
    engine::RoutineHandle waiting;
};

}  // namespace flumeway
