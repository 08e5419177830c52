#pragma once

#include <string>
#include <vector>

namespace tess::builder {

// A value on its way: "900>60" glides over the whole layer, "900>60:0.05" in the first 0.05 seconds, "a>b>c" by way of b.
struct Glide {
    std::vector<float> values;
    float seconds = 0;
    float at(float time, float length) const;
    explicit operator bool() const { return !values.empty(); }
};

// A line of a sound file: a wave, and pairs of a word and its value.
//
//     noise  length 0.12 volume 0.9 low 9000>700 drive 3
//     sine   length 0.15 pitch 190>48:0.06
struct Layer {
    enum class Shape { sine, triangle, saw, square, noise, rumble, crackle };

    // Reads one line; throws std::invalid_argument.
    static Layer parse(const std::string& line);

    Shape shape = Shape::sine;
    float at = 0;        // seconds
    float length = 0;    // until it has died away; 0 holds it as long as the note
    float volume = 1;
    float attack = 0.001f;
    float hold = 0;                         // seconds at full volume before it dies away
    float release = 0.05f;                  // of a held one, after the note
    Glide pitch;                            // Hz
    Glide note;                             // instead: times the pitch of the note that is played
    Glide low, high, band;                  // Hz: what passes the filter below, above and around
    float ring = 0;                         // 0 to 1: how much the filters sing
    float drive = 0;                        // distortion
    float vibrato = 0, vibratoDepth = 0;    // times a second, half tones
    float flutter = 0, flutterDepth = 0;    // the same at random
    float tremolo = 0, tremoloDepth = 0;    // of the volume, 0 to 1
    int times = 1;                          // repetitions
    float every = 0.1f;                     // seconds between them
    float each = 1;                         // volume from one to the next
    float scatter = 0;                      // 0 to 1: how much repetitions differ
    int seed = 1;                           // of all chance; layers with the same one flutter alike

    // Adds it to the samples, which grow as needed. `held` is how long the note is held.
    void addTo(std::vector<float>& samples, float start = 0, float frequency = 440, float held = 0,
               float loudness = 1) const;
    // Adds a layer that never ends to a sound that is played again and again, without a seam.
    void addEndless(std::vector<float>& loop) const;

private:
    class Sounding;
    void addOnce(std::vector<float>& samples, float start, float frequency, float tuning, float held, float loudness,
                 int luck) const;
    float gainAt(float time, float whole, float held) const;
    float trembling(float time) const;
};

}
