// A writable value that outlives scenes. One call gives every one of them its first value back,
// so that a test or a restarted game finds nothing of the last run.
#pragma once

#include <new>
#include <tuple>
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

template <class T>
class Static final : StaticValue {
public:
    Static() : Static(T{}) {}
    explicit Static(T first) requires std::is_copy_constructible_v<T> : first(first), value(std::move(first)) {}

    T& operator*() { return value; }
    const T& operator*() const { return value; }
    T* operator->() { return &value; }
    const T* operator->() const { return &value; }
    Static& operator=(T next) {
        value = std::move(next);
        return *this;
    }

private:
    void Reset() override { value = first; }
    const T first;
    T value;
};

// For what cannot be copied: made anew at each reset.
template <class T>
    requires(!std::is_copy_constructible_v<T>)
class Static<T> final : StaticValue {
public:
    Static() { new (&storage) T(); }
    ~Static() override { (**this).~T(); }
    T& operator*() { return *std::launder(reinterpret_cast<T*>(&storage)); }
    T* operator->() { return &**this; }

private:
    void Reset() override {
        (**this).~T();
        new (&storage) T();
    }
    alignas(T) unsigned char storage[sizeof(T)];
};

}  // namespace engine
