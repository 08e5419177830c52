#include "samples/SoundBoard.h"

#include "engine/audio/AudioClip.h"
#include "engine/base/format.h"
#include "engine/graphics/TextMesh.h"
#include "engine/gui/Gui.h"
#include "engine/input/Input.h"

namespace tess::samples {

void SoundBoard::describe(Describe<SoundBoard>& board) {
    board.field("sounds", &SoundBoard::sounds)
        .field("speaker", &SoundBoard::speaker)
        .field("radius", &SoundBoard::radius)
        .field("music", &SoundBoard::music)
        .method("Play", &SoundBoard::Play);
}

void SoundBoard::start() {
    float step = 150.f / static_cast<float>(std::max<size_t>(sounds.size() - 1, 1));
    for (size_t i = 0; i < sounds.size(); ++i) {
        Quaternion around = rotationFromAngles({0, -75 + step * static_cast<float>(i), 0});
        Object& made = copy(speaker, transform().position() + around * forward * radius, around);
        made.getBelow<TextMesh>()->text = sounds[i]->name();
        speakers_.push_back(made.get<AudioSource>());
        speakers_.back()->clip = sounds[i];
    }
}

void SoundBoard::update() {
    for (int i = 0; i < 9; ++i) {
        if (input::pressed(static_cast<Key>(static_cast<int>(Key::Digit1) + i))) Play(i);
    }
}

void SoundBoard::Play(int index) {
    AudioSource& speaker = *speakers_[static_cast<size_t>(index)];
    speaker.play();
    Ref<ClipPlayer> shaker = speaker.get<ClipPlayer>();
    shaker->rewind();
    shaker->play();
}

void SoundBoard::gui() {
    gui::box({16, 16, 250, 60 + 38.0f * static_cast<float>(speakers_.size())});
    gui::Area area({28, 28, 226, 2000});
    for (size_t i = 0; i < speakers_.size(); ++i) {
        AudioSource& speaker = *speakers_[i];
        gui::Row row;
        if (gui::button(sounds[i]->name())) Play(static_cast<int>(i));
        gui::label(formatNumber(speaker.isPlaying() ? sounds[i]->length() - speaker.time() : sounds[i]->length(), "0.00") +
                   " s");
    }
    bool plays = gui::toggle(music->isPlaying(), "Music");
    if (plays != music->isPlaying()) plays ? music->play() : music->stop();
}

}
