/*
 * Takes the player from the start of the game to the first scene. start applies the saved sound,
 * screen and chat settings, LoadDataFromNetwork sends the login, and ParamsLoaded receives the
 * reply. Once the reply is applied, LoadFirstScene chooses between the tutorial, the offer of a
 * character and the main menu. That choice combines marks stored on the device with the player's
 * data in Tess::GPS, so it has to come after the login.
 */
#include "game/client/LoadParamsScript.h"

#include "engine/assets/Bundle.h"
#include "engine/audio/AudioDevice.h"
#include "engine/base/Log.h"
#include "engine/base/Settings.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/catalogue/EndGameStats.h"
#include "game/client/ObjectsHolderScript.h"
#include "game/core/Localize.h"
#include "game/core/MusicManagerScript.h"
#include "game/core/Tess.h"
#include "game/net/enterRoom.h"
#include "game/net/playerProperties.h"
#include "game/platform/IPlatform.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ServerScript.h"
#include "game/server/login.h"

namespace tess {

namespace {

constexpr int notBegun = -2, completed = 99;
// A device without the setting gives -2, and any negative mark starts the tutorial. Marks from 0
// to 98 mean that it was begun but not completed.
int tutorialMark() { return settings().getInt("tutorial", notBegun); }

// The server offers new players their first character at the end of the tutorial. True for a player whose game was closed before.
bool hasMissedOffer() {
    return tutorialMark() < completed && settings().getInt("characterOffered") == 0 &&
           std::ranges::count(Tess::GPS->playerCharacters, 1) == 1;
}

// True for a new account on a device where somebody else has played before.
bool isNewAmongOthers() {
    const int last = settings().getInt("lastPlayer"), now = Tess::GPS->playerId;
    // The call also remembers the current player, so a second call in the same run would return
    // false.
    settings().set("lastPlayer", now);
    return Tess::GPS->firstVisit && last != 0 && last != now;
}

}

void LoadParamsScript::describe(Describe<LoadParamsScript>& loader) {
    // LoadDataFromNetwork passes "ParamsLoaded" as a string, so the name registered here must
    // match it.
    loader.method("LoadDataFromNetwork", &LoadParamsScript::LoadDataFromNetwork)
        .method("ParamsLoaded", &LoadParamsScript::ParamsLoaded);
}

void LoadParamsScript::created() { Tess::OH->BeginLoading(); }

void LoadParamsScript::start() {
    if (Tess::SN) Tess::SN->loader = owner();
    AudioDevice::current().setVolume(settings().getFloat("soundVol", 1));
    Tess::MM->maxVolume = settings().getFloat("musicVol", 1);
    std::vector<Resolution> resolutions = screen().resolutions();
    if (!resolutions.empty()) {
        const int largest = static_cast<int>(resolutions.size()) - 1;
        // Without a saved choice the last resolution is taken. A saved index may come from a
        // longer list: with five resolutions, 7 becomes 4.
        Tess::OH->screenResolution = resolutions[std::clamp(settings().getInt("screen", largest), 0, largest)];
    }
    Tess::OH->hideChat = settings().getInt("hideChat") == 1;
    logInfo("ver. 0.99.4.324 O" + realtimeVersion() + " R" + std::to_string(Tess::SS->bundles.assetRevision));
}

void LoadParamsScript::LoadDataFromNetwork() {
    Tess::MM->ChangeMusic(0);
    Tess::OH->BeginLoading(Localize::ui_loading_data);
    Tess::SS->LoadPlayersParams(object(), "ParamsLoaded");
    // Load these packs while the server answers the login.
    for (const char* shownFirst : {"Assets5", "Assets2"}) Tess::SS->require(shownFirst);
    things_ = findAsset<SpriteAtlas>("ui/things");
    if (things_) things_->texture()->decodeAhead();
}

void LoadParamsScript::ParamsLoaded(const Bytes& reply) {
    // If the reply can't be applied, neither payments nor a scene are started.
    if (!applyLoginReply(reply)) return Tess::OH->ServerError(Localize::server_stranger, "the login reply");
    Tess::SN->InitPayments();
    logInfo("MainMenu");
    LoadFirstScene();
}

void LoadParamsScript::LoadFirstScene() {
    // Asked before the branches, so that the player is remembered even when the tutorial starts.
    const bool isNewHere = isNewAmongOthers();
    if (tutorialMark() < 0)
        startTutorial();
    else if (isNewHere || hasMissedOffer())
        letChooseCharacter();
    else
        world().load("MainMenu");
}

// Does what the end of the tutorial does, which each device shows only once.
void LoadParamsScript::letChooseCharacter() {
    // Marked before the request, so that closing the game meanwhile doesn't make hasMissedOffer
    // true again.
    settings().set("characterOffered", 1);
    EndGameStats nothing;
    nothing.inTutorial = true;
    Tess::GPS->EndRound(static_cast<int>(GameType::tutorial), nothing, {*this, [](const std::string&) {
                                                                            // This runs only once EndRound reports back, so the
                                                                            // menu doesn't open before the round is closed.
                                                                            Tess::GPS->playerCharacter = -1;
                                                                            world().load("MainMenu");
                                                                        }});
}

void LoadParamsScript::startTutorial() {
    Tess::OH->BeginLoading();
    // Offline mode must be on before createRoom is called below, as the tutorial is played alone.
    realtime().setOfflineMode(true);
    realtime().listeners.replace(*Tess::OH);
    RoomOptions options;
    options.maximum = 1;
    options.properties.set("m", MapId(0));
    options.lobbyKeys = {"m", "pw"};
    auto map = make<TempMap>();
    map->mapName = "Tutorial";
    map->GameType = GameType::tutorial;
    map->missionConfig.resize(32);
    // The lambda refers to the local options, so enterRoom has to call it before this method
    // returns.
    enterRoom(map, [&] { return realtime().createRoom("Tutorial", options); });
}

}
