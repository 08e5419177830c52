/*
 * Turns the text of a sound or a piece of music into samples. Both kinds go through readLines,
 * which drops comments and gives a complaint its line number; the lines fill an Instrument or a
 * Song, and nothing is rendered until the whole text is read. A sound adds its layers to one ear's
 * list, while a song renders each instrument by itself, gives it its room and mixes it into two
 * ears. What sounds on past the end of a loop or a song is added to its beginning, and level comes
 * after that, since the overlap can raise the peak.
 */
#include "tools/builder/sound/Score.h"

#include "tools/builder/Recipe.h"

#include <algorithm>
#include <cmath>
#include <sstream>

namespace tess::builder {

namespace {

// The lines below "instrument NAME", or a whole sound.
struct Instrument {
    std::vector<Layer> layers;
    float volume = 1;
    float place = 0;
    float press = 0;
    float roomSize = 0, room = 0;

    // A word that is none of the four settings makes the whole line a layer, so unknown words end
    // up as complaints of Layer::parse.
    void read(const std::string& line) {
        std::istringstream words(line);
        std::string word;
        words >> word;
        auto number = [&](float& into) {
            if (!(words >> into)) throw std::invalid_argument("\"" + word + "\" needs a number");
        };
        if (word == "volume")
            number(volume);
        else if (word == "place")
            number(place);
        else if (word == "press")
            number(press);
        else if (word == "room")
            number(roomSize), number(room);
        else
            layers.push_back(Layer::parse(line));
    }
};

// Calls back for each line that says something; its mistakes get the line's number.
template<class Read>
void readLines(const std::string& text, Read read) {
    std::istringstream lines(text);
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        // Only a # with a space behind it begins a comment, so sharps survive: "bass f#3 # low"
        // becomes "bass f#3 ". Skipped lines still count for the number.
        line = line.substr(0, line.find("# "));
        if (line == "#" || line.find_first_not_of(" \t\r") == std::string::npos) continue;
        try {
            read(line);
        } catch (const std::invalid_argument& error) {
            throw Mistake(number, error.what());
        }
    }
}

// The value in a line like "volume 0.5".
float numberIn(const std::string& line) {
    std::istringstream words(line);
    std::string word;
    float value = 0;
    if (!(words >> word >> value)) throw std::invalid_argument("\"" + word + "\" needs a number");
    return value;
}

// "f#3" in Hz; a4 is 440.
float frequencyOf(const std::string& note) {
    // The place of a letter is its distance from c in half tones, and the blanks stand for the
    // black keys: d is 2, e 4, f 5, a 9.
    static const std::string letters = "c d ef g a b";
    size_t letter = note.empty() ? std::string::npos : letters.find(note[0]);
    bool sharp = note.size() == 3 && note[1] == '#';
    if (letter == std::string::npos || note[0] == ' ' || (note.size() != 2 && !sharp) ||
        !std::isdigit(static_cast<unsigned char>(note.back())))
        throw std::invalid_argument("\"" + note + "\" is no note: write c4 or f#3");
    // 57 is a4 counted from c0: 9 + 12 * 4. So a4 gives 0 and 440 Hz, and f#3 gives 5 + 1 + 36 -
    // 57 = -15, about 185 Hz.
    int halfTones = static_cast<int>(letter) + sharp + 12 * (note.back() - '0') - 57;
    return 440 * std::exp2(static_cast<float>(halfTones) / 12);
}

// One instrument's row in a part. It has at least one step, which play relies on when it divides
// by their number.
struct Line {
    std::string instrument;
    std::vector<std::string> steps;
};

// Reads line by line, then renders. An instrument must stand before the parts that use it, and a
// part before the line that plays it. Only the last tempo counts, for the whole song.
class Song {
public:
    void read(const std::string& line) {
        std::istringstream words(line);
        std::string word;
        words >> word;
        if (word == "tempo") {
            if (!(words >> tempo_ >> stepsPerBeat_) || tempo_ <= 0 || stepsPerBeat_ <= 0)
                throw std::invalid_argument("tempo takes beats a minute and steps a beat");
        } else if (word == "volume" && !instrument_ && !part_) {
            volume_ = numberIn(line);
        } else if (word == "instrument") {
            words >> word;
            // A name that is already there is continued, not replaced. The pointer stays good when
            // more instruments come, because a std::map doesn't move its entries; the same goes
            // for parts.
            instrument_ = &instruments_[word];
            part_ = nullptr;
        } else if (word == "part") {
            words >> word;
            part_ = &parts_[word];
            instrument_ = nullptr;
        } else if (word == "play") {
            while (words >> word) {
                if (!parts_.contains(word)) throw std::invalid_argument("there is no part \"" + word + "\"");
                order_.push_back(word);
            }
        } else if (part_) {
            readSteps(word, words);
        } else if (instrument_) {
            instrument_->read(line);
        } else {
            throw std::invalid_argument("\"" + word + "\" stands outside of instruments and parts");
        }
    }

    float volume() const { return volume_; }

    Wave render() const {
        // Seconds: "tempo 96 4" makes a step of 60 / 96 / 4 = 0.15625.
        float step = 60 / tempo_ / stepsPerBeat_;
        size_t count = 0;
        for (const std::string& part : order_) count += lengthOf(parts_.at(part));
        size_t size = samplesIn(static_cast<float>(count) * step);
        if (!size) throw Mistake(0, "nothing is played");

        Wave song{std::vector<float>(size), std::vector<float>(size)};
        for (const auto& [name, instrument] : instruments_) {
            // Begins as long as the song, but late notes and the room can make it longer; mix
            // folds that back.
            std::vector<float> played(size);
            size_t start = 0;
            for (const std::string& part : order_) {
                for (const Line& line : parts_.at(part)) {
                    if (line.instrument == name) play(instrument, line, start, lengthOf(parts_.at(part)), step, played);
                }
                // Moves on even if the instrument is silent in this part, so that all of them stay
                // in time.
                start += lengthOf(parts_.at(part));
            }
            // Two equal ears, which addRoom makes different.
            Wave voice{played, played};
            addRoom(voice, instrument.roomSize, instrument.room);
            // The nearer ear keeps its full volume and only the other gets quieter: place -0.2
            // gives 1 on the left and 0.8 on the right.
            mix(song.left, voice.left, instrument.volume * std::min(1.f, 1 - instrument.place));
            mix(song.right, voice.right, instrument.volume * std::min(1.f, 1 + instrument.place));
        }
        return song;
    }

private:
    void readSteps(const std::string& instrument, std::istringstream& words) {
        if (!instruments_.contains(instrument)) throw std::invalid_argument("there is no instrument \"" + instrument + "\"");
        Line line{instrument, {}};
        for (std::string step; words >> step;) {
            if (step == "|") continue;
            // Plays the notes to nobody, just to have bad ones refused here, where readLines can
            // still add the line's number.
            if (step != "." && step != "-" && step != "x") eachNote(step, [](float) {});
            line.steps.push_back(step);
        }
        if (line.steps.empty()) throw std::invalid_argument("\"" + instrument + "\" plays nothing");
        part_->push_back(line);
    }

    template<class Play>
    static void eachNote(const std::string& step, Play play) {
        std::istringstream notes(step);
        for (std::string note; std::getline(notes, note, '+');) play(note == "x" ? 440 : frequencyOf(note));
    }

    static size_t lengthOf(const std::vector<Line>& part) {
        size_t longest = 0;
        for (const Line& line : part) longest = std::max(longest, line.steps.size());
        return longest;
    }

    static void play(const Instrument& instrument, const Line& line, size_t start, size_t length, float step,
                     std::vector<float>& into) {
        // Goes through the whole part and starts a shorter row anew whenever it is through. A hold
        // may cross from the row's end to its beginning, but not the end of the part: in 4 steps,
        // "- c4" is silent, holds c4 for two steps, is past the hold, and plays c4 for one.
        for (size_t i = 0; i < length; ++i) {
            const std::string& what = line.steps[i % line.steps.size()];
            if (what == "." || what == "-") continue;
            size_t held = 1;
            while (i + held < length && line.steps[(i + held) % line.steps.size()] == "-") ++held;
            eachNote(what, [&](float frequency) {
                for (const Layer& layer : instrument.layers)
                    layer.addTo(into, static_cast<float>(start + i) * step, frequency, static_cast<float>(held) * step);
            });
        }
    }

    // Notes that sound on behind the end go on at the beginning.
    static void mix(std::vector<float>& song, const std::vector<float>& voice, float volume) {
        for (size_t i = 0; i < voice.size(); ++i) song[i % song.size()] += voice[i] * volume;
    }

    float tempo_ = 100;
    float stepsPerBeat_ = 4;
    float volume_ = 0.85f;    // of the loudest place
    std::map<std::string, Instrument> instruments_;
    std::map<std::string, std::vector<Line>> parts_;
    std::vector<std::string> order_;
    Instrument* instrument_ = nullptr;
    std::vector<Line>* part_ = nullptr;
};

}

Wave renderSound(const std::string& text) {
    Instrument sound;
    sound.volume = 0.9f;
    float loop = 0;
    readLines(text, [&](const std::string& line) {
        if (line.starts_with("loop "))
            loop = numberIn(line);
        else
            sound.read(line);
    });
    Wave wave;
    wave.left.resize(samplesIn(loop));
    const size_t end = wave.left.size();
    for (const Layer& layer : sound.layers) {
        if (layer.length <= 0) throw Mistake(0, "every layer of a sound needs a length");
        // Endless layers come first, while the list is exactly one loop long; addTo in the next
        // round may lengthen it.
        if (loop > 0 && layer.length >= loop) layer.addEndless(wave.left);
    }
    for (const Layer& layer : sound.layers) {
        if (loop <= 0 || layer.length < loop) layer.addTo(wave.left);
    }
    if (sound.layers.empty()) throw Mistake(0, "the sound is empty");
    addRoom(wave, sound.roomSize, sound.room);
    // The tail of layers and room goes on at the beginning, so the end runs into the start. With
    // "loop 2", sample 88200 is added to sample 0.
    if (loop > 0) {
        for (size_t i = end; i < wave.left.size(); ++i) wave.left[i % end] += wave.left[i];
        wave.left.resize(end);
    }
    level(wave, sound.volume, sound.press);
    // A loop keeps its exact length, even if it ends quietly.
    if (loop <= 0) cutSilence(wave);
    return wave;
}

// Silence at the end stays, since it belongs to the music's time when it begins anew.
Wave renderScore(const std::string& text) {
    Song song;
    readLines(text, [&](const std::string& line) { song.read(line); });
    Wave wave = song.render();
    level(wave, song.volume(), 1.2f);
    return wave;
}

}
