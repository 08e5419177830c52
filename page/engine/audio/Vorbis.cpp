// engine/audio's Vorbis without a thread: each request for the buffer unpacks a part, and callers ask in each frame. Sounds of the
// first bundle are not in it (lighten.py) and come when they are first heard.
#include "engine/audio/Vorbis.h"

#include "engine/assets/Bundle.h"
#include "engine/audio/AudioDevice.h"
#include "engine/base/Clock.h"
#include "engine/net/HttpClient.h"

#include <AL/al.h>
#include <emscripten.h>

#include <chrono>
#include <sstream>
#include <stdexcept>
#include <utility>

#define STB_VORBIS_NO_STDIO
#define STB_VORBIS_NO_PUSHDATA_API
#include <stb/stb_vorbis.h>

namespace tess {

namespace {

constexpr float longest = 20 * 60;

// alBufferData copies all samples in one frame, and that takes 50 ms or more for a minute of music. These two fill the
// browser's buffer behind the one of OpenAL part by part.
EM_JS(void, beginBuffer, (unsigned number, int channels, int length, int rate), {
    const buffer = AL.buffers[number];
    buffer.audioBuf = AL.currentCtx.audioCtx.createBuffer(channels, length, rate);
    buffer.channels = channels;
    buffer.length = length;
    buffer.frequency = rate;
    buffer.bytesPerSample = 2;
});
EM_JS(void, fillBuffer, (unsigned number, int channel, int from, const float* samples, int count), {
    AL.buffers[number].audioBuf.getChannelData(channel).set(HEAPF32.subarray(samples >> 2, (samples >> 2) + count), from);
});

// All sounds together unpack for 2 ms in a frame.
bool isTimeOver() {
    using Time = std::chrono::steady_clock;
    static uint64_t frame = 0;
    static Time::time_point end;
    if (std::exchange(frame, frameNumber()) != frameNumber()) end = Time::now() + std::chrono::milliseconds(2);
    return Time::now() > end;
}

using Opened = std::unique_ptr<stb_vorbis, decltype(&stb_vorbis_close)>;

Opened open(const Bytes& file) {
    int error = 0;
    return {stb_vorbis_open_memory(file.data(), static_cast<int>(file.size()), &error, nullptr), stb_vorbis_close};
}

// "later 44100 2 88200 files/music/menu.ogg"
struct Later {
    explicit Later(const Bytes& file) {
        std::istringstream words(std::string(ByteView(file).text()));
        std::string word;
        isLater = file.size() < 200 && words >> word && word == "later" && words >> rate >> channels >> samples >> path;
    }
    bool isLater = false;
    int rate = 0, channels = 0;
    int64_t samples = 0;
    std::string path;
};

}

struct Vorbis::Unpacked {
    explicit Unpacked(const Bytes& bytes) {
        if (const Later later(bytes); later.isLater)
            transfer = http().get(assetFolder() + "/" + later.path);
        else
            begin(bytes);
    }
    ~Unpacked() { AudioDevice::current().deleteBuffer(buffer); }
    void begin(const Bytes& bytes);
    void step();

    Transfer transfer;
    Bytes file;
    Opened sound{nullptr, stb_vorbis_close};
    unsigned buffer = 0;
    int done = 0, length = 0;
    bool ready = false;
};

void Vorbis::Unpacked::begin(const Bytes& bytes) {
    file = bytes;
    sound = open(file);
    length = sound ? static_cast<int>(stb_vorbis_stream_length_in_samples(sound.get())) : 0;
    ready = length == 0;    // it stays silent
    if (ready) return;
    const stb_vorbis_info info = stb_vorbis_get_info(sound.get());
    alGenBuffers(1, &buffer);
    beginBuffer(buffer, info.channels, length, static_cast<int>(info.sample_rate));
}

void Vorbis::Unpacked::step() {
    if (transfer) {
        if (!transfer.finished()) return;
        begin(transfer.data());
        transfer.release();
        transfer = {};
    }
    // Music takes its time over many frames, and a shot that is heard meanwhile must not wait for it.
    for (bool isFirst = true; !ready && (!isTimeOver() || isFirst); isFirst = false) {
        constexpr int most = 4096;
        static float left[most], right[most];
        float* parts[] = {left, right};
        const int channels = stb_vorbis_get_info(sound.get()).channels;
        const int frames = stb_vorbis_get_samples_float(sound.get(), channels, parts, std::min(most, length - done));
        for (int channel = 0; channel < channels && frames > 0; ++channel)
            fillBuffer(buffer, channel, done, parts[channel], frames);
        done += frames;
        ready = frames == 0 || done == length;
    }
}

Vorbis::Vorbis(Bytes file) : file_(std::move(file)) {
    if (const Later later(file_); later.isLater) {
        rate = later.rate;
        channels = later.channels;
        seconds = static_cast<float>(later.samples) / static_cast<float>(rate);
        return;
    }
    Opened sound = open(file_);
    if (!sound) throw std::runtime_error("not an Ogg Vorbis sound");
    stb_vorbis_info info = stb_vorbis_get_info(sound.get());
    rate = static_cast<int>(info.sample_rate);
    channels = info.channels;
    seconds = stb_vorbis_stream_length_in_seconds(sound.get());
    if (channels > 2 || seconds > longest)
        throw std::runtime_error("a sound has one or two channels and lasts at most 20 minutes");
}

std::optional<unsigned> Vorbis::takeBuffer() {
    if (!unpacked_) unpacked_ = std::make_shared<Unpacked>(file_);
    unpacked_->step();
    if (!unpacked_->ready) return {};
    const unsigned buffer = std::exchange(unpacked_->buffer, 0);
    unpacked_.reset();
    return buffer;
}

}
