#include "game/meta/cups/cups/CupData.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr std::string_view ProgressKey = "CupData_{0}_{1}_Progress";

}  // namespace

CupData::CupData(CupSettings settings, int iteration, const Options& options)
    : Settings(std::move(settings)),
      iteration(iteration),
      isAreaCup(options.isAreaCup),
      progressId(options.progressId.empty() ? GetStableId() : options.progressId),
      progress(GetProgressKey(progressId)) {
    constexpr int MostRaces = 1000;  // each has its dot on the screen
    if (Settings.levels > MostRaces) {
        Log::Error("{0}: {1} races are set, and a cup has at most {2}", Settings.name, Settings.levels, MostRaces);
        Settings.levels = MostRaces;
    }
    if (options.progressId.empty()) MigrateLegacyProgress(options.legacyName);
    ClampProgressToLevels();
}

std::string CupData::GetName() const {
    return iteration < 2 ? Settings.name : Format("{0} {1}", Settings.name, iteration);
}
std::string CupData::GetProgressKey(std::string_view id) const { return Format(ProgressKey, id, iteration); }

// Stored as locked, not deleted: else the progress of older versions would be taken over again.
void CupData::ForgetAllPasses() {
    for (int pass = 0; pass < iteration; ++pass) PlayerPrefsInt(Format(ProgressKey, progressId, pass)).SetValue(0);
    ResetProgress(true);
}

void CupData::MigrateLegacyProgress(const std::string& legacyName) {
    if (progress.HasValue()) return;
    const int best = Max(GetLegacyProgress(legacyName), GetLegacyProgress(Settings.name));
    if (best >= 1) SetProgress(best);
}

int CupData::GetLegacyProgress(const std::string& name) const {
    return name.empty() || name == GetStableId() ? 0 : PlayerPrefsInt(GetProgressKey(name), 0, false).Value();
}

void CupData::ClampProgressToLevels() {
    if (GetProgress() > Settings.levels + 1) Complete();
}

}  // namespace flumeway
