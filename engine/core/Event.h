// Raised synchronously, in the order of subscribing, over the list as it was when the raise began.
// A handler bound to an owner dies with it; a free handler owns its state and is removed by its token.
//
//     EventBus::OnRaceStart.Add(this, &Hud::RaceStarted);      // and .Remove(this, &Hud::RaceStarted)
//     auto token = screen->Closed.Add([=] { ... });            // and .Remove(token)
//     Listen(EventBus::OnRaceStart, &Hud::RaceStarted);        // in a component: ends with its next OnDisable
#pragma once

#include "engine/core/Log.h"
#include "engine/core/Object.h"

#include <algorithm>
#include <cstring>
#include <functional>
#include <memory>

namespace engine {

struct EventToken {
    uint64_t number = 0;
    explicit operator bool() const { return number != 0; }
};

uint64_t NextEventToken();

// How long a handler serves while its owner lives: until a counter, which lies in the owner, moves on.
struct EventTerm {
    const uint32_t* counter = nullptr;  // none: as long as the owner lives
    uint32_t begun = 0;
    bool IsOver() const { return counter && *counter != begun; }
};

template <class... Args>
class Event {
public:
    Event() = default;
    Event(const Event&) {}  // a copied object starts without handlers
    Event& operator=(const Event&) { return *this; }

    template <class Owner, class Base>
    void Add(Owner* owner, void (Base::*method)(Args...), EventTerm term = {}) {
        AddMethod(
            owner, method, [target = static_cast<Base*>(owner), method](Args... args) { (target->*method)(args...); },
            term);
    }
    template <class Owner, class Base>
    void Remove(Owner* owner, void (Base::*method)(Args...)) {
        Handler wanted;
        wanted.Identify(owner, method);
        RemoveLast([&](const Handler& h) { return h.SameMethod(wanted); });
    }
    void Add(void (*function)(Args...)) {
        Handler handler{.call = function};
        std::memcpy(handler.method, &function, sizeof function);
        Put(std::move(handler));
    }
    void Remove(void (*function)(Args...)) {
        Handler wanted;
        std::memcpy(wanted.method, &function, sizeof function);
        RemoveLast([&](const Handler& h) { return h.SameMethod(wanted); });
    }
    template <class Function>
    requires std::is_invocable_v<Function&, Args...> EventToken Add(Function function) {
        Handler handler{.call = std::move(function), .token = NextEventToken()};
        const EventToken token{handler.token};
        Put(std::move(handler));
        return token;
    }
    // A free function object that ends with its owner.
    EventToken AddOwned(const Object* owner, std::function<void(Args...)> function, EventTerm term = {}) {
        Handler handler{.call = std::move(function), .owner = owner->Id(), .term = term, .token = NextEventToken()};
        const EventToken token{handler.token};
        Put(std::move(handler));
        return token;
    }
    void Remove(EventToken token) {
        if (token) RemoveLast([&](const Handler& h) { return h.token == token.number; });
    }
    void Clear() { handlers.reset(); }

    // A handler that throws is logged, and the others still run.
    void Raise(Args... args) const {
        Each([&](const Handler& handler) {
            try {
                handler.call(args...);
            } catch (...) { Log::CurrentException("an event's handler"); }
        });
    }
    // What a handler throws ends the raise and reaches the caller.
    void RaiseThrough(Args... args) const {
        Each([&](const Handler& handler) { handler.call(args...); });
    }

    int Count() const {
        int count = 0;
        Each([&](const Handler&) { ++count; });
        return count;
    }

private:
    struct Handler {
        std::function<void(Args...)> call;
        ObjectId owner{};  // none: a free handler
        EventTerm term{};
        const void* target = nullptr;
        unsigned char method[16] = {};  // the method's pointer, for comparing
        uint64_t token = 0;

        template <class Owner, class Method>
        void Identify(Owner* object, Method pointer) {
            static_assert(sizeof pointer <= sizeof method);
            target = object;
            std::memcpy(method, &pointer, sizeof pointer);
        }
        bool SameMethod(const Handler& other) const {
            return token == 0 && target == other.target && std::memcmp(method, other.method, sizeof method) == 0;
        }
        bool IsAlive() const { return owner == ObjectId{} || Object::IsAlive(owner); }
        bool HasEnded() const { return !IsAlive() || term.IsOver(); }
    };
    using List = std::vector<Handler>;

    template <class Owner, class Method>
    void AddMethod(Owner* owner, Method method, std::function<void(Args...)> call, EventTerm term) {
        Handler handler{.call = std::move(call), .term = term};
        handler.Identify(owner, method);
        if constexpr (std::is_base_of_v<Object, Owner>) handler.owner = owner->Id();
        Put(std::move(handler));
    }
    void Put(Handler handler) {
        List& list = Writable();
        if (list.size() == list.capacity()) std::erase_if(list, [](const Handler& h) { return h.HasEnded(); });
        list.push_back(std::move(handler));
    }
    template <class Test>
    void RemoveLast(Test test) {
        if (!handlers) return;
        for (size_t i = handlers->size(); i-- > 0;) {
            if ((*handlers)[i].HasEnded() || !test((*handlers)[i])) continue;
            List& list = Writable();
            list.erase(list.begin() + ptrdiff_t(i));
            return;
        }
    }
    List& Writable() const {  // a raise in progress keeps its own list
        if (!handlers) handlers = std::make_shared<List>();
        else if (handlers.use_count() > 1) handlers = std::make_shared<List>(*handlers);
        return *handlers;
    }
    template <class Visit>
    void Each(Visit visit) const {
        if (!handlers) return;
        if (std::ranges::any_of(*handlers, &Handler::HasEnded))
            std::erase_if(Writable(), [](const Handler& h) { return h.HasEnded(); });
        const std::shared_ptr<List> list = handlers;
        for (const Handler& handler : *list)
            if (handler.IsAlive()) visit(handler);
    }

    mutable std::shared_ptr<List> handlers;  // whose term is over stays in it until the next raise
};

}  // namespace engine
