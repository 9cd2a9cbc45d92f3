// Records of one kind in one array. Handles outlive their record: they then find nothing, also when the
// place is used again. Walks go by place, so they repeat with the order of adding and removing.
#pragma once

#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

namespace flumeway {

template <class T>
struct Handle {
    uint32_t index = 0, generation = 0;  // generation 0: none

    explicit operator bool() const { return generation != 0; }
    constexpr auto operator<=>(const Handle&) const = default;
};

template <class T>
class Table {
public:
    Handle<T> Add(T record) {
        if (unused.empty()) {
            unused.push_back(uint32_t(places.size()));
            places.emplace_back();
        }
        const uint32_t index = unused.back();
        unused.pop_back();
        places[index].record = std::move(record);
        ++count;
        return {index, places[index].generation};
    }
    bool Remove(Handle<T> handle) {  // false when it was gone already
        if (!Find(handle)) return false;
        Place& place = places[handle.index];
        place.record.reset();
        ++place.generation;
        unused.push_back(handle.index);
        --count;
        return true;
    }

    // Null when it is gone. Adding moves records: pointers are for use within one call.
    T* Find(Handle<T> handle) {
        if (handle.index >= places.size() || places[handle.index].generation != handle.generation) return nullptr;
        return places[handle.index].record ? &*places[handle.index].record : nullptr;
    }
    const T* Find(Handle<T> handle) const { return const_cast<Table*>(this)->Find(handle); }

    // visit(handle, record), which may remove what it is given.
    template <typename Visit>
    void Each(Visit visit) {
        for (uint32_t i = 0; i < places.size(); ++i)
            if (places[i].record) visit(Handle<T>{i, places[i].generation}, *places[i].record);
    }

    void Clear() {
        Each([this](Handle<T> handle, T&) { Remove(handle); });
    }
    int Count() const { return count; }

private:
    struct Place {
        std::optional<T> record;
        uint32_t generation = 1;
    };
    std::vector<Place> places;
    std::vector<uint32_t> unused;
    int count = 0;
};

}  // namespace flumeway
