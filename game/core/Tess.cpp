#include "game/core/Tess.h"

#include "engine/assets/Bundle.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "game/core/CachedObject.h"
#include "game/core/ClientRoot.h"
#include "game/core/networkTemplates.h"
#include "game/core/packs.h"

#include <set>

namespace tess {

Asset<Resource> Tess::Load(const std::string& name, const Type& type) {
    if (ASS3) {
        if (Asset<Template> found = findNetworkTemplate(name)) return found;
    }
    if (findLoaded) {
        if (Asset<Resource> found = findLoaded(name, type)) return found;
    }
    return findAsset(name, type);
}

Asset<Resource> Tess::LoadAssetAtPath(const std::string& path, const Type& type) {
    std::string file = path.substr(path.rfind('/') + 1);
    return Load(file.substr(0, file.rfind('.')), type);
}

namespace {

std::set<std::string>& banned() {
    static auto& banned = *new std::set<std::string>;
    return banned;
}

}

bool Tess::IsBanned(const std::string& userId) { return !userId.empty() && banned().contains(userId); }

void Tess::BanOther(const std::string& userId) {
    banned().insert(userId);
    SendSceneMessage("PlayerBanned", userId);
}

void Tess::PlayClipAtPoint(const Asset<AudioClip>& clip, Vector3 position, float, float pitch) {
    if (!clip || !ASS4 || !ASS4->soundTemplate) return;
    if (OH) {
        if (OH->ambientClips.contains(clip)) return;
        OH->ambientClips.push_back(clip);
    }
    Ref<AudioSource> source = CachedObject::Instantiate(ASS4->soundTemplate, position).getBelow<AudioSource>(true);
    source->pitch = pitch;
    source->play(clip);
}

void Tess::SendSceneMessage(Name method, const Value& arguments) { world().broadcast(method, arguments); }

}
