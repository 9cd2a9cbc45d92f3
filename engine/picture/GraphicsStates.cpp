/*
 * Records which shader programs a stretch of play uses, saves that list, and compiles from it
 * later. A collection passed to WarmUp joins a shared queue, which Graphics::WarmUp works off by
 * calling WarmUpNext once a frame. IsWarm looks for the collection in that queue.
 */
#include "engine/picture/GraphicsStates.h"

#include "engine/core/Static.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Shader.h"

#include <algorithm>
#include <fstream>

namespace engine {

FIELDS(GraphicsStateCollection::State, shader, isSkinned)
FIELDS(GraphicsStateCollection, runtimePlatform, graphicsDeviceType, qualityLevelName, states)

namespace {
Static<std::vector<Ref<GraphicsStateCollection>>> waiting;
}

bool GraphicsStateCollection::BeginTrace() {
    if (!Device::Context()) return false;
    // The result is dropped on purpose: it takes away the programs used so far, so that EndTrace
    // gets those used since.
    ShaderProgram::TakeUsed();
    return true;
}

void GraphicsStateCollection::EndTrace() {
    states.clear();
    for (const ShaderProgram* const program : ShaderProgram::TakeUsed())
        states.push_back({program->Source().name, program->IsSkinned()});
}

bool GraphicsStateCollection::SaveToFile(const std::string& path) const {
    Json json = Json::Object({{"type", "GraphicsStateCollection"}});
    const Json fields = WriteFields(Fields(), static_cast<const Object*>(this));
    for (size_t i = 0; i < fields.Size(); ++i) json.Set(fields.Keys()[i], fields[i]);
    std::ofstream file(path, std::ios::binary);
    file << json.ToText(true) << '\n';
    // Closed before the check, so that a failure in writing out the last bytes also returns false.
    file.close();
    return bool(file);
}

void GraphicsStateCollection::WarmUp() {
    waiting->push_back(this);
    Graphics::WarmUp();
}

bool GraphicsStateCollection::IsWarm() const {
    // Not being in the queue counts as warm, also for a collection that was never put there.
    return !Device::Context() ||
           std::ranges::find(*waiting, Ref<GraphicsStateCollection>(const_cast<GraphicsStateCollection*>(this))) ==
               waiting->end();
}

bool GraphicsStateCollection::WarmUpNext() {
    while (!waiting->empty()) {
        if (const GraphicsStateCollection* const next = waiting->front().Get())
            for (const State& state : next->states)
                if (ShaderProgram::Get(state.shader, state.isSkinned).WarmUp()) return true;
        waiting->erase(waiting->begin());
    }
    return false;
}

}  // namespace engine
