// The remote configuration of this machine: files in content/config, each a set of records by type with the fields
// that differ from their defaults, perhaps over another file ("extends"). --profile chooses one; tests name theirs.
#pragma once

#include "engine/data/Json.h"
#include "game/foundation/Feature.h"

#include <map>
#include <optional>

namespace flumeway {

class RemoteProfile {
public:
    static const RemoteProfile& Current();   // read at the first question, from what the program was started with
    static void Use(std::string_view name);  // from now on; records that were read already keep their values

    static constexpr std::string_view Shipped = "live";  // stands in for whatever cannot be had

    explicit RemoteProfile(std::string_view name = Shipped);              // a missing or broken file is reported
    static std::optional<RemoteProfile> FromText(std::string_view text);  // nothing unless ToText wrote it
    std::string ToText() const;

    bool Has(std::string_view recordType) const { return Count(recordType) > 0; }
    int Count(std::string_view recordType) const;  // a type can have a list of records
    template <class T>
    void Fill(T& record, int index = 0) const {
        Fill(engine::TypeName<T>(), T::Fields(), &record, index);
    }
    void Fill(FeatureConfig& record) const { Fill(record.RecordType(), record.RecordFields(), record.Record(), 0); }

private:
    using Records = std::map<std::string, engine::Json, std::less<>>;

    explicit RemoteProfile(Records records) : records(std::move(records)) {}
    void Fill(std::string_view recordType, const engine::FieldTable& fields, void* record, int index) const;
    bool ReadFile(std::string_view name);

    Records records;
    std::vector<std::string> files;  // the chosen one, then those that it builds on
};

}  // namespace flumeway
