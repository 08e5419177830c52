/*
 * Shows who is in the room and lets the master start the battle. onPlay() does not load the level
 * itself: it writes the map into the room's property "m", and roomChanged() starts the level when
 * that change arrives. The object listens to the network from created() to destroyed().
 */
#include "game/ui/PrivateRoomMenu.h"

#include "engine/base/Random.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/ObjectsHolderScript.h"
#include "game/core/Tess.h"
#include "game/net/RoomsInfo.h"

namespace tess {

void PrivateRoomMenu::describe(Describe<PrivateRoomMenu>& menu) {
    menu.field("players", &PrivateRoomMenu::players)
        .field("startButton", &PrivateRoomMenu::startButton)
        .method("onPlay", &PrivateRoomMenu::onPlay)
        .method("onBack", &PrivateRoomMenu::onBack);
}

void PrivateRoomMenu::created() { realtime().listeners.add(*this); }
void PrivateRoomMenu::destroyed() { realtime().listeners.remove(*this); }

void PrivateRoomMenu::start() {
    if (Ref<NetworkRoom> room = realtime().room()) {
        // The type and map of the battle are read from the room's name.
        RoomsInfo info = readRoom({room->name(), 0, 0, {}});
        gameType_ = info.type();
        map_ = info.roomType;
    }
    Tess::OH->EndLoading();
}

void PrivateRoomMenu::update() {
    std::string names;
    for (const Ref<NetworkPlayer>& player : realtime().players())
        names += (names.empty() ? "" : "\n") + player->properties["@name"].as<std::string>("?");
    players->setText(names);
    // Checked in each frame, so the button follows when another player becomes master.
    if (startButton) startButton->setActive(realtime().player().isMaster());
}

void PrivateRoomMenu::onPlay() {
    if (!realtime().player().isMaster()) return;
    MapId map = map_;
    // Only for `hide` does the map from the room's name count. Other types draw one from the maps
    // that support them, and without such a map nothing starts.
    if (gameType_ != GameType::hide) {
        auto maps = Tess::OH->mapTable.supporting(gameType_);
        if (maps.empty()) return;
        map = maps[randomInt(0, static_cast<int>(maps.size()))]->Id;
    }
    realtime().room()->set({{"m", map}});
}

void PrivateRoomMenu::roomChanged(const Table& changes) {
    if (changes.contains("m")) Tess::OH->StartGameLevel();
}

void PrivateRoomMenu::onBack() {
    realtime().leaveRoom();
    world().load("MainMenu");
}

}
