/*
 * Plays one clip at a time on the parts of an object. A clip is bound on first use and then kept
 * in known_ with its own speed and playhead, so later calls find both again. Starting a clip only
 * makes it current; animate() then moves its playhead and applies the pose. While playing_ is
 * true, current_ is set.
 */
#include "engine/animation/ClipPlayer.h"

#include "engine/base/Log.h"

namespace tess {

void ClipPlayer::describe(Describe<ClipPlayer>& player) {
    player.field("clip", &ClipPlayer::clip)
        .field("clips", &ClipPlayer::clips)
        .field("playsOnCreation", &ClipPlayer::playsOnCreation)
        .method("Play", &ClipPlayer::playNamed)
        .method("Stop", &ClipPlayer::stop);
}

void ClipPlayer::created() {
    stop();    // a copy from a pool starts afresh
    // With playing_ cleared by stop(), this starts at the beginning even if the same clip is still
    // current.
    if (playsOnCreation) play();
}

// The known clips come last, so that a clip once played by its asset can be found by name too.
Asset<AnimationClip> ClipPlayer::named(Name name) const {
    if (clip && clip->name() == name.text()) return clip;
    for (const auto& candidate : clips) {
        if (candidate && candidate->name() == name.text()) return candidate;
    }
    for (const auto& known : known_) {
        if (known->bound.clip && known->bound.clip->name() == name.text()) return known->bound.clip;
    }
    return {};
}

ClipPlayer::Known* ClipPlayer::known(const Asset<AnimationClip>& wanted) {
    if (!wanted) return nullptr;
    for (const auto& known : known_) {
        if (known->bound.clip == wanted) return known.get();
    }
    // Each item has its own allocation, so current_ stays valid when the vector grows.
    known_.push_back(std::make_unique<Known>(Known{BoundClip(wanted, parts_, object())}));
    return known_.back().get();
}

bool ClipPlayer::play() { return play(clip); }

bool ClipPlayer::play(Name name) {
    if (play(named(name))) return true;
    logWarning(path() + " has no clip " + name.text());
    return false;
}

bool ClipPlayer::play(const Asset<AnimationClip>& wanted) {
    Known* next = known(wanted);
    if (!next) return false;
    // Repeated calls for the running clip change nothing. A start resets the playhead but keeps
    // the speed.
    if (current_ != next || !playing_) {
        parts_.findMissing(object());
        next->head = {};
    }
    current_ = next;
    playing_ = true;
    return true;
}

void ClipPlayer::rewind() { rewind(current_ ? current_->bound.clip : clip); }
void ClipPlayer::rewind(Name name) { rewind(named(name)); }

void ClipPlayer::rewind(const Asset<AnimationClip>& wanted) {
    Known* rewound = known(wanted);
    if (!rewound) return;
    rewound->head = {};
    // While another clip plays, its pose must not be overwritten, so only the playhead is reset.
    if (!playing_ || rewound == current_) pose(*rewound);
}

void ClipPlayer::stop() { playing_ = false; }

// playing_ is tested first because current_ is null until the first play().
bool ClipPlayer::isPlaying(Name name) const { return playing_ && current_->bound.clip->name() == name.text(); }
bool ClipPlayer::isPlaying(const Asset<AnimationClip>& wanted) const { return playing_ && current_->bound.clip == wanted; }

float ClipPlayer::length(Name name) const {
    Asset<AnimationClip> found = named(name);
    return found ? found->length : 0;
}

float ClipPlayer::speed(Name name) const {
    for (const auto& known : known_) {
        if (known->bound.clip->name() == name.text()) return known->speed;
    }
    return 1;
}

// Binds the clip if needed, so a speed can be set before the first play(). Negative speeds become
// 0, and an unknown name is ignored.
void ClipPlayer::setSpeed(Name name, float speed) {
    if (Known* found = known(named(name))) found->speed = std::max(speed, 0.f);
}

void ClipPlayer::animate(std::vector<Name>& calls) {
    if (!playing_) return;
    if (!current_->bound.clip) return stop();
    // The pose follows even when advance() reports the end, so the last step is still shown.
    playing_ = current_->head.advance(*current_->bound.clip, frameTime() * current_->speed, calls);
    pose(*current_);
}

void ClipPlayer::pose(const Known& known) {
    const AnimationClip& clip = *known.bound.clip;
    float time = known.head.timeIn(clip);
    for (size_t i = 0; i < clip.parts().size(); ++i) {
        const AnimationClip::Part& part = clip.parts()[i];
        // A width of 0 means that the part has no keys for this channel, so its flag stays out.
        uint8_t channels = (part.move.keys.width() ? AnimatedParts::move : 0) |
                           (part.turn.keys.width() ? AnimatedParts::turn : 0) |
                           (part.scale.keys.width() ? AnimatedParts::scale : 0);
        parts_.apply(known.bound.parts[i], poseAt(clip, part, time), channels);
    }
    known.bound.setFields(time);
}

}
