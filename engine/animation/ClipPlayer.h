#pragma once

#include "engine/animation/AnimatedParts.h"
#include "engine/animation/animation.h"

namespace tess {

// Plays clips by their names, one at a time: doors, weapons, widgets.
class ClipPlayer : public Animated {
    COMPONENT(ClipPlayer, Animated)

public:
    Asset<AnimationClip> clip;           // the default one
    List<Asset<AnimationClip>> clips;    // further clips that play() finds by name
    bool playsOnCreation = false;

    // Starts the default clip or the named one; a clip that is playing goes on. False when there is no such clip.
    bool play();
    bool play(Name name);
    bool play(const Asset<AnimationClip>& clip);    // plays a clip that needn't be in `clips`
    void rewind();                                  // rewinds the clip that was played last, or the default one
    void rewind(Name name);
    void stop();    // the clip stays at its current pose; play() starts at the beginning
    bool isPlaying() const { return playing_; }
    bool isPlaying(Name name) const;
    bool isPlaying(const Asset<AnimationClip>& clip) const;

    float length(Name name) const;    // seconds at speed 1; 0 for an unknown clip
    float speed(Name name) const;
    void setSpeed(Name name, float speed);

protected:
    void created() override;
    void animate(std::vector<Name>& calls) override;

private:
    // A clip that was played or set up before.
    struct Known {
        BoundClip bound;
        float speed = 1;
        Playhead head{};
    };
    Asset<AnimationClip> named(Name name) const;
    Known* known(const Asset<AnimationClip>& clip);
    void rewind(const Asset<AnimationClip>& clip);
    void pose(const Known& known);
    void playNamed(std::string name) { play(Name(name)); }

    AnimatedParts parts_;
    std::vector<std::unique_ptr<Known>> known_;
    Known* current_ = nullptr;
    bool playing_ = false;
};

}
