// Captures the skyline cup's tracks, lays out their cities, checks them by the rules and budgets, and writes both into
// the first folder. The second gets the layouts as they were generated, for whoever writes edits. Nothing is written
// unless all three are sound.
#include "engine/core/Log.h"
#include "engine/data/Assets.h"
#include "engine/picture/Camera.h"
#include "engine/system/Program.h"
#include "game/app/StartGame.h"
#include "game/meta/cups/skyline/SkylineCupArms.h"
#include "game/meta/cups/skyline/authoring/SkylineBudgetEstimator.h"
#include "game/meta/cups/skyline/authoring/SkylineLayoutRules.h"
#include "game/meta/cups/skyline/city/SkylineCityData.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "tools/skyline/CityPlanner.h"

#include <fstream>
#include <iostream>

using namespace engine;
using namespace flumeway;

namespace {

using Placements = std::vector<SkylinePlacement>;
const std::string World = "environments/00_skyline/";

// The most that a rider's camera sees anywhere on the track.
SkylineBudgetEstimator::Cost WorstCost(const Placements& placements, const SkylinePolyline& line, const SkylineKit& kit,
                                       int detail) {
    // A temporary object carries the camera for the view matrix. It is destroyed before the
    // return, or each call would leave another in the scene.
    SceneObject& eye = SceneObject::Create("Estimate");
    Camera& camera = eye.AddComponent<Camera>();
    // Find is dereferenced without a check here: BakeCity has already thrown for an id that the
    // kit lacks.
    const auto pieceOf = [&](const std::string& id) {
        const SkylineKitEntry& entry = *kit.Find(id);
        return SkylineBudgetEstimator::Piece{entry._triangleCount, entry._kitClass == SkylineKitClass::Prop,
                                             bool(entry._facadeMaterial)};
    };
    SkylineBudgetEstimator::Cost worst;
    // Points lie about 2 m apart, so this looks from every 50 m or so, 3 m above the slide, at a
    // point some 8 m ahead. The bound keeps line[i + 4] inside; a line of fewer than five points
    // is not looked from at all.
    for (size_t i = 0; i + 4 < line.size(); i += 25) {
        eye.SetPosition(line[i] + Vector3::Up() * 3);
        eye.LookAt(line[i + 4]);
        const auto planes =
            FrustumOf(Matrix4::Perspective(70, 9.0f / 16, 0.2f, SkylineLayoutRules::CityCameraFar) * camera.ToView());
        const auto cost = SkylineBudgetEstimator::Estimate(placements, detail, planes, eye.Position(), pieceOf);
        // Triangles and draws are maximised apart and may come from different places: views of 90k
        // triangles in 40 draws and 70k in 60 give 90k in 60.
        worst = {Max(worst.triangles, cost.triangles), Max(worst.draws, cost.draws)};
    }
    Destroy(&eye);
    return worst;
}

Json Numbers(std::initializer_list<float> values, double steps = 100) {
    Json list = Json::Array();
    // With 100 steps 1.2345 becomes 1.23. Adding 0.0 turns a negative zero into a plain one:
    // -0.004 rounds to -0, which could otherwise reach the file with its sign.
    for (const float value : values) list.Add(std::round(value * steps) / steps + 0.0);
    return list;
}
Json Numbers(Vector4 v) { return Numbers({v.x, v.y, v.z, v.w}); }

// The three lists run in parallel: the same index in places, scales and details is the same piece,
// so they must grow together.
Json BatchOf(const SkylineKitEntry& entry, const Placements& placements) {
    Json places = Json::Array(), scales = Json::Array(), details = Json::Array();
    for (const SkylinePlacement& piece : placements) {
        if (piece._kitId != entry._id) continue;
        places.Add(Numbers(Vector4(piece._position, piece._yaw)));
        // Four decimals, since a scale is multiplied by the mesh's size: an error of 0.005 would
        // make a 100 m mesh half a metre too large.
        scales.Add(Numbers({piece._scale, piece._scale * piece.VerticalScale()}, 10000));
        details.Add(piece._detail);
    }
    const SkylineLodPolicy policy = entry._kitClass == SkylineKitClass::Block  ? SkylineLodPolicy::CellLod
                                    : entry._kitClass == SkylineKitClass::Prop ? SkylineLodPolicy::CullFar
                                                                               : SkylineLodPolicy::Always;
    const std::string mesh = World + "models/" + entry._id;
    // A missing far mesh falls back to the full one, and a missing distant mesh to the far one.
    // With only _far there the list is mesh, far, far; with neither, distant equals mesh and the
    // list stays empty.
    const std::string far = Assets::Exists(mesh + "_far") ? mesh + "_far" : mesh;
    const std::string distant = Assets::Exists(mesh + "_distant") ? mesh + "_distant" : far;
    return Json::Object({{"_kitId", entry._id},
                         {"_mesh", mesh},
                         {"_materials", Json::Array({World + "towers"})},
                         {"_policy", EnumName(policy)},
                         {"_lodMeshes", distant != mesh ? Json::Array({mesh, far, distant}) : Json::Array()},
                         {"_places", places},
                         {"_scales", scales},
                         {"_details", details}});
}

template <class Asset>
Json FileOf(const Asset& asset) {
    Json file = Json::Parse(ToJsonText(asset));
    file.Set("type", asset.GetType().name);
    return file;
}

// Broken rules and overrun budgets are added to problems and the work goes on, so that one run
// reports them for every race. An id unknown to the kit throws instead, since nothing can be
// looked up for it.
Json BakeCity(const SkylineTrackData& track, const CityPlan& plan, const SkylineClashData& clashes,
              const SkylineKit& kit, std::vector<std::string>& problems) {
    std::vector<std::string> unmatched;
    const Placements edited = SkylineLayoutEdits::Apply(
        plan.layout->_placements, Assets::Get<SkylineLayoutEditsData>(World + "edits")->For(track._raceInCup),
        unmatched);
    // The clashes come after the edits, so what is checked, counted and written below is the
    // layout with both applied.
    const Placements placements = SkylineClashData::Apply(edited, clashes.For(track._raceInCup));
    const auto complain = [&](const std::string& what) {
        problems.push_back(Format("race {0}: {1}", track._raceInCup, what));
    };
    for (const std::string& key : unmatched) complain("an edit finds no " + key);
    for (const SkylinePlacement& piece : placements)
        if (!kit.Find(piece._kitId)) throw std::runtime_error("the kit has no " + piece._kitId);
    const SkylineTrackField field({track._polyline}, {track._deathPlaneY}, track._measuredAirborneReach);
    for (const std::string& line : SkylineLayoutRules::Validate(placements, field)) complain(line);

    using Lod = SkylineLodRules;
    const auto high = WorstCost(placements, track._polyline, kit, Lod::HighTierDetail),
               low = WorstCost(placements, track._polyline, kit, Lod::LowTierDetail);
    if (high.triangles > Lod::HighTierTriangleBudget || high.draws > Lod::HighTierDrawBudget ||
        low.triangles > Lod::LowTierTriangleBudget || low.draws > Lod::LowTierDrawBudget)
        complain("over its budget");
    // The report is printed for a race with problems too. A loop tower is counted by its saucer
    // crown, of which it has one, and the tunnel by its radius in w.
    std::cout << Format(
        "race {0}: {1} pieces, {2} statues, {3} loop towers, {4} tunnel; at most {5} triangles in {6} draws, on the "
        "low tier {7} in {8}\n",
        track._raceInCup, placements.size(),
        std::ranges::count(placements, SkylinePlacementRole::Statue, &SkylinePlacement::_role),
        std::ranges::count(placements, "saucer", &SkylinePlacement::_kitId), plan.tunnelStart.w > 0 ? "a" : "no",
        high.triangles, high.draws, low.triangles, low.draws);

    Json batches = Json::Array();
    // Each kit entry gets a batch, in the kit's order, with empty lists if no piece uses it.
    for (const SkylineKitEntry& entry : kit._entries) batches.Add(BatchOf(entry, placements));
    return Json::Object({{"type", "SkylineCityData"},
                         {"_boxMaterial", World + "far_towers"},
                         {"_shadowMaterial", World + "shadows"},
                         {"_tunnelStart", Numbers(plan.tunnelStart)},
                         {"_tunnelEnd", Numbers(plan.tunnelEnd)},
                         {"_finishRoofs", Json::Array({Numbers(plan.finishRoof)})},
                         {"_batches", batches}});
}

bool Bake(const std::string& folder, const std::string& layoutFolder) {
    const SkylineKit& kit = *Assets::Get<SkylineKit>(World + "kit");
    std::vector<std::string> problems;
    for (const SkylineKitEntry& entry : kit._entries)
        for (const std::string& line :
             SkylineKitRules::Validate(entry._kitClass, entry._mesh.Get(), bool(entry._facadeMaterial)))
            problems.push_back(entry._id + ": " + line);
    // Files wait here under their paths until all races are through, so a problem in the last race
    // holds back the first one's files as well.
    std::map<std::string, Json> files;
    SkylineClashData& clashes = *new SkylineClashData;
    for (const Capture& capture : Capture::OfPinnedRaces()) {
        const int race = capture.track->_raceInCup;
        const CityPlan plan = CityPlanner(capture, kit).Plan();
        // BakeCity looks this race's clashes up in the shared list, so they have to be added
        // before it is called.
        clashes._races.push_back(plan.clashes);
        files[Format("{0}/baked/track_{1}.json", folder, race)] = FileOf(*capture.track);
        files[Format("{0}/baked/city_{1}.json", folder, race)] = BakeCity(*capture.track, plan, clashes, kit, problems);
        files[Format("{0}/skyline_layout_{1}.json", layoutFolder, race)] = FileOf(*plan.layout);
    }
    files[folder + "/baked/clashes.json"] = FileOf(clashes);
    for (const std::string& problem : problems) std::cerr << problem << '\n';
    if (!problems.empty()) return false;
    // std::endl flushes, so a failed write shows in the stream's state here and does not pass
    // unseen when the stream is destroyed.
    for (const auto& [path, json] : files)
        if (!(std::ofstream(path) << json.ToText() << std::endl)) throw std::runtime_error("cannot write " + path);
    return true;
}

}  // namespace

int main(int count, char** arguments) {
    // The program's own name and two folders make three. The exit code is 2 for a wrong call, 1 if
    // the start or the bake failed and 0 if the files were written.
    if (count != 3) {
        std::cerr << "run tools/bake_skyline\n";
        return 2;
    }
    if (!Program::Start({.isHeadless = true, .seed = 1, .profile = "skyline"})) return 1;
    Log::SetLevel(LogLevel::Error);
    SkylineCupDebug::Force = SkylineCupForce::Seeds;  // the old cities stay out of it
    FtueRaceHelper::MarkDirectRaceStartConsumed();
    StartGame();
    bool isBaked = false;
    // A std::exception from the bake ends here, so that Program::End still runs.
    try {
        isBaked = Bake(arguments[1], arguments[2]);
    } catch (const std::exception& error) { std::cerr << error.what() << '\n'; }
    Program::End();
    return isBaked ? 0 : 1;
}
