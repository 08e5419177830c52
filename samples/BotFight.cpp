/*
 * Runs an offline room in which the local player only watches. start() sets the game type and
 * opens the room; after that update() does nothing until the battle is in its game phase, then
 * fills up the bots and revives the dead. The list of fighters is gathered anew at each use, so
 * followed is a place in that list and not a fixed bot.
 */
#include "samples/BotFight.h"

#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"

namespace tess::samples {

void BotFight::describe(Describe<BotFight>& fight) {
    fight.field("gameType", &BotFight::gameType)
        .field("bots", &BotFight::bots)
        .field("followed", &BotFight::followed)
        .field("cameraDistance", &BotFight::cameraDistance);
}

void BotFight::created() { get<Camera>()->setEnabled(false); }

void BotFight::start() {
    Tess::OH->tempMap = make<TempMap>();
    Tess::OH->tempMap->GameType = gameType;
    Realtime& network = realtime();
    network.player().nickname = "watcher";
    network.setOfflineMode(true);
    RoomOptions room;
    // Reads the nickname back, so it has to be set before this.
    room.properties.set("spectator", network.player().nickname);
    network.createRoom("bots", room);
    world().add("HUDMob");
}

std::vector<Ref<PlayerScript>> BotFight::fighters() const {
    std::vector<Ref<PlayerScript>> found = world().all<PlayerScript>();
    std::erase_if(found, [](const Ref<PlayerScript>& avatar) { return !avatar->bot; });
    return found;
}

void BotFight::update() {
    if (!Tess::BCS || Tess::BCS->gameProcess != Battle::GameProcess::game) return;
    const std::vector<Ref<PlayerScript>> all = fighters();
    for (const Ref<PlayerScript>& bot : all) {
        if (!rules().traits().hasZombies && bot->dead && bot->nextRespawnTime < gameTime()) bot->Respawn();
    }
    // One birth per 0.3 seconds at most, so ten bots need about three seconds.
    if (static_cast<int>(all.size()) < bots && nextBirth_ < gameTime()) {
        Tess::BCS->object().send("SpawnBot", 1);
        nextBirth_ = gameTime() + 0.3f;
    }
    // With three bots the number goes -1, 0, 1, 2 and back to -1, which follows nobody.
    if (input::pressed(Key::N)) followed = followed + 1 < static_cast<int>(all.size()) ? followed + 1 : -1;
}

// Over its right shoulder, in front of what is in the way.
void BotFight::lateUpdate() {
    const std::vector<Ref<PlayerScript>> all = fighters();
    const bool follows = followed >= 0 && followed < static_cast<int>(all.size());
    // This camera is on only while the number fits a bot; it goes off by itself when the list gets
    // too short.
    get<Camera>()->setEnabled(follows);
    if (!follows) return;
    const PlayerScript& bot = *all[static_cast<size_t>(followed)];
    const Quaternion look = rotationFromAngles({-bot.rotationY + 8, bot.rotationX, 0});
    const Vector3 eyes = bot.transform().position() + up * 1.7f, back = look * Vector3(0.12f, 0, -1);
    auto wall = physics::raycast(eyes, back, cameraDistance, GameLayerMask::solid);
    // Stops 0.2 short of the wall, or of the full distance when the ray meets nothing.
    transform().setPose(eyes + back * ((wall ? wall->distance : cameraDistance) - 0.2f), look);
}

}
