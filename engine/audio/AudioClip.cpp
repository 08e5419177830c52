#include "engine/audio/AudioClip.h"

#include "engine/assets/Bundle.h"
#include "engine/audio/AudioDevice.h"

namespace tess {

namespace {

const AssetReader sounds("ogg", &AudioClip::staticType,
                         [](Bytes file, const std::string&) -> Asset<Resource> { return make<AudioClip>(std::move(file)); });

}

void AudioClip::describe(Describe<AudioClip>&) {}

bool AudioClip::isReady() { return AudioDevice::current().load(*this); }
void AudioClip::unload() { AudioDevice::current().unload(*this); }

}
