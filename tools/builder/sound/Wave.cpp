/*
 * Adds a room's echoes to samples, evens out their loudness and trims their end. In the room, six
 * combs side by side make the repeating echoes, and three diffusers in a row smear their sum
 * before it is added to the dry sound.
 */
#include "tools/builder/sound/Wave.h"

#include <algorithm>
#include <cmath>

namespace tess::builder {

namespace {

// An echo whose repetitions get duller.
class Comb {
public:
    Comb(size_t delay, float feedback) : line_(delay), feedback_(feedback) {}
    float step(float in) {
        float out = line_[at_];
        // A running average that takes treble away on each round. It never amplifies, so a
        // feedback below 1 makes the echoes die away.
        dull_ = out * 0.75f + dull_ * 0.25f;
        line_[at_] = in + dull_ * feedback_;
        at_ = (at_ + 1) % line_.size();
        return out;
    }

private:
    std::vector<float> line_;
    size_t at_ = 0;
    float feedback_, dull_ = 0;
};

// Smears echoes without colouring them.
class Diffuser {
public:
    explicit Diffuser(size_t delay) : line_(delay) {}
    float step(float in) {
        float delayed = line_[at_];
        line_[at_] = in + delayed * 0.5f;
        at_ = (at_ + 1) % line_.size();
        return delayed - in * 0.5f;
    }

private:
    std::vector<float> line_;
    size_t at_ = 0;
};

void addRoom(std::vector<float>& samples, float size, float amount, float spread) {
    float seconds = 0.15f + 2.2f * size * size;    // until the tail has fallen by 60 dB
    std::vector<Comb> combs;
    for (float delay : {0.0297f, 0.0371f, 0.0411f, 0.0437f, 0.0253f, 0.0331f}) {
        float length = delay * (0.35f + 0.65f * size) + spread;
        // Each round loses its share of the 60 dB, so long and short combs fade together: at size
        // 1, 0.0297 of 2.35 seconds gives about 0.92.
        combs.emplace_back(samplesIn(length), std::pow(10.f, -3 * length / seconds));
    }
    Diffuser first(samplesIn(0.0051f + spread)), second(samplesIn(0.0017f + spread)), third(samplesIn(0.0123f + spread));
    // The added zeros give the echoes time to ring out.
    samples.resize(samples.size() + samplesIn(seconds));
    for (float& sample : samples) {
        float echoes = 0;
        for (Comb& comb : combs) echoes += comb.step(sample);
        sample += amount * third.step(second.step(first.step(echoes * 0.3f)));
    }
}

}

void addRoom(Wave& wave, float size, float amount) {
    if (amount <= 0) return;
    addRoom(wave.left, size, amount, 0);
    // Slightly longer delays make the right ear's echoes differ from the left's; the tail is
    // equally long in both.
    if (!wave.right.empty()) addRoom(wave.right, size, amount, 0.0006f);
}

void level(Wave& wave, float peak, float press) {
    // One value for both ears keeps their balance, and it is above zero so that silence can be
    // divided by it.
    float loudest = 1e-6f;
    for (auto* ear : {&wave.left, &wave.right}) {
        for (float sample : *ear) loudest = std::max(loudest, std::abs(sample));
    }
    for (auto* ear : {&wave.left, &wave.right}) {
        for (float& sample : *ear) {
            sample /= loudest;
            // Needs samples from -1 to 1, and leaves both ends where they are: with press 2, 0.5
            // becomes about 0.79 and 1 stays 1.
            if (press > 0) sample = std::tanh(sample * press) / std::tanh(press);
            sample *= peak;
        }
    }
}

void cutSilence(Wave& wave) {
    constexpr float silence = 0.0008f;
    // The second ear can only move the end back, so both are cut behind the last audible sample of
    // either. One sample remains even of silence.
    size_t end = 1;
    for (auto* ear : {&wave.left, &wave.right}) {
        for (size_t i = ear->size(); i > end; --i) {
            if (std::abs((*ear)[i - 1]) > silence) end = i;
        }
    }
    size_t fade = std::min(end, samplesIn(0.01f));
    for (auto* ear : {&wave.left, &wave.right}) {
        if (ear->empty()) continue;
        ear->resize(end);
        for (size_t i = 0; i < fade; ++i) (*ear)[end - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
    }
}

}
