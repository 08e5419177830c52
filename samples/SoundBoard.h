#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/Template.h"

namespace tess::samples {

// Puts a loudspeaker for each sound in an arc around the listener. Buttons, or the keys 1 to 9, play them; each stands where
// it is heard.
class SoundBoard : public Component {
    COMPONENT(SoundBoard, Component)

public:
    List<Asset<AudioClip>> sounds;
    Asset<Template> speaker;    // with a source, a clip player that shows it play, and a text
    float radius = 6;
    Ref<AudioSource> music;

    void Play(int index);

protected:
    void start() override;
    void update() override;
    void gui() override;

private:
    List<Ref<AudioSource>> speakers_;
};

}
