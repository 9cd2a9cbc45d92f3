/*
 * Stores linked shader programs as files and gives them back on a later start, so that they
 * needn't be compiled again. A caller asks Fetch with a key from KeyOf, builds the program itself
 * on 0 and hands it to Keep. The first use moves the files to the trial folder, and AllAreReady
 * moves them back once the start has succeeded. File errors are ignored, since a missing file just
 * means building again.
 */
#include "engine/picture/LinkedShaders.h"

#include "engine/core/Format.h"
#include "engine/data/Preferences.h"
#include "engine/picture/Device.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <vector>

namespace engine {
namespace {

namespace fs = std::filesystem;

struct Head {
    uint32_t sum = 0;  // of what follows it
    uint32_t format = 0;
};

struct Folder {
    std::string owner;  // the player's folder; empty: nothing is kept
    bool isTrial = false;
    std::vector<LinkedShaders::Key> asked;

    std::string Path() const { return owner + (isTrial ? "/shaders.trial" : "/shaders"); }
    fs::path PathOf(LinkedShaders::Key key) const { return fs::path(Path()) / Format("{0}", key); }
};

// Takes an earlier sum as its start, so that several texts can be chained into one key.
uint64_t SumOf(std::string_view bytes, uint64_t sum = 14695981039346656037u) {  // FNV-1a
    for (const char byte : bytes) sum = (sum ^ uint8_t(byte)) * 1099511628211u;
    return sum;
}

Folder& Opened() {
    static auto* const folder = new Folder;
    if (folder->owner == Preferences::Folder()) return *folder;
    *folder = {.owner = Preferences::Folder()};
    if (folder->owner.empty()) return *folder;
    std::error_code ignored;
    // Path depends on isTrial, so the old name must be read before the flag changes.
    const std::string kept = folder->Path();
    folder->isTrial = true;
    // A trial folder still here belongs to a start that never reached AllAreReady. Then there is
    // no plain folder to rename, and the new one starts empty.
    fs::remove_all(folder->Path(), ignored);
    fs::rename(kept, folder->Path(), ignored);
    fs::create_directory(folder->Path(), ignored);
    return *folder;
}

}  // namespace

LinkedShaders::Key LinkedShaders::KeyOf(std::string_view vertexText, std::string_view fragmentText) {
    return SumOf(fragmentText, SumOf(vertexText, SumOf(Device::Api(), SumOf(Device::Name()))));
}

uint32_t LinkedShaders::Fetch(Key key) {
    Folder& folder = Opened();
    if (folder.owner.empty()) return 0;
    // Noted before the file is looked for, so that a program that Keep writes later also survives
    // the clearing in AllAreReady.
    folder.asked.push_back(key);
    std::ifstream file(folder.PathOf(key), std::ios::binary);
    const std::string all{std::istreambuf_iterator<char>(file), {}};
    Head head;
    // A file that is missing or can't be opened reads as empty and ends here too.
    if (all.size() <= sizeof head) return 0;
    all.copy(reinterpret_cast<char*>(&head), sizeof head);
    const std::string_view linked = std::string_view(all).substr(sizeof head);
    // Checked before the driver gets the bytes. The head stores just the low 32 bits of the sum,
    // so both sides are cut to that.
    if (uint32_t(SumOf(linked)) != head.sum) return 0;
    const GLuint program = glCreateProgram();
    glProgramBinary(program, head.format, linked.data(), GLsizei(linked.size()));
    GLint isGood = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &isGood);
    // A driver may refuse a binary, for instance after an update; the link status tells, and the
    // caller then builds from text.
    if (isGood) return program;
    glDeleteProgram(program);
    return 0;
}

void LinkedShaders::Keep(Key key, uint32_t program) {
    const Folder& folder = Opened();
    GLint size = 0;
    if (!folder.owner.empty()) glGetProgramiv(program, GL_PROGRAM_BINARY_LENGTH, &size);
    // The size stays 0 when nothing is kept, and is 0 when the driver offers no binary; neither
    // leaves a file.
    if (size <= 0) return;
    std::string linked(size_t(size), '\0');
    Head head;
    glGetProgramBinary(program, size, &size, &head.format, linked.data());
    // The driver has put the length it really wrote into size, and the sum must cover exactly
    // those bytes.
    linked.resize(size_t(size));
    head.sum = uint32_t(SumOf(linked));
    std::ofstream file(folder.PathOf(key), std::ios::binary);
    file.write(reinterpret_cast<const char*>(&head), sizeof head);
    file << linked;
}

void LinkedShaders::AllAreReady() {
    Folder& folder = Opened();
    // Makes a second call do nothing, as well as one without a player's folder.
    if (!folder.isTrial) return;
    std::error_code ignored;
    for (const fs::directory_entry& file : fs::directory_iterator(folder.Path(), ignored)) {
        const auto isItsName = [&](Key key) { return file.path() == folder.PathOf(key); };
        if (std::ranges::none_of(folder.asked, isItsName)) fs::remove(file, ignored);
    }
    const std::string trial = folder.Path();
    folder.isTrial = false;
    // The plain name is free, since Opened renamed that folder away. From here on a later start
    // finds the files again.
    fs::rename(trial, folder.Path(), ignored);
}

}  // namespace engine
