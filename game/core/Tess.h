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

// Where the long-lived services of the client find each other. Each sets its own slot when it is created and clears it
// when it is destroyed, unless a successor holds it by then.
class Tess {
public:
    static inline Ref<ClientRoot> OH;      // the persistent root object
    static inline Ref<ServerScript> SS;    // the game server's client, and the bundles
    static inline Ref<InventoryScript> IS;
    static inline Ref<WorldHolderScript> WHS;    // of the current map; none outside one
    static inline Ref<IPlatform> SN;
    static inline Ref<GameParamsScript> GPS;    // the profile and the balance tables
    static inline Ref<Battle> BCS;              // none outside a battle
    static inline Ref<GUIConsole> console;
    static inline Ref<MusicManagerScript> MM;
    static inline Ref<AssetsScript2> ASS2;    // the packs: menu pictures,
    static inline Ref<AssetsScript3> ASS3;    // battle objects,
    static inline Ref<AssetBundle4> ASS4;     // sounds,
    static inline Ref<AssetBundle5> ASS5;     // player models,
    static inline Ref<AssetsScript6> ASS6;    // projectiles

    static ResourceManager& RM();    // made on first use, never replaced

    // What loaded packages hold. The game server's client answers.
    static inline std::function<Asset<Resource>(const std::string& name, const Type& type)> findLoaded;

    // By name: the battle's network templates, then loaded packages, then built-in content; none when nobody has it.
    static Asset<Resource> Load(const std::string& name, const Type& type);
    // By the name of the file that a stored path leads to.
    static Asset<Resource> LoadAssetAtPath(const std::string& path, const Type& type);

    // From the pool; however many ask for a clip, it sounds once a frame.
    static void PlayClipAtPoint(const Asset<AudioClip>& clip, Vector3 position, float volume, float pitch);

    // To every active object of the scenes; an array of one element arrives as that element.
    static void SendSceneMessage(Name method, const Value& arguments = {});

    // Players who are banned, until the program ends; nothing of them is seen in any room.
    static bool IsBanned(const std::string& userId);
    static void BanOther(const std::string& userId);    // the player himself leaves his battle

    // For a service's destroyed handler.
    template<class Service>
    static void release(Ref<Service>& slot, const std::type_identity_t<Service>& service) {
        if (slot == service) slot = nullptr;
    }
};

}
