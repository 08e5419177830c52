// engine/audio's Vorbis without a thread: each request for samples unpacks a part, and callers ask in each frame. Sounds of the
// first bundle are not in it (lighten.py) and come when they are first heard.
#include "engine/audio/Vorbis.h"

#include "engine/assets/Bundle.h"
#include "engine/net/HttpClient.h"

#include <chrono>
#include <sstream>
#include <stdexcept>

#define STB_VORBIS_NO_STDIO
#define STB_VORBIS_NO_PUSHDATA_API
#include <stb/stb_vorbis.h>

namespace tess {

namespace {

constexpr float longest = 20 * 60;
constexpr auto partOfFrame = std::chrono::milliseconds(2);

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

struct Parts : Vorbis::Samples {
    explicit Parts(const Bytes& bytes) {
        if (const Later later(bytes); later.isLater)
            transfer = http().get(assetFolder() + "/" + later.path);
        else
            begin(bytes);
    }
    void begin(const Bytes& bytes) {
        file = bytes;
        sound = open(file);
        if (!sound) return void(ready = true);    // it stays silent
        channels = stb_vorbis_get_info(sound.get()).channels;
        values.resize(size_t(stb_vorbis_stream_length_in_samples(sound.get())) * channels);
    }
    void step() {
        if (transfer) {
            if (!transfer.finished()) return;
            begin(transfer.data());
            transfer.release();
            transfer = {};
        }
        if (ready) return;
        for (auto end = std::chrono::steady_clock::now() + partOfFrame; std::chrono::steady_clock::now() < end;) {
            int room = static_cast<int>(std::min<size_t>(values.size() - done, 1 << 14));
            int frames =
                room ? stb_vorbis_get_samples_short_interleaved(sound.get(), channels, values.data() + done, room) : 0;
            done += size_t(frames) * channels;
            if (frames > 0) continue;
            values.resize(done);
            ready = true;
            return;
        }
    }
    Transfer transfer;
    Opened sound{nullptr, stb_vorbis_close};
    int channels = 0;
    size_t done = 0;
};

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

const Vorbis::Samples& Vorbis::samples() {
    if (!samples_) samples_ = std::make_shared<Parts>(file_);
    if (!samples_->ready) static_cast<Parts&>(*samples_).step();
    return *samples_;
}

void Vorbis::drop() { samples_.reset(); }

}
