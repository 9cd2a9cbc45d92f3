/*
 * Stores the player's record as JSON text in the preferences and reads it back. Save moves the
 * current text to the backup key before it writes the new one, and Load turns to that backup when
 * the current text cannot be parsed.
 */
#include "game/features/powertiers/progress/PowerLevelStore.h"

#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/data/Type.h"
#include "game/foundation/data/PlayerPrefsFlush.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerLevelSaveData, Level, Cards, RvBank, TabFtueDone, RacesSinceBotShark, BotSharkInterval, FirstSharkDone,
       SharkSpeedLevel, SharkDurationLevel, SharkChargeLevel, SharkTutorialDone)

PowerLevelSaveData PowerLevelStore::Load() {
    PowerLevelSaveData data;
    if (!TryParse(Preferences::GetText(Key), data)) TryParse(Preferences::GetText(PreviousKey), data);
    return data;
}

bool PowerLevelStore::TryParse(std::string_view text, PowerLevelSaveData& data) {
    try {
        const Json json = Json::Parse(text);
        // A Level that is no integer rejects the whole text; a missing one does not.
        if (!json.IsObject() || (json.Has("Level") && !json["Level"].IsInteger())) return false;
        // Clears what the caller had in the record, so that nothing of it mixes with the text.
        data = {};
        OverwriteFromJson(data, text, Key);
        return true;
    } catch (const JsonError&) { return false; }
}

void PowerLevelStore::Save(const PowerLevelSaveData& data) {
    // An empty current text does not replace the backup.
    if (const std::string before = Preferences::GetText(Key); !before.empty())
        Preferences::SetText(PreviousKey, before);
    Preferences::SetText(Key, ToJsonText(data));
    PlayerPrefsFlush::RequestFlush();
}

// Both keys must go, or Load would bring the old progress back from the backup.
void PowerLevelStore::Clear() {
    Preferences::Delete(Key);
    Preferences::Delete(PreviousKey);
}

}  // namespace flumeway
