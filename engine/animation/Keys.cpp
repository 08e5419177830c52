/*
 * Reads and writes keys as text and computes the value between them at a given time. parse()
 * ensures that times never decrease and that all keys have equally many numbers; at() relies on
 * this order when it stops at the first later key.
 */
#include "engine/animation/Keys.h"

#include "engine/base/format.h"

#include <charconv>
#include <cmath>
#include <sstream>

namespace tess {

// Every curve leads from 0 at t = 0 to 1 at t = 1. Between them, over exceeds 1: at 0.5 it gives
// 1.0875.
float eased(float t, Easing easing) {
    switch (easing) {
    case Easing::smooth: return t * t * (3 - 2 * t);
    case Easing::linear: return t;
    case Easing::in: return t * t;
    case Easing::out: return t * (2 - t);
    case Easing::over: {    // overshoots the value a little and returns
        constexpr float reach = 1.7f;
        float left = t - 1;
        return 1 + left * left * ((reach + 1) * left + reach);
    }
    // Four parabolas that meet at 1; the later three dip to 0.75, 0.9375 and 0.984375, each less
    // deep than the one before.
    case Easing::bounce: {
        constexpr float strength = 7.5625f, span = 2.75f;
        if (t < 1 / span) return strength * t * t;
        if (t < 2 / span) return strength * (t - 1.5f / span) * (t - 1.5f / span) + 0.75f;
        if (t < 2.5f / span) return strength * (t - 2.25f / span) * (t - 2.25f / span) + 0.9375f;
        return strength * (t - 2.625f / span) * (t - 2.625f / span) + 0.984375f;
    }
    case Easing::step: return t < 1 ? 0 : 1;
    }
    return t;
}

void Keys::parse(std::string_view text, Links& links) {
    keys_.clear();
    width_ = 0;
    std::istringstream entries{std::string(text)};
    for (std::string entry; std::getline(entries, entry, ',');) {
        size_t colon = entry.find(':');
        if (colon == std::string::npos) throw std::invalid_argument("\"" + entry + "\" is no key: write \"0.5: 0 90 0\"");
        Key key;
        std::istringstream head(entry.substr(0, colon)), values(entry.substr(colon + 1));
        std::string time, easing;
        head >> time >> easing;
        fieldType<float>().parse(&key.time, time, links);
        if (!easing.empty()) {
            Easing how{};
            fieldType<Easing>().parse(&how, easing, links);
            key.easing = static_cast<int>(how);
        }
        // Equal times are allowed and make the value jump, since at() goes on from the later of
        // the two.
        if (!keys_.empty() && key.time < keys_.back().time)
            throw std::invalid_argument("the key at " + time + " comes too late");
        int width = 0;
        for (std::string word; values >> word; ++width) {
            // Checked before the write, because value has room for four numbers.
            if (width == 4) throw std::invalid_argument("\"" + entry + "\" has more than four numbers");
            if (word == "yes" || word == "no")
                key.value[width] = word == "yes";
            else
                fieldType<float>().parse(&key.value[width], word, links);
        }
        if (width == 0 || (width_ && width != width_))
            throw std::invalid_argument("\"" + entry + "\" has " + std::to_string(width) + " numbers");
        width_ = width;
        keys_.push_back(key);
    }
}

std::string Keys::print(Links&) const {
    static const EnumNames easings = enumNames(Easing{});
    std::string text;
    for (const Key& key : keys_) {
        if (!text.empty()) text += ", ";
        text += shortest(key.time);
        if (key.easing >= 0) text += " " + easings[static_cast<size_t>(key.easing)].first;
        text += ":";
        for (int i = 0; i < width_; ++i) text += " " + shortest(key.value[i]);
    }
    return text;
}

// A key of 2 with the factors 1 1 1 0 becomes 2 2 2 0. Because the width is 4 afterwards, a second
// call does nothing.
void Keys::spread(Vector4 factors) {
    if (width_ != 1) return;
    for (Key& key : keys_) key.value = key.value.x * factors;
    width_ = 4;
}

Vector4 Keys::at(float time, Easing easing, float loopLength) const {
    if (keys_.empty()) return Vector4(0);
    // Starting with the last key means that a time before the first key already has its
    // predecessor in the loop.
    const Key *from = &keys_.back(), *to = nullptr;
    for (const Key& key : keys_) {
        if (key.time > time) {
            to = &key;
            break;
        }
        from = &key;
    }
    float start = from->time, end = to ? to->time : 0;
    // After the last key the value holds, or heads for the first key one loop later: with keys at
    // 0 and 0.5, a loop of 1 and time 0.75, it is halfway from 0.5 to 1.
    if (!to) {
        if (loopLength <= start) return from->value;
        to = &keys_.front();
        end = to->time + loopLength;
    } else if (from == &keys_.back()) {    // the time is before the first key
        if (loopLength <= 0) return to->value;
        // With keys at 0.2 and 0.8, a loop of 1 and time 0.1, the way runs from -0.2 to 0.2, so t
        // is 0.75.
        start -= loopLength;
    }
    // A loop shorter than the span of the keys can put the start at or past the end; this also
    // keeps the division below from dividing by 0.
    if (end <= start) return to->value;
    return glm::mix(from->value, to->value,
                    eased((time - start) / (end - start), to->easing < 0 ? easing : static_cast<Easing>(to->easing)));
}

}
