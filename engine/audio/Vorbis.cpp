#include "engine/audio/Vorbis.h"

#include "engine/audio/AudioDevice.h"

#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>

#define STB_VORBIS_NO_STDIO
#define STB_VORBIS_NO_PUSHDATA_API
#include <stb/stb_vorbis.h>

namespace tess {

namespace {

constexpr float longest = 20 * 60;

using Opened = std::unique_ptr<stb_vorbis, decltype(&stb_vorbis_close)>;

Opened open(const Bytes& file) {
    int error = 0;
    return {stb_vorbis_open_memory(file.data(), static_cast<int>(file.size()), &error, nullptr), stb_vorbis_close};
}

}

// Shared by a sound and the thread that unpacks it.
struct Vorbis::Unpacked {
    explicit Unpacked(Bytes bytes) : file(std::move(bytes)) {}
    ~Unpacked() { AudioDevice::current().deleteBuffer(buffer); }
    void make();

    const Bytes file;
    unsigned buffer = 0;
    std::atomic<bool> ready = false;
};

void Vorbis::Unpacked::make() {
    Opened sound = open(file);
    if (!sound) return;
    const stb_vorbis_info info = stb_vorbis_get_info(sound.get());
    std::vector<int16_t> samples(size_t(stb_vorbis_stream_length_in_samples(sound.get())) * info.channels);
    const int frames = stb_vorbis_get_samples_short_interleaved(sound.get(), info.channels, samples.data(),
                                                                static_cast<int>(samples.size()));
    samples.resize(size_t(frames) * info.channels);
    buffer = AudioDevice::current().makeBuffer(samples, info.channels, static_cast<int>(info.sample_rate));
}

namespace {

class Unpacker {
public:
    void add(std::shared_ptr<Vorbis::Unpacked> sound) {
        std::lock_guard lock(mutex_);
        waiting_.push_back(std::move(sound));
        if (!thread_.joinable()) thread_ = std::jthread([this](std::stop_token stop) { work(stop); });
        changed_.notify_one();
    }

private:
    void work(std::stop_token stop) {
        std::unique_lock lock(mutex_);
        while (changed_.wait(lock, stop, [&] { return !waiting_.empty(); })) {
            auto next = std::move(waiting_.front());
            waiting_.pop_front();
            lock.unlock();
            if (next.use_count() > 1) next->make();    // skips sounds that have lost their last user
            next->ready = true;
            next.reset();
            lock.lock();
        }
    }

    std::mutex mutex_;
    std::condition_variable_any changed_;
    std::deque<std::shared_ptr<Vorbis::Unpacked>> waiting_;
    std::jthread thread_;
};

}

Vorbis::Vorbis(Bytes file) : file_(std::move(file)) {
    Opened sound = open(file_);
    if (!sound) throw std::runtime_error("not an Ogg Vorbis sound");
    stb_vorbis_info info = stb_vorbis_get_info(sound.get());
    rate = static_cast<int>(info.sample_rate);
    channels = info.channels;
    seconds = stb_vorbis_stream_length_in_seconds(sound.get());
    // A damaged file may claim any length, and unpacking reserves memory for all of it.
    if (channels > 2 || seconds > longest)
        throw std::runtime_error("a sound has one or two channels and lasts at most 20 minutes");
}

std::optional<unsigned> Vorbis::takeBuffer() {
    static Unpacker unpacker;
    if (!unpacked_) {
        unpacked_ = std::make_shared<Unpacked>(file_);
        unpacker.add(unpacked_);
    }
    if (!unpacked_->ready) return {};
    const unsigned buffer = std::exchange(unpacked_->buffer, 0);
    unpacked_.reset();
    return buffer;
}

}
