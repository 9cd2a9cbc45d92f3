#include "game/meta/cups/showcase/EliminationRaceAvatarPool.h"

#include "game/meta/cards/CardManager.h"
#include "game/meta/shop/transports/Transports.h"
#include "game/presentation/effects/UiShowcaseAnimatorUtility.h"
#include "game/race/riders/HumanoidController.h"

namespace flumeway {

using namespace engine;

namespace {

void PrepareWarmed(SceneObject& figure) {
    if (const Ref<HumanoidController> humanoid = figure.GetComponent<HumanoidController>()) {
        humanoid->isPlayer = true;
        humanoid->ApplyRootMotion(false);
    }
    if (const Ref<Animator> animator = UiShowcaseAnimatorUtility::ResolveAnimator(&figure)) {
        UiShowcaseAnimatorUtility::ApplyShowcaseIdleImmediate(animator);
        UiShowcaseAnimatorUtility::RandomizeShowcaseIdlePhase(animator);
        animator->SetEnabled(false);
    }
    UiShowcaseAnimatorUtility::SetSkinnedMeshRenderersEnabled(&figure, false);
}

void RestoreTaken(SceneObject& figure) {
    UiShowcaseAnimatorUtility::SetSkinnedMeshRenderersEnabled(&figure, true);
    if (const Ref<Animator> animator = UiShowcaseAnimatorUtility::ResolveAnimator(&figure)) animator->SetEnabled(true);
}

}  // namespace

EliminationRaceAvatarPool::Figure EliminationRaceAvatarPool::ResolveView(const std::string& cardId) {
    const Ref<CardManager> cards = CardManager::Registered();
    return cards && !cardId.empty() ? cards->GetModel(cardId) : nullptr;
}

void EliminationRaceAvatarPool::Warm(const std::string& characterId, SceneObject& parent) {
    const Figure view = ResolveView(characterId);
    if (!view) return;
    SceneObject& figure = Copy(*view, &GetRoot(parent));
    PrepareWarmed(figure);
    _warmed[characterId].push_back(&figure);
}

EliminationRaceAvatarPool::Figure EliminationRaceAvatarPool::Take(const std::string& characterId) {
    const auto found = _warmed.find(characterId);
    while (found != _warmed.end() && !found->second.empty()) {
        const Figure figure = found->second.back();
        found->second.pop_back();
        if (!figure) continue;
        RestoreTaken(*figure);
        return figure;
    }
    return nullptr;
}

void EliminationRaceAvatarPool::Clear() {
    _warmed.clear();
    Destroy(std::exchange(_root, nullptr));  // with all that still wait there
}

SceneObject& EliminationRaceAvatarPool::GetRoot(SceneObject& parent) {
    if (!_root) _root = &SceneObject::Create(ROOT_NAME, &parent);
    return *_root;
}

}  // namespace flumeway
