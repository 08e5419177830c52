/*
 * Runs the samples/bots scene inside the test process, without drawing, and advances it by calling
 * app.frame in steps of a thirtieth of a second. All limits are measured in gameTime, not by the
 * clock on the wall. One test watches a whole crowd for bots that leave the world or get stuck and
 * for places nobody reaches; the other puts a single bot on crates and waits for it to get away.
 */
#include "engine/app/App.h"
#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/spawnPlaces.h"
#include "samples/BotFight.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <map>

using namespace tess;

namespace {

App::Options game(const std::string& scene) {
    App::Options options;
    options.content = std::string(TESSORA_BINARIES) + "/content";
    options.settings = (std::filesystem::temp_directory_path() / "tessora-bots").string();
    options.scene = scene;
    options.offscreen = true;
    return options;
}

// Where a bot stood when it was last seen to go on.
struct Watched {
    Vector3 place{0};
    float since = 0;
};

}

TEST(BotsLong, TenFightForTenMinutesAllOverTheYard) {
    constexpr float frame = 1 / 30.f, minutes = 10, longestStand = 5;
    setLogEcho(LogEcho::nothing);
    App app(game("samples/bots"));
    app.setDrawing(false);
    auto fight = [] { return world().first<samples::BotFight>(); };
    while (!Tess::BCS || Tess::BCS->gameProcess != Battle::GameProcess::game) app.frame(frame);

    std::vector<Vector3> unvisited = allSpawnPlaces();
    // An empty list would let the search for unvisited places succeed without any bot moving.
    ASSERT_GT(unvisited.size(), 10u);
    std::map<PlayerScript*, Watched> watched;
    // They choose their ways by chance, so a corner of the map may have to wait.
    for (const float end = gameTime() + minutes * 60;
         gameTime() < end || (!unvisited.empty() && gameTime() < end + minutes * 60);) {
        app.frame(frame);
        for (const Ref<PlayerScript>& bot : fight()->fighters()) {
            const Vector3 place = bot->transform().position();
            EXPECT_GT(place.y, 0) << "it has left the world";
            // A bot seen for the first time gets an entry at the origin with time 0, which the
            // next line replaces as soon as he is more than 0.8 away from there.
            Watched& last = watched[bot.get()];
            // The distance is taken from the last stored place, not from the last frame. A bot at
            // speed 3 moves 0.1 per frame, and only after some eight frames does it count as going
            // on. The dead may lie still.
            if (bot->dead || glm::distance(place, last.place) > 0.8f) last = {place, gameTime()};
            if (gameTime() - last.since > longestStand) {
                ADD_FAILURE() << bot->playerName << " stands at " << place.x << ' ' << place.y << ' ' << place.z;
                // Starting the time anew reports a stuck bot once per five seconds instead of in
                // every frame.
                last.since = gameTime();
            }
            if (!bot->dead) std::erase_if(unvisited, [&](Vector3 goal) { return glm::distance(goal, place) < 2; });
        }
    }
    for (Vector3 place : unvisited) ADD_FAILURE() << "nobody came to " << place.x << ' ' << place.y << ' ' << place.z;
    EXPECT_GT(fight()->fighters().size(), 9u);
}

TEST(Bots, OneOnACrateGetsOffIt) {
    constexpr float frame = 1 / 30.f, longest = 10, away = 2;
    setLogEcho(LogEcho::nothing);
    App app(game("samples/bots"));
    app.setDrawing(false);
    const Ref<samples::BotFight> fight = world().first<samples::BotFight>();
    fight->bots = 1;
    while (fight->fighters().empty()) app.frame(frame);
    const Ref<PlayerScript> bot = fight->fighters().front();
    for (const Vector3 crate : {Vector3(72.5f, 9.5f, 35.3f), Vector3(84.4f, 9.45f, 16.3f), Vector3(64.6f, 9.5f, 38.4f)}) {
        bot->transform().setPosition(crate);
        float distance = 0;
        for (const float end = gameTime() + longest; gameTime() < end && distance < away;) {
            // Only the distance counts as getting away, so a death and a return elsewhere must not
            // happen meanwhile.
            bot->health = bot->maxHealth;
            app.frame(frame);
            distance = glm::distance(bot->transform().position(), crate);
        }
        EXPECT_GE(distance, away) << "from " << crate.x << ' ' << crate.y << ' ' << crate.z;
    }
}
