// A writable value that outlives scenes. One call gives every one of them its first value back,
// so that a test or a restarted game finds nothing of the last run.
#pragma once

#include <new>
#include <type_traits>
#include <utility>

namespace engine {

class StaticValue {
public:
    static void ResetAll();
    StaticValue(const StaticValue&) = delete;

protected:
    StaticValue();
    virtual ~StaticValue() = default;
    virtual void Reset() = 0;

private:
    StaticValue* next;
};

// `first` is kept as it was given; a type that cannot be copied starts as its constructor leaves it.
template <class T>
class Static final : StaticValue {
public:
    Static() requires std::is_default_constructible_v<T> { new (&storage) T(); }
    explicit Static(T first) requires std::is_copy_constructible_v<T> : first(std::move(first)) {
        new (&storage) T(this->first);
    }
    ~Static() override {}  // the value stays to the very end, when other statics may still ask for it

    T& operator*() { return *std::launder(reinterpret_cast<T*>(&storage)); }
    T* operator->() { return &**this; }
    Static& operator=(T next) {
        **this = std::move(next);
        return *this;
    }

private:
    struct Nothing {};
    void Reset() override {
        (**this).~T();
        if constexpr (std::is_copy_constructible_v<T>) new (&storage) T(first);
        else new (&storage) T();
    }
    [[no_unique_address]] const std::conditional_t<std::is_copy_constructible_v<T>, T, Nothing> first{};
    alignas(T) unsigned char storage[sizeof(T)];
};

}  // namespace engine
