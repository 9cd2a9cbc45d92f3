// Renders every recipe below a folder into Ogg Vorbis files of the same names below another, and
// only what is older than its recipe or than this program. With --report it measures them all.
#include "tools/soundmaker/Render.h"
#include "tools/soundmaker/Report.h"
#include "tools/soundmaker/Vorbis.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <set>
#include <thread>

namespace files = std::filesystem;
using namespace soundmaker;

namespace {

// Atomic because the worker threads count in it together.
std::atomic<int> failures = 0;

// Also keeps exceptions inside the worker threads, where one that escaped would end the whole
// program.
void Try(const std::function<void()>& work) {  // a broken recipe keeps no other from its sound
    try {
        work();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        ++failures;
    }
}

struct Job {
    files::path recipe, target;
    Member member;

    // A target as old as the newer of recipe and program still counts as done. With a recipe from
    // 10:00 and a program from 12:00, a target from 11:00 is rendered again.
    bool IsDone() const {
        static const files::file_time_type programTime = files::last_write_time("/proc/self/exe");
        // Existence comes first, because asking for the time of a missing file throws.
        return files::exists(target) &&
               files::last_write_time(target) >= std::max(files::last_write_time(recipe), programTime);
    }
    // Gives the report's lines, one for each take, or nothing.
    std::string Run(const files::path& sounds, bool isReport) const {
        const std::vector<Statement> statements = ReadRecipe(recipe.string());
        const Takes takes = TakesOf(statements, member);
        std::vector<Sound> rendered;
        for (const Member& take : takes.members) rendered.push_back(Render(statements, take));
        // Does nothing where the folder already exists, so jobs that share one can each call it.
        files::create_directories(target.parent_path());
        WriteVorbis(rendered, takes.areClimbing, target);
        std::string report;
        for (const Sound& sound : rendered)
            if (isReport) report += Report(files::relative(target, sounds).string(), sound, IsLoop(statements));
        return report;
    }
};

// One recipe can give several jobs, one for each member. The folders are mirrored:
// RECIPES/a/b.sound with a member c gives SOUNDS/a/c.ogg.
std::vector<Job> JobsOf(const files::path& recipes, const files::path& sounds) {
    std::vector<Job> jobs;
    for (const auto& entry : files::recursive_directory_iterator(recipes)) {
        const files::path& recipe = entry.path();
        if (recipe.extension() != ".sound") continue;
        const files::path folder = sounds / files::relative(recipe.parent_path(), recipes);
        Try([&] {
            for (const Member& member : MembersOf(ReadRecipe(recipe.string()), recipe.stem().string()))
                jobs.push_back({recipe, folder / (member.name + ".ogg"), member});
        });
    }
    return jobs;
}

// Needs the jobs of all recipes, also those already done, as any .ogg file without a job is
// deleted. Both sides are normalised because a recipe directly in the top folder has the relative
// folder ".", which gives SOUNDS/./c.ogg where the iterator says SOUNDS/c.ogg.
void RemoveWhatNoRecipeGives(const files::path& sounds, const std::vector<Job>& jobs) {
    std::set<files::path> wanted;
    for (const Job& job : jobs) wanted.insert(job.target.lexically_normal());
    if (!files::exists(sounds)) return;
    for (const auto& entry : files::recursive_directory_iterator(sounds))
        if (entry.path().extension() == ".ogg" && !wanted.contains(entry.path().lexically_normal()))
            files::remove(entry.path());
}

// Each thread draws the next number from a shared counter until the numbers run out, so a long job
// holds up only its own thread. Returns when all work is finished.
void OnAllCores(size_t count, const std::function<void(size_t)>& work) {
    std::atomic<size_t> next = 0;
    std::vector<std::thread> threads;
    // The core count may be reported as 0, which still gives one thread; 32 cores give 8.
    for (unsigned i = 0; i < std::clamp(std::thread::hardware_concurrency(), 1u, 8u); ++i)
        threads.emplace_back([&] {
            for (size_t number = next++; number < count; number = next++) work(number);
        });
    for (std::thread& thread : threads) thread.join();
}

}  // namespace

int main(int count, char** arguments) {
    const bool isReport = count == 4 && std::string(arguments[3]) == "--report";
    if (count != 3 && !isReport) {
        std::fprintf(stderr, "soundmaker RECIPES SOUNDS [--report]\n");
        return 2;
    }
    const files::path recipes = arguments[1], sounds = arguments[2];
    std::vector<Job> jobs = JobsOf(recipes, sounds);
    RemoveWhatNoRecipeGives(sounds, jobs);
    // This must follow the removal above, which would otherwise delete the files that are up to
    // date. A report keeps every job, since its lines come from rendering.
    if (!isReport) std::erase_if(jobs, [](const Job& job) { return job.IsDone(); });
    // The largest files hold the music: first, so that nothing waits for it at the end.
    std::ranges::sort(jobs, std::greater(), [](const Job& job) { return files::file_size(job.recipe); });

    // Each job writes only its own slot, so the threads need no lock.
    std::vector<std::string> report(jobs.size());
    OnAllCores(jobs.size(), [&](size_t i) { Try([&] { report[i] = jobs[i].Run(sounds, isReport); }); });
    // The jobs were ordered by recipe size; sorting the texts makes the output independent of
    // that.
    std::ranges::sort(report);
    for (const std::string& line : report) std::fputs(line.c_str(), stdout);
    // Read after all threads have joined, so the count is final. Wrong arguments give 2 instead.
    return failures ? 1 : 0;
}
