// The modules of the maker's services, one of each type. Whoever needs one asks here, so that a stand-in can take its
// place:
//
//     TolvexBrumeServices::Add<IPrivacyCore>(std::make_shared<LocalPrivacy>());
//     if (IPrivacyCore* privacy = TolvexBrumeServices::TryGet<IPrivacyCore>()) ...
#pragma once

#include "engine/core/StaticEvent.h"
#include "engine/data/Type.h"

namespace flumeway {

class TolvexBrumeServices {
public:
    struct Registration {
        std::string_view type;
        std::shared_ptr<void> service;  // none until it is first asked for, where there is a factory
        std::function<std::shared_ptr<void>()> make;
    };
    template <class T>
    using Factory = std::function<std::shared_ptr<T>()>;

    inline static engine::StaticEvent<const Registration&> ServiceRegistered;
    inline static engine::StaticEvent<std::string_view> ServiceRemoved;  // its type
    inline static engine::StaticEvent<> ServicesCleared;

    // These two throw std::logic_error: for a second one of the type, and where there is none.
    template <class T>
    static void Add(std::shared_ptr<T> service) {
        Put({engine::TypeName<T>(), std::move(service), nullptr});
    }
    template <class T>
    static void AddFactory(Factory<T> make) {
        Put({engine::TypeName<T>(), nullptr, std::move(make)});
    }
    template <class T>
    static T& Get() {
        return *static_cast<T*>(Find(engine::TypeName<T>(), true));
    }
    template <class T>
    static T* TryGet() {  // null where there is none
        return static_cast<T*>(Find(engine::TypeName<T>(), false));
    }

    template <class T>
    static bool IsRegistered() {
        return RegistrationOf(engine::TypeName<T>()) != nullptr;
    }
    template <class T>
    static bool Exists() {  // made already
        return IsRegistered<T>() && RegistrationOf(engine::TypeName<T>())->service;
    }
    template <class T>
    static bool Remove() {
        return Remove(engine::TypeName<T>());
    }
    template <class T>
    static void Replace(std::shared_ptr<T> service) {
        Remove<T>();
        Add<T>(std::move(service));
    }
    template <class T>
    static void WhenServiceRegistered(std::function<void(T&)> then) {  // at once where it is
        if (T* const service = TryGet<T>()) return then(*service);
        const auto token = std::make_shared<engine::EventToken>();
        *token = ServiceRegistered.Add([token, then = std::move(then)](const Registration& registration) {
            if (registration.type != engine::TypeName<T>()) return;
            ServiceRegistered.Remove(*token);
            then(Get<T>());
        });
    }
    static const std::vector<Registration>& GetRegistrations();
    static void Clear();  // the last first; a service ends with its last user
    static void DisposeAll() { Clear(); }

private:
    static void Put(Registration registration);
    static Registration* RegistrationOf(std::string_view type);
    static void* Find(std::string_view type, bool mustBe);
    static bool Remove(std::string_view type);
};

}  // namespace flumeway
