/*
 * Switches readers of the remote configuration from the last session's stored copy to the current
 * profile once that has arrived. The presence of the copy in the shared state is itself the sign
 * that loading is under way, so BeginLoading fills it and FinishLoading removes it and stores the
 * current profile for the next launch.
 */
#include "game/sdk/TolvexDialStudioReader.h"

#include "engine/core/Static.h"
#include "engine/data/Preferences.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/sdk/TolvexBrumeBehaviour.h"
#include "game/sdk/core/TolvexSettings.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr std::string_view LastSessionKey = "TolvexDial.LastSession";

struct State {
    std::optional<RemoteProfile> lastSession;  // while this session's are on their way
    bool hasWarned = false;
};
Static<State> state;

}  // namespace

void TolvexDialStudioReader::BeginLoading() {
    state->lastSession = RemoteProfile::FromText(Preferences::GetText(LastSessionKey));
    // Without a usable stored text an empty profile is put in its place, since a missing one would
    // make IsReady true before anything has arrived.
    if (!state->lastSession) state->lastSession.emplace();
}

void TolvexDialStudioReader::FinishLoading() {
    state->lastSession.reset();
    const std::string text = RemoteProfile::Current().ToText();
    // An unchanged configuration costs neither a write nor a flush.
    if (text == Preferences::GetText(LastSessionKey)) return;
    Preferences::SetText(LastSessionKey, text);
    PlayerPrefsFlush::RequestFlush();
}

bool TolvexDialStudioReader::IsReady() { return !state->lastSession; }
const RemoteProfile& TolvexDialStudioReader::Items() {
    return IsReady() ? RemoteProfile::Current() : *state->lastSession;
}

void TolvexDialStudioReader::WarnOfEarlyRead(std::string_view operation, std::string_view type) {
    const bool hasStartEnded = TolvexBrumeBehaviour::InitResult();  // it may have found no connection
    // hasWarned is set only past this check, so a silent early return doesn't use up the one
    // warning.
    if (IsReady() || hasStartEnded || state->hasWarned || !TolvexSettings::Get().UseRemoteConfig) return;
    state->hasWarned = true;
    Log::Warning(
        "[TolvexDialStudioReader] TolvexBrume.{0}<{1}> was called before TolvexDial finished initializing, so it "
        "returns the previous session's cached configuration. Wait for TolvexBrume.SubscribeOnInitFinishedEvent, or "
        "check TolvexBrume.IsTolvexDialReady, before reading. If reading last-session configuration early is "
        "intentional, use TolvexBrume.EarlyTolvexDial instead.",
        operation, type);
}

}  // namespace flumeway
