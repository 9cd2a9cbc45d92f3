// Callbacks for one moment: each stands in the list once, and one that throws is reported while the others still run.
// A callback of a component is forgotten with it.
#pragma once

#include "engine/core/Event.h"

namespace flumeway {

void ReportCaught(std::string_view tag);  // the exception being handled

template <class Value>
class HandledAction {
public:
    explicit HandledAction(std::string tag) : tag(std::move(tag)) {}

    // A function, or an object and its method; Remove takes the same.
    template <class... Callback>
    void Add(Callback... callback) {
        for (const auto& one : callbacks) {
            if (one->Count() == 0) continue;
            one->Remove(callback...);
            if (one->Count() == 0) return one->Add(callback...);  // it was this one
        }
        callbacks.push_back(std::make_shared<One>());
        callbacks.back()->Add(callback...);
    }
    template <class... Callback>
    void Remove(Callback... callback) {
        for (const auto& one : callbacks) one->Remove(callback...);
        std::erase_if(callbacks, [](const auto& one) { return one->Count() == 0; });
    }
    void Invoke(Value value) const {
        for (const auto& one : std::vector(callbacks)) {
            try {
                one->RaiseThrough(value);
            } catch (...) { ReportCaught(tag); }
        }
    }

private:
    using One = engine::Event<Value>;
    std::vector<std::shared_ptr<One>> callbacks;
    std::string tag;
};

}  // namespace flumeway
