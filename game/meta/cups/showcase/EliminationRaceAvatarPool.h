// Figures that are made ahead for the showcase and wait unseen. It owns them until they are taken.
#pragma once

#include "engine/scene/SceneObject.h"

#include <map>

namespace flumeway {

class EliminationRaceAvatarPool {
public:
    using Figure = engine::Ref<engine::SceneObject>;
    static constexpr const char* ROOT_NAME = "EliminationAvatarPool";

    static Figure ResolveView(const std::string& cardId);  // a card's template; none where it has none

    void Warm(const std::string& characterId, engine::SceneObject& parent);
    Figure Take(const std::string& characterId);  // none where none waits
    void Clear();

private:
    engine::SceneObject& GetRoot(engine::SceneObject& parent);

    std::map<std::string, std::vector<Figure>> _warmed;
    engine::Ref<engine::SceneObject> _root;
};

}  // namespace flumeway
