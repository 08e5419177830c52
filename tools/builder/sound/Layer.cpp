#include "tools/builder/sound/Layer.h"

#include "tools/builder/sound/Wave.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>
#include <stdexcept>
#include <tuple>

namespace tess::builder {

namespace {

constexpr float pi = std::numbers::pi_v<float>;
constexpr float dead = 6.2f;          // e to the minus this is silence, 54 dB down
constexpr size_t controlStep = 16;    // samples between two changes of pitch and filters

// Small and the same on every machine.
class Chance {
public:
    explicit Chance(int seed) : state_(static_cast<uint32_t>(seed) * 2654435761u + 12345u) {}
    float next() {    // -1 to 1
        state_ ^= state_ << 13;
        state_ ^= state_ >> 17;
        state_ ^= state_ << 5;
        return static_cast<float>(state_) / 2147483648.f - 1;
    }

private:
    uint32_t state_;
};

// A filter whose corner may move at any time.
class Filter {
public:
    void tune(float frequency, float ring) {
        float g = std::tan(pi * std::clamp(frequency, 20.f, sampleRate * 0.45f) / sampleRate);
        damping_ = 1.4f - 1.32f * ring;
        a1_ = 1 / (1 + g * (g + damping_));
        a2_ = g * a1_;
        a3_ = g * a2_;
    }
    struct Parts {
        float low, band, high;
    };
    Parts step(float in) {
        float rest = in - second_;
        float band = a1_ * first_ + a2_ * rest, low = second_ + a2_ * first_ + a3_ * rest;
        first_ = 2 * band - first_;
        second_ = 2 * low - second_;
        return {low, band * damping_, in - damping_ * band - low};
    }

private:
    float damping_ = 1, a1_ = 0, a2_ = 0, a3_ = 0, first_ = 0, second_ = 0;
};

// Rounds the corners of saws and squares, which would whistle otherwise.
float corner(float phase, float step) {
    if (phase < step) {
        phase /= step;
        return phase + phase - phase * phase - 1;
    }
    if (phase > 1 - step) {
        phase = (phase - 1) / step;
        return phase * phase + phase + phase + 1;
    }
    return 0;
}

class Oscillator {
public:
    Oscillator(Layer::Shape shape, int seed) : shape_(shape), chance_(seed) {}
    float step(float frequency) {
        float step = std::clamp(frequency / sampleRate, 0.f, 0.45f);
        phase_ += step;
        bool round = phase_ >= 1;
        if (round) phase_ -= 1;
        switch (shape_) {
        case Layer::Shape::sine: return std::sin(2 * pi * phase_);
        case Layer::Shape::triangle: return 1 - 4 * std::abs(phase_ - 0.5f);
        case Layer::Shape::saw: return 2 * phase_ - 1 - corner(phase_, step);
        case Layer::Shape::square: {
            float opposite = phase_ < 0.5f ? phase_ + 0.5f : phase_ - 0.5f;
            return (phase_ < 0.5f ? 1.f : -1.f) + corner(phase_, step) - corner(opposite, step);
        }
        case Layer::Shape::noise: return chance_.next();
        case Layer::Shape::rumble: return rumble_ = std::clamp(rumble_ * 0.995f + chance_.next() * 0.09f, -1.f, 1.f);
        case Layer::Shape::crackle: return round ? chance_.next() * 3 : 0;    // a spark for each round
        }
        return 0;
    }

private:
    Layer::Shape shape_;
    Chance chance_;
    float phase_ = 0, rumble_ = 0;
};

float number(const std::string& text) {
    size_t end = 0;
    float value = 0;
    try {
        value = std::stof(text, &end);
    } catch (const std::exception&) {
        end = 0;
    }
    if (end == 0 || end != text.size()) throw std::invalid_argument("\"" + text + "\" is not a number");
    return value;
}

Glide glide(const std::string& text) {
    Glide glide;
    std::string way = text;
    if (size_t colon = text.find(':'); colon != std::string::npos) {
        way = text.substr(0, colon);
        glide.seconds = number(text.substr(colon + 1));
    }
    std::istringstream values(way);
    for (std::string value; std::getline(values, value, '>');) {
        glide.values.push_back(number(value));
        if (glide.values.back() <= 0) throw std::invalid_argument("\"" + text + "\" must stay above 0");
    }
    return glide;
}

}

// Steps feel even to the ear when they are factors.
float Glide::at(float time, float length) const {
    float whole = seconds > 0 ? seconds : std::max(length, 0.001f);
    float place = std::clamp(time / whole, 0.f, 1.f) * static_cast<float>(values.size() - 1);
    size_t from = std::min(static_cast<size_t>(place), values.size() - 1), to = std::min(from + 1, values.size() - 1);
    return values[from] * std::pow(values[to] / values[from], place - static_cast<float>(from));
}

Layer Layer::parse(const std::string& line) {
    static const std::pair<const char*, Shape> shapes[] = {
        {"sine", Shape::sine},   {"triangle", Shape::triangle}, {"saw", Shape::saw},        {"square", Shape::square},
        {"noise", Shape::noise}, {"rumble", Shape::rumble},     {"crackle", Shape::crackle}};
    static const std::pair<const char*, float Layer::*> numbers[] = {
        {"at", &Layer::at},       {"length", &Layer::length},   {"volume", &Layer::volume},  {"attack", &Layer::attack},
        {"hold", &Layer::hold},   {"release", &Layer::release}, {"ring", &Layer::ring},      {"drive", &Layer::drive},
        {"every", &Layer::every}, {"each", &Layer::each},       {"scatter", &Layer::scatter}};
    static const std::pair<const char*, Glide Layer::*> glides[] = {{"pitch", &Layer::pitch},
                                                                    {"note", &Layer::note},
                                                                    {"low", &Layer::low},
                                                                    {"high", &Layer::high},
                                                                    {"band", &Layer::band}};
    static const std::tuple<const char*, float Layer::*, float Layer::*> swings[] = {
        {"vibrato", &Layer::vibrato, &Layer::vibratoDepth},
        {"flutter", &Layer::flutter, &Layer::flutterDepth},
        {"tremolo", &Layer::tremolo, &Layer::tremoloDepth}};

    std::istringstream words(line);
    std::string word, value, second;
    words >> word;
    Layer layer;
    auto shape = std::find_if(std::begin(shapes), std::end(shapes), [&](auto& known) { return word == known.first; });
    if (shape == std::end(shapes)) throw std::invalid_argument("there is no wave \"" + word + "\"");
    layer.shape = shape->second;
    while (words >> word) {
        if (!(words >> value)) throw std::invalid_argument("\"" + word + "\" has no value");
        bool known = false;
        for (auto [name, field] : numbers) {
            if (word == name) layer.*field = number(value), known = true;
        }
        for (auto [name, field] : glides) {
            if (word == name) layer.*field = glide(value), known = true;
        }
        for (auto [name, rate, depth] : swings) {
            if (word != name) continue;
            if (!(words >> second)) throw std::invalid_argument("\"" + word + "\" takes a rate and a depth");
            layer.*rate = number(value);
            layer.*depth = number(second);
            known = true;
        }
        if (word == "times") layer.times = static_cast<int>(number(value)), known = true;
        if (word == "seed") layer.seed = static_cast<int>(number(value)), known = true;
        if (!known) throw std::invalid_argument("a layer has no \"" + word + "\"");
    }
    return layer;
}

void Layer::addTo(std::vector<float>& samples, float start, float frequency, float held, float loudness) const {
    Chance chance(seed + 77);
    for (int i = 0; i < times; ++i) {
        float late = static_cast<float>(i) * every * (1 + scatter * 0.5f * chance.next());
        float tuning = 1 + scatter * 0.25f * chance.next();
        float loud = volume * loudness * std::pow(each, static_cast<float>(i)) * (1 + scatter * 0.4f * chance.next());
        addOnce(samples, start + at + late, frequency, tuning, held, loud, seed + i * 31);
    }
}

// The wave of a layer and its way through the filters, before it gets its volume.
class Layer::Sounding {
public:
    Sounding(const Layer& layer, float frequency, float tuning, int luck)
        : layer_(layer),
          frequency_(frequency),
          tuning_(tuning),
          luck_(luck),
          wave_(layer.shape, luck),
          chance_(layer.seed) {}

    void restart() {    // the filters go on
        wave_ = Oscillator(layer_.shape, luck_);
        chance_ = Chance(layer_.seed);
        nextBend_ = 0;
        count_ = 0;
    }

    float step(float time, float whole) {
        if (count_++ % controlStep == 0) tune(time, whole);
        float value = wave_.step(hertz_);
        if (layer_.drive > 0) value = std::tanh(value * (1 + layer_.drive));
        if (layer_.low) value = low_.step(value).low;
        if (layer_.high) value = high_.step(value).high;
        if (layer_.band) value = band_.step(value).band;
        return value;
    }

private:
    void tune(float time, float whole) {
        const Layer& layer = layer_;
        hertz_ = tuning_ * (layer.note    ? frequency_ * layer.note.at(time, whole)
                            : layer.pitch ? layer.pitch.at(time, whole)
                                          : 440);
        if (time >= nextBend_ && layer.flutter > 0) {
            bendTo_ = chance_.next() * layer.flutterDepth;
            nextBend_ = time + 1 / layer.flutter;
        }
        bend_ += (bendTo_ - bend_) * std::min(1.f, 3 * layer.flutter * controlStep / sampleRate);
        hertz_ *= std::exp2((bend_ + layer.vibratoDepth * std::sin(2 * pi * layer.vibrato * time)) / 12);
        if (layer.low) low_.tune(tuning_ * layer.low.at(time, whole), layer.ring);
        if (layer.high) high_.tune(tuning_ * layer.high.at(time, whole), layer.ring);
        if (layer.band) band_.tune(tuning_ * layer.band.at(time, whole), layer.ring);
    }

    const Layer& layer_;
    const float frequency_, tuning_;
    const int luck_;
    Oscillator wave_;
    Chance chance_;
    Filter low_, high_, band_;
    size_t count_ = 0;
    float hertz_ = 0, bend_ = 0, bendTo_ = 0, nextBend_ = 0;
};

void Layer::addOnce(std::vector<float>& samples, float start, float frequency, float tuning, float held, float loudness,
                    int luck) const {
    float whole = length > 0 ? length : held + release;
    size_t first = samplesIn(std::max(start, 0.f)), size = samplesIn(whole);
    if (samples.size() < first + size) samples.resize(first + size);
    Sounding sounding(*this, frequency, tuning, luck);
    for (size_t i = 0; i < size; ++i) {
        const float time = static_cast<float>(i) / sampleRate;
        samples[first + i] += sounding.step(time, whole) * loudness * gainAt(time, whole, held);
    }
}

void Layer::addEndless(std::vector<float>& loop) const {
    Sounding sounding(*this, 440, 1, seed);
    for (bool isHeard : {false, true}) {    // the first round only brings the filters into their swing
        sounding.restart();
        for (size_t i = 0; i < loop.size(); ++i) {
            const float time = static_cast<float>(i) / sampleRate, value = sounding.step(time, length);
            if (isHeard) loop[i] += value * volume * trembling(time);
        }
    }
}

float Layer::gainAt(float time, float whole, float held) const {
    float gain = std::min({time / std::max(attack, 0.0001f), 1.f, (whole - time) / 0.003f});
    float full = length > 0 ? attack + hold : held, fading = length > 0 ? length - full : release;
    if (time > full) gain *= std::exp(-dead * (time - full) / std::max(fading, 0.001f));
    return gain * trembling(time);
}

float Layer::trembling(float time) const { return 1 - tremoloDepth * (0.5f + 0.5f * std::sin(2 * pi * tremolo * time)); }

}
