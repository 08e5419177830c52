#include "engine/app/App.h"
#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "game/rules/openTurn.h"
#include "samples/MapVisit.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace tess;

// An avatar turns away from a wall before it when its life begins, so it may look away from the battle.
TEST(Places, OfTheBasesAndTheOldStationLookIntoTheOpen) {
    setLogEcho(LogEcho::nothing);
    App::Options options;
    options.content = std::string(TESSORA_BINARIES) + "/content";
    options.settings = (std::filesystem::temp_directory_path() / "tessora-places").string();
    options.scene = "samples/map";
    options.offscreen = true;
    for (const auto& [map, tag] : {std::pair("Yard", "RespawnRed"), {"Yard", "RespawnBlue"}, {"Subway", "Respawn"}}) {
        App app(options);
        app.setDrawing(false);
        world().first<samples::MapVisit>()->map = map;
        while (world().tagged(tag).empty()) app.frame(1 / 30.f);
        app.frame(1 / 30.f);
        for (const Ref<Object>& place : world().tagged(tag)) {
            const Transform& stand = place->transform();
            const Vector3 feet = stand.position(), seen = openTurn(feet, stand.rotation()) * forward;
            EXPECT_GT(glm::dot(seen, stand.forward()), 0.99f) << map << ' ' << feet.x << ' ' << feet.y << ' ' << feet.z;
        }
    }
}
