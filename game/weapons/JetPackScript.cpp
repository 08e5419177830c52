#include "game/weapons/JetPackScript.h"

#include "engine/audio/AudioSource.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/Object.h"

#include <utility>

namespace tess {

void JetPackScript::describe(Describe<JetPackScript>& pack) {
    pack.field("playing", &JetPackScript::playing).method("PlayStop", &JetPackScript::PlayStop);
}

void JetPackScript::PlayStop(bool play) {
    if (std::exchange(playing, play) == play) return;
    const Ref<AudioSource> sound = get<AudioSource>();
    if (sound && play) sound->play();
    if (sound && !play) sound->stop();
    for (const Ref<ParticleSystem>& flame : object().getAllBelow<ParticleSystem>()) {
        if (play)
            flame->play();
        else
            flame->stop();
    }
}

}
