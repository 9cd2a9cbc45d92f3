// Looking up a text, in a scene as full as the game's.
#include "engine/data/Assets.h"
#include "engine/scene/Loop.h"
#include "game/foundation/texts/Localization.h"

#include <benchmark/benchmark.h>

namespace {

void TextLookUp(benchmark::State& state) {
    engine::Loop::Restart();
    engine::Assets::Mount("content");
    for (int i = 0; i < 3000; ++i) engine::SceneObject::Create("Object");
    flumeway::Localization::SetLanguage("PT-BR");  // most of its texts come from its base
    const std::vector<std::string> keys = flumeway::Localization::TranslationKeys();
    size_t next = 0;
    for (auto _ : state) benchmark::DoNotOptimize(flumeway::Localization::GetTranslation(keys[next++ % keys.size()]));
    engine::Loop::Restart();
}
BENCHMARK(TextLookUp);

}  // namespace
