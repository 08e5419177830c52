#include "game/core/MusicManagerScript.h"

#include "engine/audio/AudioClip.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"

#include <algorithm>

namespace tess {

void MusicManagerScript::describe(Describe<MusicManagerScript>& music) {
    music.field("musicClips", &MusicManagerScript::musicClips)
        .field("halfChangingTime", &MusicManagerScript::halfChangingTime)
        .field("maxVolume", &MusicManagerScript::maxVolume)
        .field("isMute", &MusicManagerScript::isMute)
        .method("ChangeMusic", &MusicManagerScript::ChangeMusic)
        .method("Mute", &MusicManagerScript::Mute);
}

void MusicManagerScript::created() {
    Tess::MM = *this;
    source_ = get<AudioSource>();
    world().keep(object());
}

void MusicManagerScript::start() { ChangeMusic(0); }

void MusicManagerScript::destroyed() {
    source_->stop();
    Tess::release(Tess::MM, *this);
}

void MusicManagerScript::ChangeMusic(int track) {
    if (track == track_) return;
    changed_ = false;
    timeToChange_ = track_ == -1 ? 0 : gameTime() + halfChangingTime;
    track_ = track;
    next_ = {};
    if (track < 0 || track >= static_cast<int>(musicClips.size()) || musicClips[track].path.empty())
        source_->stop();
    else
        next_ = musicClips[track];
}

void MusicManagerScript::Mute(bool on) {
    isMute = on;
    source_->volume = on ? 0.05f : maxVolume;
}

void MusicManagerScript::update() {
    if (isMute) return;
    float past = gameTime() - timeToChange_;
    if (changed_) {
        source_->volume = std::min(maxVolume, maxVolume * past / halfChangingTime);
    } else if (next_ && next_->length() > 0 && next_->isReady()) {
        if (past < 0) {
            source_->volume = -past / halfChangingTime * maxVolume;
        } else {
            source_->loop = true;
            source_->play(next_);
            changed_ = true;
        }
    }
}

}
