// A feature is described by a record: plain fields with defaults, overwritten once a launch by remote
// configuration, and read live ever after. The records stand in records/; FeatureConfiguration holds them all.
#pragma once

#include "engine/data/Fields.h"

#include <memory>
#include <string>

namespace flumeway {

class FeatureConfig {
public:
    virtual ~FeatureConfig() = default;
    virtual bool GetIsEnabledValue() const = 0;
    virtual int GetFirstTimeAppearanceValue() const = 0;  // the progression level from which it is offered
    bool IsFeatureEnabled() const;                        // switched on, and the player's level has reached it

    virtual std::string_view RecordType() const = 0;  // "LevelGenerationRemoteConfig"
    virtual const engine::FieldTable& RecordFields() const = 0;
    virtual void* Record() = 0;  // what RecordFields() walks over
};

// What every record derives from. The feature's switch is its field IsEnabled (or isEnabled), the first level its
// field FirstTimeAppearance (or firstTimeAppearance), 0 without one; a record that answers otherwise overrides.
template <class T>
class FeatureRecord : public FeatureConfig {
public:
    bool GetIsEnabledValue() const override {
        if constexpr (requires { Self().IsEnabled; }) return Self().IsEnabled;
        else if constexpr (requires { Self().isEnabled; }) return Self().isEnabled;
        else return true;
    }
    int GetFirstTimeAppearanceValue() const override {
        if constexpr (requires { Self().FirstTimeAppearance; }) return Self().FirstTimeAppearance;
        else if constexpr (requires { Self().firstTimeAppearance; }) return Self().firstTimeAppearance;
        else return 0;
    }
    std::string_view RecordType() const final { return engine::TypeName<T>(); }
    const engine::FieldTable& RecordFields() const final { return T::Fields(); }
    void* Record() final { return static_cast<T*>(this); }

private:
    const T& Self() const { return static_cast<const T&>(*this); }
};

// Holds one record, its defaults from the beginning. Asking whether the feature is on needs no more than this
// header; reading the record needs the record's own.
class FeatureBase {
public:
    bool IsEnabled() const { return config->IsFeatureEnabled(); }  // needs a record
    explicit operator bool() const;                                // off without one
    FeatureConfig* Record() const { return config.get(); }
    const std::shared_ptr<FeatureConfig>& SharedRecord() const { return config; }
    virtual void Renew() = 0;  // a new record with its defaults
    virtual std::string_view RecordType() const = 0;

protected:
    ~FeatureBase() = default;
    std::shared_ptr<FeatureConfig> config;
};

template <class T>
class Feature final : public FeatureBase {
public:
    Feature() { Feature::Renew(); }

    T& Config() const { return static_cast<T&>(*config); }
    void Initialize(std::shared_ptr<T> record) { config = std::move(record); }
    void Initialize(const std::shared_ptr<FeatureConfig>& record) { config = std::dynamic_pointer_cast<T>(record); }
    void Renew() override { config = std::make_shared<T>(); }
    std::string_view RecordType() const override { return engine::TypeName<T>(); }

    static const engine::FieldTable& Fields() {  // as data: {"_config": {the record's fields}}
        static const engine::FieldTable table(nullptr, {{"_config",
                                                         [](void* owner) -> void* {
                                                             Feature& feature = *static_cast<Feature*>(owner);
                                                             if (!feature.config) feature.Renew();
                                                             return &feature.Config();
                                                         },
                                                         &engine::ValueTypeOf<T>()}});
        return table;
    }
};

}  // namespace flumeway
