// Lists: copies, shuffles, rotations, and choices by weight. Chance comes from the engine's shared source.
#pragma once

#include "engine/core/Log.h"
#include "engine/core/Random.h"

#include <numeric>
#include <vector>

namespace flumeway {

struct ListUtils {
    template <class T>
    static std::vector<T> Clone(const std::vector<T>& list) {
        return list;
    }

    template <class T>
    static void ShuffleList(std::vector<T>& list) {  // every order is equally likely
        const int count = int(list.size());
        for (int i = 0; i < count; ++i) std::swap(list[size_t(i)], list[size_t(engine::Random::Range(i, count))]);
    }
};

// Wrong indices are logged and leave the list as it is.
struct ExtensionMethodsList {
    template <class T>
    static void Swap(std::vector<T>& list, int first, int second) {
        if (std::max(first, second) >= int(list.size())) {
            engine::Log::Error("Can't swap indexes, the list is out of range : {0} > {1}", std::max(first, second),
                               list.size());
            return;
        }
        std::swap(list.at(size_t(first)), list.at(size_t(second)));
    }

    // Exchanges two blocks of equal length, both ends included.
    template <class T>
    static void SwapRange(std::vector<T>& list, int baseFirstIndex, int baseSecondIndex, int destFirstIndex,
                          int destSecondIndex) {
        const int largest = std::max({baseFirstIndex, baseSecondIndex, destFirstIndex, destSecondIndex});
        if (largest >= int(list.size())) {
            engine::Log::Error("Can't swap index range, the list is out of range : {0} > {1}", largest, list.size());
            return;
        }
        for (; baseFirstIndex <= baseSecondIndex && destFirstIndex <= destSecondIndex;
             ++baseFirstIndex, ++destFirstIndex)
            std::swap(list.at(size_t(baseFirstIndex)), list.at(size_t(destFirstIndex)));
    }

    template <class T>
    static void Shuffle(std::vector<T>& list) {  // each place is swapped with any other: not quite evenly mixed
        const int count = int(list.size());
        for (int i = 0; i < count; ++i) Swap(list, i, engine::Random::Range(0, count));
    }

    template <class T>
    static T GetRandomValue(const std::vector<T>& list) {  // an empty list gives the type's default
        return list.empty() ? T{} : list[size_t(engine::Random::Range(0, int(list.size())))];
    }

    template <class T>
    static void Shift(std::vector<T>& list, int offset) {  // by 1: the last one comes first
        if (std::abs(offset) >= int(list.size())) {
            engine::Log::Error("Can't shift, the list does not have enough elements");
            return;
        }
        const auto middle = offset > 0 ? list.end() - offset : list.begin() - offset;
        std::rotate(list.begin(), middle, list.end());
    }

    template <class T>
    static bool ContainsAll(const std::vector<T>& source, const std::vector<T>& values) {
        return std::ranges::all_of(values,
                                   [&](const T& value) { return std::ranges::find(source, value) != source.end(); });
    }
};

class IWeighetdItem {
public:
    virtual ~IWeighetdItem() = default;
    virtual int Weight() const = 0;
};

template <class T>
class WeightedItem : public IWeighetdItem {
public:
    WeightedItem(T item, int weight) : item(std::move(item)), weight(weight) {}
    const T& Item() const { return item; }
    int Weight() const override { return weight; }

private:
    T item;
    int weight;
};

struct WeightedItemExtensions {
    template <class Items>
    static int GetTotalWeight(const Items& items) {
        return std::accumulate(std::begin(items), std::end(items), 0,
                               [](int sum, const auto& item) { return sum + item.Weight(); });
    }
    // Chosen with a chance of its weight's share; null where nothing has weight.
    template <class Items>
    static auto GetRandomWeightedItem(const Items& items) -> decltype(&*std::begin(items)) {
        int drawn = engine::Random::Range(0, GetTotalWeight(items));
        for (const auto& item : items) {
            if (drawn < item.Weight()) return &item;
            drawn -= item.Weight();
        }
        return nullptr;
    }
};

}  // namespace flumeway
