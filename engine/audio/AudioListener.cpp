#include "engine/audio/AudioListener.h"

#include <vector>

namespace tess {

namespace {

std::vector<Ref<AudioListener>> live;

}

void AudioListener::describe(Describe<AudioListener>&) {}

Ref<AudioListener> AudioListener::current() { return live.empty() ? Ref<AudioListener>() : live.back(); }
void AudioListener::enabled() { live.push_back(*this); }
void AudioListener::disabled() { std::erase(live, Ref<AudioListener>(*this)); }

}
