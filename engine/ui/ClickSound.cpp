#include "engine/ui/ClickSound.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/World.h"

namespace tess {

void ClickSound::describe(Describe<ClickSound>& sound) {
    sound.field("clip", &ClickSound::clip)
        .field("trigger", &ClickSound::trigger)
        .field("volume", &ClickSound::volume)
        .method("OnClick", &ClickSound::click)
        .method("OnHover", &ClickSound::hover)
        .method("OnPress", &ClickSound::press);
}

// The sound has an object of its own, so that it goes on when the click closes its button.
void ClickSound::play() {
    if (!clip) return;
    Object& object = world().place(std::make_unique<Object>("sound"));
    AudioSource& source = object.add<AudioSource>();
    source.spatial = false;
    source.volume = volume;
    source.play(clip);
    destroy(Ref<Object>(object), clip->length() + 0.1f);
}

}
