/*
 * Encodes sounds with libvorbis and packs them into Ogg pages. Each take gets its own encoder and
 * becomes a complete logical stream, headers to end mark, and the streams follow one another in
 * one file. Samples go in by blocks, come out as packets, and reach the file as pages. The headers
 * have to be written before the samples.
 */
#include "tools/soundmaker/Vorbis.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <fstream>
#include <stdexcept>

namespace soundmaker {
namespace {

// Appends one sound to a file.
class Encoder {
public:
    // The number becomes the stream's serial number, which must differ between the takes of one
    // file so that a reader can tell them apart.
    Encoder(std::ofstream& out, int channels, int number) : out(out) {
        vorbis_info_init(&info);
        if (vorbis_encode_init_vbr(&info, channels, Rate, 0.5f) != 0) throw std::runtime_error("no Vorbis encoder");
        vorbis_analysis_init(&state, &info);
        vorbis_block_init(&state, &block);
        ogg_stream_init(&stream, number);
    }
    Encoder(const Encoder&) = delete;
    // Releases in the reverse order of setting up, since the block refers to the state and the
    // state to the info.
    ~Encoder() {
        ogg_stream_clear(&stream);
        vorbis_block_clear(&block);
        vorbis_dsp_clear(&state);
        vorbis_info_clear(&info);
    }

    void WriteHead(bool isClimbing) {
        vorbis_comment comment;
        vorbis_comment_init(&comment);
        if (isClimbing) vorbis_comment_add_tag(&comment, "TAKES", "climb");
        ogg_packet head[3];
        vorbis_analysis_headerout(&state, &comment, &head[0], &head[1], &head[2]);
        for (ogg_packet& packet : head) ogg_stream_packetin(&stream, &packet);
        vorbis_comment_clear(&comment);
        // Flushing ends the page here, because Vorbis wants the audio to begin on a fresh one.
        WritePages(&ogg_stream_flush);
    }

    void Write(const Sound& sound) {
        constexpr size_t AtOnce = 4096;
        const size_t count = sound.left.size();
        // 10000 samples go in as 4096, 4096 and 1808.
        for (size_t done = 0; done < count; done += AtOnce) {
            const size_t now = std::min(count - done, AtOnce);
            float** const buffer = vorbis_analysis_buffer(&state, int(now));
            std::copy_n(sound.left.begin() + ptrdiff_t(done), now, buffer[0]);
            // An empty right side means mono; otherwise it must be as long as the left.
            if (!sound.right.empty()) std::copy_n(sound.right.begin() + ptrdiff_t(done), now, buffer[1]);
            Encode(int(now));
        }
        // Zero samples tell libvorbis that the input is over, so it drains what it holds and marks
        // the last packet.
        Encode(0);  // the end
        WritePages(&ogg_stream_flush);
    }

private:
    void Encode(int samples) {
        vorbis_analysis_wrote(&state, samples);
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&state, &packet)) {
                ogg_stream_packetin(&stream, &packet);
                WritePages(&ogg_stream_pageout);
            }
        }
    }
    void WritePages(int (*next)(ogg_stream_state*, ogg_page*)) {  // those that are full, or all
        ogg_page page;
        while (next(&stream, &page)) {
            out.write(reinterpret_cast<char*>(page.header), page.header_len);
            out.write(reinterpret_cast<char*>(page.body), page.body_len);
        }
    }

    std::ofstream& out;
    vorbis_info info;
    vorbis_dsp_state state;
    vorbis_block block;
    ogg_stream_state stream;
};

}  // namespace

void WriteVorbis(const std::vector<Sound>& takes, bool areClimbing, const std::filesystem::path& path) {
    const std::filesystem::path unfinished = path.string() + ".part";  // an interrupted run leaves no half file
    std::ofstream out(unfinished, std::ios::binary);
    for (int number = 1; const Sound& take : takes) {
        Encoder encoder(out, take.right.empty() ? 1 : 2, number++);
        encoder.WriteHead(areClimbing);
        encoder.Write(take);
    }
    // Closing first writes out what is still buffered, so the check below also catches a late
    // failure, as well as a failed opening.
    out.close();
    if (!out) throw std::runtime_error(path.string() + ": cannot be written");
    std::filesystem::rename(unfinished, path);
}

}  // namespace soundmaker
