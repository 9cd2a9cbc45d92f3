// Renders every recipe below a folder into Ogg Vorbis files of the same names below another, and
// only what is older than its recipe or than this program. With --report it measures them all.
#include "tools/soundmaker/Processing.h"
#include "tools/soundmaker/Render.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <set>
#include <thread>

namespace files = std::filesystem;
using namespace soundmaker;

namespace {

// Appends a sound to a file: several of them in a row are its takes.
void WriteVorbis(const Sound& sound, int take, bool isClimbing, std::ofstream& out) {
    const int channels = sound.right.empty() ? 1 : 2;
    vorbis_info info;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, channels, Rate, 0.5f) != 0) throw std::runtime_error("no Vorbis encoder");
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    if (isClimbing) vorbis_comment_add_tag(&comment, "TAKES", "climb");
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, take + 1);

    const auto write = [&](bool flush) {
        ogg_page page;
        while (flush ? ogg_stream_flush(&stream, &page) : ogg_stream_pageout(&stream, &page)) {
            out.write(reinterpret_cast<char*>(page.header), page.header_len);
            out.write(reinterpret_cast<char*>(page.body), page.body_len);
        }
    };
    ogg_packet head[3];
    vorbis_analysis_headerout(&state, &comment, &head[0], &head[1], &head[2]);
    for (ogg_packet& packet : head) ogg_stream_packetin(&stream, &packet);
    write(true);

    const size_t count = sound.left.size();
    for (size_t done = 0; done <= count;) {
        const size_t now = std::min<size_t>(count - done, 4096);
        if (now > 0) {
            float** buffer = vorbis_analysis_buffer(&state, int(now));
            std::copy_n(sound.left.begin() + ptrdiff_t(done), now, buffer[0]);
            if (channels == 2) std::copy_n(sound.right.begin() + ptrdiff_t(done), now, buffer[1]);
        }
        vorbis_analysis_wrote(&state, int(now));
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&state, &packet)) ogg_stream_packetin(&stream, &packet), write(false);
        }
        if (now == 0) break;
        done += now;
    }
    write(true);
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
}

void WriteTakes(const std::vector<Sound>& takes, bool areClimbing, const files::path& path) {
    const files::path unfinished = path.string() + ".part";  // an interrupted run leaves no half file
    std::ofstream out(unfinished, std::ios::binary);
    for (size_t i = 0; i < takes.size(); ++i) WriteVorbis(takes[i], int(i), areClimbing, out);
    out.close();
    if (!out) throw std::runtime_error(path.string() + ": cannot be written");
    files::rename(unfinished, path);
}

// One line of measurements, by which levels, brightness and loop seams can be judged unheard.
std::string Report(const std::string& name, const Sound& sound, bool isLoop) {
    const std::vector<float>& samples = sound.left;
    double sum = 0, change = 0, energy = 0, jump = 0;
    for (size_t i = 1; i < samples.size(); ++i) {
        const double step = samples[i] - samples[i - 1];
        sum += samples[i];
        energy += samples[i] * samples[i];
        change += step * step;
        jump = std::max(jump, std::abs(step));
    }
    Sound onPhone = sound, high = sound;  // a phone's speaker plays nothing below 400 Hz
    const auto cut = [&](Sound& from, const char* hertz) {
        Statement step;
        step.word = "highpass";
        step.words = {hertz};
        Process(step, from, {isLoop});
    };
    cut(onPhone, "400");
    cut(high, "3000");
    double highEnergy = 0;
    for (const float sample : high.left) highEnergy += sample * sample;
    const double lost = Loudness(sound, isLoop) - Loudness(onPhone, isLoop);
    const double seam = isLoop ? std::abs(samples.front() - samples.back()) / jump : 0;
    char line[240];
    std::snprintf(line, sizeof line,
                  "%-44s %6.2f s  peak %5.1f dB  loudness %5.1f  lost on a phone %4.1f%s  above 3 kHz %2.0f %%  "
                  "centre %5.0f Hz  offset %6.4f  seam %4.2f %s\n",
                  name.c_str(), double(samples.size()) / Rate, 20 * std::log10(Peak(sound) + 1e-9),
                  Loudness(sound, isLoop), lost, lost > 4 ? " (!)" : "    ", 100 * highEnergy / std::max(energy, 1e-12),
                  std::sqrt(change / std::max(energy, 1e-12)) * Rate / (2 * Pi), sum / double(samples.size()), seam,
                  sound.right.empty() ? "" : "stereo");
    return line;
}

}  // namespace

int main(int count, char** arguments) {
    const bool isReport = count == 4 && std::string(arguments[3]) == "--report";
    if (count != 3 && !isReport) {
        std::fprintf(stderr, "soundmaker RECIPES SOUNDS [--report]\n");
        return 2;
    }
    const files::path recipes = arguments[1], sounds = arguments[2];

    struct Job {
        std::string file;
        files::path target;
        Member member;
    };
    std::vector<Job> jobs;
    std::set<files::path> wanted;
    std::atomic<int> failures = 0;
    const files::file_time_type programTime = files::last_write_time("/proc/self/exe");
    for (const auto& entry : files::recursive_directory_iterator(recipes)) {
        if (entry.path().extension() != ".sound") continue;
        try {
            const std::string file = entry.path().string();
            const files::path folder = sounds / files::relative(entry.path().parent_path(), recipes);
            for (const Member& member : MembersOf(ReadRecipe(file), entry.path().stem().string())) {
                const files::path target = folder / (member.name + ".ogg");
                wanted.insert(target.lexically_normal());
                const files::file_time_type needed = std::max(entry.last_write_time(), programTime);
                const bool isFresh = files::exists(target) && files::last_write_time(target) >= needed;
                if (!isFresh || isReport) jobs.push_back({file, target, member});
                files::create_directories(target.parent_path());
            }
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s\n", error.what());
            ++failures;
        }
    }
    if (files::exists(sounds))  // what no recipe gives any more
        for (const auto& entry : files::recursive_directory_iterator(sounds))
            if (entry.path().extension() == ".ogg" && !wanted.count(entry.path().lexically_normal()))
                files::remove(entry.path());

    // The largest files hold the music: first, so that nothing waits for it at the end.
    std::sort(jobs.begin(), jobs.end(),
              [](const Job& a, const Job& b) { return files::file_size(a.file) > files::file_size(b.file); });
    std::vector<std::string> report(jobs.size());
    std::atomic<size_t> next = 0;
    std::mutex printing;
    const auto work = [&] {
        for (size_t i = next++; i < jobs.size(); i = next++) {
            try {
                const std::vector<Statement> recipe = ReadRecipe(jobs[i].file);
                const Takes takes = TakesOf(recipe, jobs[i].member);
                std::vector<Sound> rendered;
                for (const Member& take : takes.members) rendered.push_back(Render(recipe, take));
                WriteTakes(rendered, takes.areClimbing, jobs[i].target);
                const std::string name = files::relative(jobs[i].target, sounds).string();
                for (const Sound& sound : rendered)
                    if (isReport) report[i] += Report(name, sound, IsLoop(recipe));
            } catch (const std::exception& error) {
                const std::lock_guard lock(printing);
                std::fprintf(stderr, "%s\n", error.what());
                ++failures;
            }
        }
    };
    std::vector<std::thread> threads;
    for (unsigned i = 0; i < std::clamp(std::thread::hardware_concurrency(), 1u, 8u); ++i) threads.emplace_back(work);
    for (std::thread& thread : threads) thread.join();
    std::sort(report.begin(), report.end());
    for (const std::string& line : report) std::fputs(line.c_str(), stdout);
    return failures ? 1 : 0;
}
