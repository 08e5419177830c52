#pragma once

#include "engine/base/Value.h"

#include <functional>
#include <string>
#include <string_view>

namespace tess {

class AssetBundle4;
class AssetBundle5;
class AssetsScript2;
class AssetsScript3;
class AssetsScript6;
class AudioClip;
class Battle;
class ClientRoot;
class GameParamsScript;
class GUIConsole;
class InventoryScript;
class IPlatform;
class MusicManagerScript;
class ResourceManager;
class ServerScript;
class Type;
class WorldHolderScript;

// The long-lived services of the client find each other here. Each service sets its own slot when it is created. It clears
// the slot when it is destroyed, unless a successor already holds the slot.
class Tess {
public:
    static inline Ref<ClientRoot> OH;      // the persistent root object
    static inline Ref<ServerScript> SS;    // the game server's client, and the bundles
    static inline Ref<InventoryScript> IS;
    static inline Ref<WorldHolderScript> WHS;    // the current map's world; empty outside of maps
    static inline Ref<IPlatform> SN;
    static inline Ref<GameParamsScript> GPS;    // the profile and the balance tables
    static inline Ref<Battle> BCS;              // the battle; empty outside of battles
    static inline Ref<GUIConsole> console;
    static inline Ref<MusicManagerScript> MM;
    static inline Ref<AssetsScript2> ASS2;    // the packs: menu pictures,
    static inline Ref<AssetsScript3> ASS3;    // battle objects,
    static inline Ref<AssetBundle4> ASS4;     // sounds,
    static inline Ref<AssetBundle5> ASS5;     // player models,
    static inline Ref<AssetsScript6> ASS6;    // projectiles

    static ResourceManager& RM();    // made on first use, never replaced

    // Looks an asset up in loaded packages; set by ServerScript.
    static inline std::function<Asset<Resource>(const std::string& name, const Type& type)> findLoaded;

    // Searches by name: the battle's network templates, then loaded packages, then built-in content. Empty when none has it.
    static Asset<Resource> Load(const std::string& name, const Type& type);
    // Searches by the file name at the end of a stored path.
    static Asset<Resource> LoadAssetAtPath(const std::string& path, const Type& type);

    // Plays the clip by an object of the pool. A clip sounds only once in a frame, even if several callers play it.
    static void PlayClipAtPoint(const Asset<AudioClip>& clip, Vector3 position, float volume, float pitch);

    // Sends the message to every active object of the scenes. An array of one element arrives as that element.
    static void SendSceneMessage(Name method, const Value& arguments = {});

    // Players whom this client hides in all rooms until the program ends.
    static bool IsBanned(const std::string& userId);
    static void BanOther(const std::string& userId);    // a player who bans himself leaves his battle

    // For the destroyed handler of a service.
    template<class Service>
    static void release(Ref<Service>& slot, const std::type_identity_t<Service>& service) {
        if (slot == service) slot = nullptr;
    }
};

}
