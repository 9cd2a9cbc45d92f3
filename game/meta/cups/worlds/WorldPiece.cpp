#include "game/meta/cups/worlds/WorldPiece.h"

#include "game/meta/cups/worlds/WorldAddresses.h"

namespace flumeway {

using namespace engine;

Task<WorldPiece> WorldPiece::LoadTemplate(std::string address) {
    WorldPiece piece;
    piece.original = Assets::Load<SceneObject>(address);
    co_await piece.original;
    co_return piece;
}

Task<WorldPiece> WorldPiece::LoadIsland(std::string address) {
    if (WorldAddresses::IsTemplateAddress(address)) {
        const Task<WorldPiece> load = LoadTemplate(address);
        co_return co_await load;
    }
    const SceneLoad load = Scenes::Load(address);
    co_await load;
    WorldPiece piece;
    piece.scene = load;
    co_return piece;
}

void WorldPiece::Instantiate() {
    if (scene) return;
    instance = &Copy(*original.Result());
    if (Scene* const game = Scenes::Find("Game")) Scenes::MoveTo(*instance, *game);
}

void WorldPiece::Unload() {
    Destroy(instance);
    if (scene && scene->GetScene()) Scenes::Unload(scene->GetScene());
    *this = {};
}

}  // namespace flumeway
