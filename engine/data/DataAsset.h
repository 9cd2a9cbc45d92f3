// A record that designers own, as a file of its own below content/: {"type": "BumpConfig", "force": 6}.
// Shared by all that load it; changes made at run time last for the launch.
#pragma once

#include "engine/data/Fields.h"

namespace engine {

class DataAsset : public Object {
public:
    using Base = Object;
    static const FieldTable& Fields();
    // Absent keys keep their value. Throws JsonError for what is no JSON.
    void ImportFromJson(std::string_view text);

protected:
    friend void TellLoaded(DataAsset& asset);
    virtual void OnLoaded() {}  // after its fields were read, also after ImportFromJson
};

DataAsset& CopyDataAsset(const DataAsset& original);

// One of its own with the same listed fields, to change without changing the asset. Destroy ends it.
template <class T>
requires std::is_base_of_v<DataAsset, T> T& Copy(const T& original) { return static_cast<T&>(CopyDataAsset(original)); }

}  // namespace engine
