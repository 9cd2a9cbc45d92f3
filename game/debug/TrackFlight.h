// Steps for scripts that look at tracks, without a race:
//
//     {"track": seed, "race": number, "mechanics": mask,      lays one and puts a sea and islands below it
//      "color": index}
//     {"look": metres} or {"look": "Closed", "ahead": 20}     as a rider there sees it: at a place, on the first tube
//                                                             of a type ("Finish", "Brake" and "Booster" are some
//                                                             too), or at the first thing of that name ("Roller")
//     {"look": metres, "from": [right, up, forward]}          from a place beside the slide; "at" names another to
//                                                             look at
//     {"print": "track"}                                      its tubes, and what stands on them
//     {"print": "lanes"}                                      a line of JSON: their kind, and where sections lie
#pragma once

namespace flumeway {

struct TrackFlight {
    static void AddSteps();
};

}  // namespace flumeway
