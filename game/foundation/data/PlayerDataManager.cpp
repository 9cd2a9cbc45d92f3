/*
 * Keeps player records in memory and stores each as JSON. Save only queues an entry, and the queue
 * is drained at once or by a single waiting routine. The text is made in Write, so changes between
 * the request and the draining are stored too. Pausing and quitting drain the queue before forcing
 * it to disk.
 */
#include "game/foundation/data/PlayerDataManager.h"

#include "engine/data/Preferences.h"
#include "game/foundation/data/JsonValidate.h"
#include "game/foundation/data/PlayerPrefsFlush.h"

#include <stdexcept>

namespace flumeway {

using namespace engine;

FIELDS(AdsData, IsInterGradePeriodOver, FirstOpenCheck, TimeWithoutInters)
FIELDS(PlayerDataManager)

void PlayerDataManager::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance()) return;
    Load<AdsData>();
    StateLoadedEvent.Raise();
}

void PlayerDataManager::Load(Entry entry) {
    const std::string key = PREFIX + entry.type;
    std::string text = Preferences::GetText(key);
    // An empty text means that nothing is stored: the record keeps its defaults and the copy is
    // not consulted, so it does not return after ClearAll.
    if (!text.empty() && !JsonValidate::IsValidJson(text)) {
        text = Preferences::GetText(PREVIOUS_PREFIX + entry.type);
        if (!JsonValidate::IsValidJson(text)) text.clear();
        else Preferences::SetText(key, text);
    }
    if (!text.empty()) OverwriteFromJson(*entry.fields, entry.record.get(), text, key);
    // Each entry has its own allocation, so the pointers in savingQueue stay valid while the
    // vector grows.
    entries.push_back(std::make_unique<Entry>(std::move(entry)));
}

PlayerDataManager::Entry& PlayerDataManager::Find(std::string_view type) {
    for (const auto& entry : entries)
        if (entry->type == type) return *entry;
    throw std::invalid_argument("there is no player data of type " + std::string(type));
}

void PlayerDataManager::Save(Entry& entry) {
    if (std::ranges::count(savingQueue, &entry)) return;
    savingQueue.push_back(&entry);
    if (PlayerPrefsFlush::IsDue(lastSaveTimestamp)) DrainQueue();
    else if (!waiting) waiting = StartRoutine(SaveWhenDue());
}

Routine PlayerDataManager::SaveWhenDue() {
    while (!PlayerPrefsFlush::IsDue(lastSaveTimestamp)) co_await RealSeconds(1);
    DrainQueue();
}

void PlayerDataManager::Write(const Entry& entry) {
    const std::string key = PREFIX + entry.type, text = TextOfFields(*entry.fields, entry.record.get(), false);
    const std::string previous = Preferences::GetText(key);
    Preferences::SetText(key, text);
    // The old text moves to the copy only when the new one is readable; otherwise the copy keeps
    // what it had.
    if (JsonValidate::IsValidJson(text)) Preferences::SetText(PREVIOUS_PREFIX + entry.type, previous);
}

void PlayerDataManager::DrainQueue() {
    lastSaveTimestamp = PlayerPrefsFlush::GetNowTimestamp();
    if (savingQueue.empty()) return;
    for (const Entry* const entry : std::exchange(savingQueue, {})) Write(*entry);
    PlayerPrefsFlush::FlushNow();
}

void PlayerDataManager::ClearAll() {
    for (const auto& entry : entries) Preferences::Delete(PREFIX + entry->type);
    // The queue points into entries and must be emptied along with them.
    savingQueue.clear();
    entries.clear();
}

void PlayerDataManager::OnApplicationPause(bool paused) {
    if (paused) OnApplicationQuit();
}
void PlayerDataManager::OnApplicationQuit() {
    DrainQueue();
    PlayerPrefsFlush::FlushToDisk();
}

}  // namespace flumeway
