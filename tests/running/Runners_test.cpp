/*
 * Fills a bot battle with runners that press random keys and fails wherever one of them stays
 * caught or drops below the ground, once for each of five maps. The test steps the game by hand
 * without drawing, first until the battle is on, then for six minutes of game time. Each fighter
 * gets a RestlessMind, which writes its Controls, while the test follows the positions from
 * outside.
 */
#include "engine/app/App.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/mapobjects/NewDoorScript.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/weapons/Mind.h"
#include "game/world/ItemPropsScript.h"
#include "samples/BotFight.h"
#include "samples/MapVisit.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <map>

using namespace tess;

namespace {

// Runs anywhere and jumps, crouches and uses doors at random.
class RestlessMind : public Mind {
    COMPONENT(RestlessMind, Mind)

public:
    void think(Controls& controls) override {
        // The choices are drawn anew after 0.2 to 1 seconds and kept in the fields, because the
        // controls are written again at each call. The turn and the use of a door belong to the
        // call that draws.
        if (gameTime() > next_) {
            next_ = gameTime() + randomFloat(0.2f, 1);
            controls.turn.x = randomFloat(-180, 180);
            jumps_ = randomInt(0, 3) > 0;
            crouches_ = randomInt(0, 8) == 0;
            sprints_ = randomInt(0, 2) == 0;
            useDoor();
        }
        controls.forward = true;
        controls.stick = {0, 1};
        controls.jump = jumps_;
        controls.down = crouches_;
        controls.sprint = sprints_;
    }

private:
    void useDoor() {
        const Ref<PlayerScript> avatar = get<PlayerScript>();
        // The ray starts above the avatar's position and reaches three units. Without a hit, or
        // when ItemPropsScript isn't found from the object that was hit, item is null and nothing
        // is sent.
        const auto ahead = physics::raycast(transform().position() + up, transform().forward(), 3, GameLayerMask::items);
        const Ref<ItemPropsScript> item = ahead ? ahead->collider->object().getInParents<ItemPropsScript>() : nullptr;
        if (item && item->canActivate) item->object().send("Activate", Ref<Pawn>(*avatar));
    }

    float next_ = 0;
    bool jumps_ = false, crouches_ = false, sprints_ = false;
};
void RestlessMind::describe(Describe<RestlessMind>&) {}

class RunnersLong : public testing::TestWithParam<const char*> {};

}

// Ten runners for six minutes make an hour on each map.
TEST_P(RunnersLong, NobodyIsCaught) {
    constexpr float frame = 1 / 30.f, minutes = 6, nearby = 3;
    constexpr float longestStay = 40;    // seconds; random keys alone can keep a runner in a corner for half of it
    setLogEcho(LogEcho::nothing);
    App::Options options;
    options.content = std::string(TESSORA_BINARIES) + "/content";
    options.settings = (std::filesystem::temp_directory_path() / "tessora-runners").string();
    options.scene = "samples/bots";
    options.offscreen = true;
    App app(options);
    app.setDrawing(false);
    world().first<samples::MapVisit>()->map = GetParam();
    while (!Tess::BCS || Tess::BCS->gameProcess != Battle::GameProcess::game) app.frame(frame);
    for (const Ref<NewDoorScript>& gate : world().all<NewDoorScript>()) {
        if (gate->health < 0) gate->object().setActive(false);    // as in missions
    }

    struct Watched {
        Vector3 place{0};
        float since = 0;
    };
    std::map<PlayerScript*, Watched> watched;
    for (const float end = gameTime() + minutes * 60; gameTime() < end;) {
        app.frame(frame);
        for (const Ref<PlayerScript>& runner : world().first<samples::BotFight>()->fighters()) {
            if (!runner->get<RestlessMind>()) runner->mind = runner->object().add<RestlessMind>();
            const Vector3 place = runner->transform().position();
            EXPECT_GT(place.y, 0) << "an avatar has left the world";
            Watched& last = watched[runner.get()];
            // The distance is taken from the place where the clock last started, not from the last
            // frame, so running in a small circle counts as being caught. From x = 10 a move to
            // 12.9 keeps the clock going, and 13.1 starts it anew. A dead runner starts it anew in
            // each frame.
            if (runner->dead || glm::distance(place, last.place) > nearby) last = {place, gameTime()};
            if (gameTime() - last.since <= longestStay) continue;
            ADD_FAILURE() << "caught at " << place.x << ' ' << place.y << ' ' << place.z;
            // Without this a caught runner would be reported in each further frame. One who stops
            // at second 100 is reported after 140 and again after 180.
            last.since = gameTime();
        }
    }
    EXPECT_GT(watched.size(), 9u);
}

INSTANTIATE_TEST_SUITE_P(Maps, RunnersLong, testing::Values("Yard", "Ruins", "Subway", "Depot", "Hospital"));
