/*
 * Finds effect templates by kind in a plain list and, once the asset is loaded, reports entries
 * that share both kind and id. The first match wins, so the order of the list decides between
 * several templates of one kind.
 */
#include "game/presentation/effects/FxDatabase.h"

#include "engine/core/Log.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(FxObjectItem, type, id, fxPrefab)
FIELDS(FxDatabase, fxList)

void FxDatabase::ValidateDatabase() const {
    std::string duplicates;
    for (const FxObjectItem& item : fxList) {
        const auto isSame = [&](const FxObjectItem& other) { return other.type == item.type && other.id == item.id; };
        // An item also matches itself, so only a count above one is a duplicate. Both items of a
        // pair add their id to the message.
        if (std::ranges::count_if(fxList, isSame) > 1) duplicates += (duplicates.empty() ? "" : ", ") + item.id;
    }
    if (!duplicates.empty()) Log::Error("Database has duplicates: {0}", duplicates);
}

// The sort is stable, so the template that a lookup finds for a kind stays the same.
void FxDatabase::Sort() { std::ranges::stable_sort(fxList, {}, &FxObjectItem::type); }

Ref<FxObject> FxDatabase::GetPoolFxPrefab(FxEnum type, Ref<FxObject> fallback) const {
    const auto found = std::ranges::find(fxList, type, &FxObjectItem::type);
    return found == fxList.end() ? fallback : found->fxPrefab;
}

}  // namespace flumeway
