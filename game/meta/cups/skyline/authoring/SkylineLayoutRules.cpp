/*
 * Checks each placement against the tracks by the rules of its role and writes a line for each
 * finding. Validate walks the placements, FindingsOf picks the checks for the role, and each check
 * asks the track field about distances, heights or death planes. A check stops at its first
 * finding, so a piece gives at most two lines, and mending it can bring up another.
 */
#include "game/meta/cups/skyline/authoring/SkylineLayoutRules.h"

#include "engine/core/Format.h"

namespace flumeway {

using namespace engine;

namespace {

// Each check gives its first finding, or an empty text.

std::string PointText(Vector3 point) { return Format("({0:F0}, {1:F0}, {2:F0})", point.x, point.y, point.z); }

std::string CheckStatue(const SkylinePlacement& statue, const SkylineTrackField& field) {
    // The statue counts as a circle over its longer side: at 40 by 30 m, half is 20 and track
    // points nearer than 80 m to its middle matter.
    const float half = Max(statue._footprint.x, statue._footprint.y) / 2;
    for (int track = 0; track < field.TrackCount(); ++track) {
        const SkylinePolyline& line = field.Polyline(track);
        float way = 0;
        for (size_t i = 1; i < line.size(); ++i) {
            way += Distance(line[i - 1], line[i]);
            const float distance = Distance(line[i].XZ(), statue._position.XZ());
            // The way is measured along the track from its first point, so the first 120 m may
            // pass close by. Points at or above the statue's top are allowed too.
            if (way >= SkylineLayoutRules::StartStraightLength &&
                distance < half + SkylineLayoutRules::StatueTrackClearance && line[i].y < statue.TopY())
                return Format("track {0} passes {1:F0} m from the statue at y {2:F0}", track + 1, distance - half,
                              line[i].y);
        }
    }
    return {};
}

std::string CheckFinishRoof(const SkylinePlacement& roof, const SkylineTrackField& field) {
    float highest = -Infinity;
    for (int track = 0; track < field.TrackCount(); ++track) highest = Max(highest, field.DeathPlaneY(track));
    // Only the highest death plane counts: with planes at 100 and 130, the roof's top may reach
    // 145. Without tracks, highest stays at minus infinity and any roof is reported.
    if (roof.TopY() <= highest + SkylineLayoutRules::FinishRoofTolerance) return {};
    return Format("finish roof top {0:F1} above every death plane + {1}", roof.TopY(),
                  SkylineLayoutRules::FinishRoofTolerance);
}

// Distances here include height and go to the middle of the backdrop's base, so its own width and
// height are not counted.
std::string CheckBackdrop(const SkylinePlacement& backdrop, const SkylineTrackField& field) {
    for (int track = 0; track < field.TrackCount(); ++track)
        for (const Vector3 point : field.Polyline(track))
            if (Distance(point, backdrop._position) > SkylineLayoutRules::MaxBackdropDistance)
                return Format("is beyond the far plane from track {0}", track + 1);
    return {};
}

std::string CheckEnvelope(const SkylinePlacement& piece, const SkylineTrackField& field) {
    for (const Vector3 point : piece.FootprintPoints()) {
        // With a margin of 0, no distance is below it, so the limit is infinite and every height
        // passes. A larger margin would bring in the death planes of the tracks within it.
        const float limit = field.HeightLimit(point.x, point.z, SkylineEnvelopeRules::CityGlideMargin);
        if (piece.TopY() > limit + SkylineLayoutRules::HeightTolerance)
            return Format("top {0:F1} above the envelope limit {1:F1} at {2}", piece.TopY(), limit, PointText(point));
    }
    return {};
}

std::string CheckTubeClearance(const SkylinePlacement& piece, const SkylineTrackField& field) {
    for (const Vector3 point : piece.FootprintPoints()) {
        const float low = field.LowestTrackY(point.x, point.z, SkylineEnvelopeRules::TubeClearance);
        // With a tube at y 50, the top may reach 40. Where no track point is near, low is infinite
        // and the piece passes. Only the middle and the corners are tested.
        if (piece.TopY() > low - SkylineEnvelopeRules::TubeVerticalClearance)
            return Format("top {0:F1} under a tube at y {1:F1} at {2}", piece.TopY(), low, PointText(point));
    }
    return {};
}

// Entries that are not filled stay empty texts, which Validate skips. A new role gets the envelope
// and tube checks unless it has a case of its own.
std::array<std::string, 2> FindingsOf(const SkylinePlacement& piece, const SkylineTrackField& field) {
    switch (piece._role) {
        case SkylinePlacementRole::Statue: return {CheckStatue(piece, field)};
        case SkylinePlacementRole::FinishRoof: return {CheckFinishRoof(piece, field)};
        case SkylinePlacementRole::Backdrop: return {CheckBackdrop(piece, field), CheckTubeClearance(piece, field)};
        case SkylinePlacementRole::Clash: return {};
        default: return {CheckEnvelope(piece, field), CheckTubeClearance(piece, field)};
    }
}

}  // namespace

std::vector<std::string> SkylineLayoutRules::Validate(std::span<const SkylinePlacement> placements,
                                                      const SkylineTrackField& field) {
    std::vector<std::string> problems;
    for (size_t i = 0; i < placements.size(); ++i)
        for (const std::string& finding : FindingsOf(placements[i], field))
            if (!finding.empty())
                problems.push_back(
                    Format("#{0} {1} ({2}) {3}", i, placements[i]._kitId, EnumName(placements[i]._role), finding));
    return problems;
}

}  // namespace flumeway
