// The remote configuration of this machine: files in content/config, each a set of records by type with the fields
// that differ from their defaults, perhaps over another file ("extends"). --profile chooses one; tests name theirs.
#pragma once

#include "engine/data/Json.h"
#include "game/foundation/Feature.h"

#include <map>

namespace flumeway {

class RemoteProfile {
public:
    static const RemoteProfile& Current();   // read at the first question, from what the program was started with
    static void Use(std::string_view name);  // from now on; records that were read already keep their values

    RemoteProfile() = default;                             // with nothing in it
    explicit RemoteProfile(std::string_view name);         // reports a missing or broken file, and is empty then
    static RemoteProfile FromText(std::string_view text);  // as ToText wrote it; empty for anything else
    std::string ToText() const;

    bool Has(std::string_view recordType) const { return Count(recordType) > 0; }
    int Count(std::string_view recordType) const;  // a type can have a list of records
    template <class T>
    void Fill(T& record, int index = 0) const {
        Fill(engine::TypeName<T>(), T::Fields(), &record, index);
    }
    void Fill(FeatureConfig& record) const { Fill(record.RecordType(), record.RecordFields(), record.Record(), 0); }

private:
    void Fill(std::string_view recordType, const engine::FieldTable& fields, void* record, int index) const;
    void ReadFile(std::string_view name);

    std::map<std::string, engine::Json, std::less<>> records;
    std::vector<std::string> files;  // the chosen one, then those that it builds on
};

}  // namespace flumeway
