// One event as the studio's analytics service takes it: standard fields in a
// fixed order, a signature over some of them, and the event's own data.
#pragma once

#include "engine/data/Json.h"

#include <functional>

namespace flumeway {

struct QirSessionInfo {
    std::string id;
    int length = 0;  // seconds so far
    int count = 0;   // of the player's sessions, this one included; 0 before the services have started
};

// What every event tells of the device, the game and the player.
struct QirEventBasicParameters {
    std::string sdkVersion;
    std::string userId;
    std::string bundleId;
    std::string appVersion;
    std::string locale;
    std::string connectivity;
    int appOpenCount = 0;
    int userGameCount = 0;
    std::string screenResolution;
    std::string osVersion;
    std::string manufacturer;
    std::string model;
    std::string developerDeviceId;
    int androidScope = 0;
    bool adsConsentGiven = false;
    bool analyticsConsentGiven = false;
    std::string platform;
    std::string advertisingId;
    bool limitAdTracking = true;
    std::string trackingKey;  // signs; never part of an event

    // Left out where they are empty.
    std::string currentLevel;
    std::string idfaAuthorizationStatus;
    std::string mediation;
    std::string segmentUuid;
    std::string abTestUuid;
    std::string cohortUuid;
    std::string treatmentId;
    std::string gamingId;
    std::string installStore;
    std::string firstAppLaunchDate;
    std::string versionUuid;
    std::string attributionPlatform;
    std::string attributionUserId;
};

class QirEvent {
public:
    static constexpr std::string_view EVENT_TYPE_IMPRESSION = "impression";
    static constexpr std::string_view EVENT_TYPE_APP = "app";
    static constexpr std::string_view EVENT_TYPE_CUSTOM = "custom";

    struct Description {
        std::string name;
        std::string data;     // JSON; empty: none
        std::string context;  // the same
        std::string type;     // empty: by the name
        std::string eventId;  // empty: a new one
    };
    static void Create(Description description, const QirEventBasicParameters& parameters,
                       const QirSessionInfo& session, const std::function<void(const QirEvent&)>& complete);
    static std::string_view GetType(std::string_view name);

    const std::string& GetName() const { return _name; }
    const std::string& GetId() const { return _values["id"].AsText(); }
    std::string ToJson() const;  // throws JsonError where its data or context is none

private:
    engine::Json _values;
    std::string _name;
    std::string _jsonData;
    std::string _contextVariablesData;
};

// An event whose values somebody else has prepared.
struct PersistableAnalyticsEvent {
    std::string name;
    engine::Json values;
    std::string ToJson() const;
};

struct AnalyticsUtil {
    static std::string ConvertDictionaryToJson(const engine::Json& record, std::string_view data,
                                               std::string_view context);
};

}  // namespace flumeway
