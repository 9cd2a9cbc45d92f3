#include "game/foundation/interface/RandomizePseudo.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Utf8.h"

namespace flumeway {

using namespace engine;

FIELDS(PseudoPool, _strings)
FIELDS(PicturesPool, _pictureAnonym, _pictures)

namespace {

std::string TakeAny(std::vector<std::string>& names) {
    const auto picked = names.begin() + Random::Range(0, int(names.size()));
    std::string name = std::move(*picked);
    names.erase(picked);
    return name;
}

}  // namespace

std::string PseudoPool::GetRandomString(int minimumLength, int maximumLength) const {
    if (maximumLength != -1 && maximumLength < minimumLength) {
        Log::Warning("Error string size asked with min:{0} max:{1} return empty", minimumLength, maximumLength);
        return {};
    }
    for (std::vector<std::string> left = _strings; !left.empty();) {
        std::string name = TakeAny(left);
        const int length = Utf8::Count(name);
        if (length > minimumLength && (maximumLength == -1 || length < maximumLength)) return name;
    }
    Log::Warning("No string selection found with min:{0} max:{1} return empty", minimumLength, maximumLength);
    return {};
}

std::vector<std::string> RandomizePseudo::GetRandomPseudos(Ref<PseudoPool> pool, int count, bool duplicatesAllowed) {
    std::vector<std::string> names;
    if (!pool || pool->_strings.empty()) return names;
    if (int(pool->_strings.size()) < count && !duplicatesAllowed) {
        Log::Info("Not enough element in {0} to have no duplicate", pool->Name());
        duplicatesAllowed = true;
    }
    std::vector<std::string> left = pool->_strings;
    while (int(names.size()) < count) names.push_back(duplicatesAllowed ? pool->GetRandomString() : TakeAny(left));
    return names;
}

Ref<Sprite> PicturesPool::GetRandomPicture(bool includeAnonymous) {
    constexpr int retries = 5;
    const int count = int(_pictures.size());
    if (count == 0) return _pictureAnonym;
    int index = Random::Range(0, count), tries = 0;
    for (; tries < retries && std::ranges::count(picked, index); ++tries) index = Random::Range(0, count);
    if (includeAnonymous && int(picked.size()) >= count && tries == retries) return _pictureAnonym;
    picked.push_back(index);
    return _pictures[size_t(index)];
}

}  // namespace flumeway
