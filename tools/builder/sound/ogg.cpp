/*
 * Makes Ogg files of sounds and scores by running the program oggenc. The two recipes render their
 * text with renderSound or renderScore and write what encodeOgg returns. Samples go to oggenc, and
 * its result comes back, through temporary files that stand in for its standard input and output.
 */
#include "tools/builder/Recipe.h"
#include "tools/builder/sound/Score.h"

#include <algorithm>
#include <cstdio>
#include <memory>
#include <spawn.h>
#include <string>
#include <sys/wait.h>
#include <unistd.h>

namespace tess::builder {

namespace {

struct Close {
    void operator()(FILE* file) const { std::fclose(file); }
};
using TemporaryFile = std::unique_ptr<FILE, Close>;    // gone when it is closed

// Whole numbers of 16 bits, left and right in turn if there are two ears, which must then be
// equally long. Clamping comes first, as louder samples wouldn't fit: 1.5 becomes 32767.
std::vector<short> samplesOf(const Wave& wave) {
    std::vector<short> samples;
    auto add = [&](float sample) { samples.push_back(static_cast<short>(std::clamp(sample, -1.f, 1.f) * 32767)); };
    for (size_t i = 0; i < wave.left.size(); ++i) {
        add(wave.left[i]);
        if (!wave.right.empty()) add(wave.right[i]);
    }
    return samples;
}

void buildSound(Source& source) { source.write("ogg", encodeOgg(renderSound(source.text()), 4)); }
void buildScore(Source& source) { source.write("ogg", encodeOgg(renderScore(source.text()), 3)); }
const Recipe sounds("sound", buildSound);
const Recipe scores("score", buildScore);

}

std::vector<unsigned char> encodeOgg(const Wave& wave, float quality) {
    TemporaryFile raw(std::tmpfile()), ogg(std::tmpfile());
    if (!raw || !ogg) throw std::runtime_error("can't write temporary files");
    std::vector<short> samples = samplesOf(wave);
    std::fwrite(samples.data(), sizeof samples[0], samples.size(), raw.get());
    std::fflush(raw.get());
    // The child shares the position in the file, so without this it would begin to read at the
    // end.
    std::rewind(raw.get());

    // These strings must outlive the call of posix_spawnp, as words only points into them.
    std::string rate = "--raw-rate=" + std::to_string(sampleRate),
                channels = wave.right.empty() ? "--raw-chan=1" : "--raw-chan=2",
                strength = "--quality=" + std::to_string(quality);
    // A fixed serial number makes equal sounds equal files.
    const char* words[] = {"oggenc",         "--quiet",    "--raw",      rate.c_str(), channels.c_str(), "--raw-bits=16",
                           strength.c_str(), "--serial=1", "--output=-", "-",          nullptr};
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, fileno(raw.get()), STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&actions, fileno(ogg.get()), STDOUT_FILENO);
    pid_t process = 0;
    int error = posix_spawnp(&process, words[0], &actions, nullptr, const_cast<char**>(words), environ);
    posix_spawn_file_actions_destroy(&actions);
    // Counts as failure unless waitpid puts a 0 here, which means that oggenc ended normally and
    // without an error.
    int status = 1;
    if (!error) waitpid(process, &status, 0);
    if (error || status != 0) throw std::runtime_error("oggenc failed; it comes with the package vorbis-tools");

    // The position at the end is the size of the result.
    std::fseek(ogg.get(), 0, SEEK_END);
    std::vector<unsigned char> file(static_cast<size_t>(std::ftell(ogg.get())));
    std::rewind(ogg.get());
    if (std::fread(file.data(), 1, file.size(), ogg.get()) != file.size())
        throw std::runtime_error("can't read what oggenc wrote");
    return file;
}

}
