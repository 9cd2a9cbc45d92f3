// Names and pictures for rivals, out of designers' lists.
#pragma once

#include "engine/data/DataAsset.h"
#include "engine/picture/Sprite.h"

namespace flumeway {

class PseudoPool : public engine::DataAsset {
    OBJECT_TYPE(PseudoPool, engine::DataAsset)

public:
    std::vector<std::string> _strings;

    // Longer than the one and, unless it is -1, shorter than the other; empty, with a warning, where there is none.
    std::string GetRandomString(int minimumLength = 1, int maximumLength = -1) const;
};

struct RandomizePseudo {
    // Twice the same name only where it is allowed, or the pool is too small.
    static std::vector<std::string> GetRandomPseudos(engine::Ref<PseudoPool> pool, int count,
                                                     bool duplicatesAllowed = false);
};

class PicturesPool : public engine::DataAsset {
    OBJECT_TYPE(PicturesPool, engine::DataAsset)

public:
    engine::Ref<engine::Sprite> _pictureAnonym;
    std::vector<engine::Ref<engine::Sprite>> _pictures;

    // One that was not handed out yet, if five more tries find one. When all have been, the anonymous one may come.
    engine::Ref<engine::Sprite> GetRandomPicture(bool includeAnonymous = true);
    void ClearPick() { picked.clear(); }

private:
    std::vector<int> picked;  // every hand-out, also the second of the same
};

}  // namespace flumeway
