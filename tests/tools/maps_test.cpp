#include "engine/navigation/NavigationMap.h"
#include "game/world/Side.h"
#include "game/world/cubePhysics.h"
#include "tools/builder/Recipe.h"
#include "tools/builder/map/checks.h"
#include "tools/builder/map/reach.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include <unistd.h>

namespace tess::builder {

namespace {

// A map from its source, with the project's own block kit.
struct Plan {
    explicit Plan(std::string text) : context{std::move(text), {}} {
        EXPECT_TRUE(document.load_buffer(context.source.data(), context.source.size()));
        Source source(".", "maps/test.map");
        kit.emplace(source, "blocks/kit");
        map.emplace(document.document_element(), context);
        plan.emplace(*map, *kit);
    }

    ElementContext context;
    pugi::xml_document document;
    std::optional<Kit> kit;
    std::optional<Element> map;
    std::optional<MapPlan> plan;
};

}

TEST(maps, partsAreTurnedAndMirrored) {
    Plan made(R"(<map size="32 16 32">
        <part name="step">
          <fill from="0 0 0" of="brick" shape="stairs" side="north"/>
          <fill from="2 0 1" of="red"/>
          <copy of="items/torch" at="1 0 0" turn="90"/>
        </part>
        <mirror at="16" swap="red blue"><place part="step" at="4 3 4" turn="90"/></mirror>
      </map>)");
    const CubeGrid& grid = made.plan->world.grid;
    EXPECT_EQ(grid.getdata(4, 3, 4), 38);     // high to the east now
    EXPECT_EQ(grid.getdata(27, 3, 4), 37);    // and in the mirror to the west
    EXPECT_EQ(grid.get(5, 3, 2), made.kit->cube("red"));
    EXPECT_EQ(grid.get(26, 3, 2), made.kit->cube("blue"));
    const auto& things = made.plan->things;
    ASSERT_EQ(things.size(), 2u);
    EXPECT_EQ(things[0].cell, Cell(4, 3, 3));
    EXPECT_EQ(things[0].yaw, 180);
    EXPECT_EQ(things[1].cell, Cell(27, 3, 3));
    EXPECT_EQ(std::remainder(things[1].yaw, 360.f), 180);
}

TEST(maps, mistakesTellTheirLine) {
    struct Case {
        const char* source;
        int line;
        const char* message;
    };
    const Case cases[] = {
        {"<map size='32 16 30'/>", 1, "a map is 16"},
        {"<map size='16 16 16'>\n<fill from='0 0 0' to='1 1' of='brick'/></map>", 2, "three whole numbers"},
        {"<map size='16 16 16'>\n\n<fill from='0 0 0' of='brik'/></map>", 3, "no cube \"brik\""},
        {"<map size='16 16 16'>\n<fill from='0 0 0' off='brick'/></map>", 2, "no \"off\""},
        {"<map size='16 16 16'>\n<dome/></map>", 2, "<dome>"},
        {"<map size='16 16 16'>\n<copy of='items/torch'/></map>", 2, "on which cell"},
        {"<map size='16 16 16'>\n<copy of='items/torch' at='3 3 3'/>\n<copy of='items/torch' at='3 3 3'/></map>", 3,
         "same cell"},
        {"<map\nsize='16 16 16' types='shooter'/>", 1, "tag Respawn"},
        {"<map size='16 16 16'>\n<fill from='0 0 0' to='3 0 0' of='brick' shape='stairs' side='west'/></map>", 1,
         "a hole between"},
        {"<map size='16 16 16'>\n<fill from='0 0 0' of='brick' shape='stairs' side='west'/>\n"
         "<fill from='1 0 0' of='stone' shape='stairs' side='west'/></map>",
         1, "a hole between"}};
    for (const Case& test : cases) {
        try {
            Plan made(test.source);
            checkCubes(*made.plan, *made.map);
            checkThings(*made.plan, *made.map);
            ADD_FAILURE() << test.source;
        } catch (const Mistake& mistake) {
            EXPECT_EQ(mistake.line, test.line) << test.source;
            EXPECT_NE(std::string(mistake.what()).find(test.message), std::string::npos) << mistake.what();
        }
    }
}

TEST(maps, findsShapesThatLeaveHoles) {
    auto holes = [](int shape) {
        std::vector<int> sides;
        for (int side = 0; side < Side::count; ++side) {
            if (leavesHole(shape, side)) sides.push_back(side);
        }
        return sides;
    };
    using Sides = std::vector<int>;
    EXPECT_EQ(holes(2), Sides{});                               // slab
    EXPECT_EQ(holes(4), Sides{});                               // slope
    EXPECT_EQ(holes(12), Sides{Side::back});                    // wall
    EXPECT_EQ(holes(24), (Sides{Side::bottom, Side::back}));    // low ramp
    EXPECT_EQ(holes(32), (Sides{Side::back, Side::left}));      // wedge
    EXPECT_EQ(holes(40), (Sides{Side::top, Side::back}));       // hanging stairs
}

TEST(maps, waysLeadOverGapsByLinksAndAroundLockers) {
    namespace fs = std::filesystem;
    const fs::path project = fs::temp_directory_path() / ("tessora-maps-" + std::to_string(getpid()));
    fs::create_directories(project / "content/maps");
    for (const char* folder : {"blocks", "items"})
        fs::create_directory_symlink(fs::absolute("content") / folder, project / "content" / folder);
    std::ofstream(project / "content/jump.xml")
        << "<object><object name='way' position='0 0.5 0'><NavigationLink from='0 -0.5 0' to='0 -0.5 6'/></object></object>";
    auto build = [&](const char* thing) {
        std::ofstream(project / "content/maps/gap.map")
            << "<map size='32 16 16'>\n<fill from='0 0 0' to='31 3 15' of='brick'/>"
            << "<fill from='14 0 0' to='17 3 15' of='air'/>\n"
            << thing << "</map>";
        Source source(project, "maps/gap.map");
        Recipe::find("map")(source);
        return NavigationMap(source.results().at("maps/gap/ways.navigation")).path({8, 3.5f, 8}, {24, 3.5f, 8}).size();
    };
    EXPECT_EQ(build(""), 0u);
    const size_t straight = build("<copy of='jump' at='13 4 8' turn='90'/>");
    EXPECT_GT(straight, 2u);
    EXPECT_GT(build("<copy of='jump' at='13 4 8' turn='90'/><copy of='items/locker' at='10 4 8'/>"), straight);
    try {
        build("<copy of='jump' at='5 9 8'/>");
        ADD_FAILURE() << "its link hangs in the air";
    } catch (const Mistake& mistake) {
        EXPECT_EQ(mistake.line, 3);
    }
    fs::remove_all(project);
}

// A plain of grass with the top of its cubes at 4.5 and a high wall around it, and something in it.
TEST(maps, NobodyIsCaughtAndNobodyLeavesTheWorld) {
    const std::string pit = "<fill from='14 1 14' to='19 4 19' of='air'/>", ladder = "<copy of='items/ladder' at='14 ";
    auto pool = [](const char* matter, int top) {
        return "<fill from='14 1 14' to='19 4 19' of='air'/><fill from='14 1 14' to='19 " + std::to_string(top) +
               " 19' of='" + matter + "'/>";
    };
    auto room = [](const char* button) {
        return std::string("<room from='12 4 12' to='20 9 20' walls='brick' roof='brick'/><fill from='12 5 15' to='12 7 17' "
                           "of='air'/>"
                           "<copy of='items/sliding_door' name='Door' at='12 5 15' to='12 7 17' cubes='steel' into='north'/>"
                           "<copy of='items/button' at='") +
               button + "'><object name='wire'><WireScript targetType='AA' targetObj='#Door'/></object></copy>";
    };
    struct Case {
        std::string things;
        const char* mistake = nullptr;
    };
    const Case cases[] = {
        {""},
        {pit, "nobody gets away from 14 1 14"},
        {"<fill from='14 4 14' to='19 4 19' of='air'/>"},    // one cube deep
        {pit + "<ramp from='14 1 14' to='17 4 15' of='brick' up='west' by='stairs'/>"},
        {pit + ladder + "1 14'/>" + ladder + "2 14'/>" + ladder + "3 14'/>" + ladder + "4 14'/>"},
        {pit + "<copy of='items/elevator' at='14 1 14' to='14 5 14'/>"},
        {pool("water", 3)},
        {pool("water", 2), "nobody gets away"},
        {pool("lava", 4)},
        {pool("lava", 2), "nobody gets away"},
        {room("14 6 19")},    // inside
        {room("10 6 19"), "it needs a switch"},
        {"<fill from='1 5 14' to='4 5 14' of='brick'/><fill from='1 6 14' to='3 6 14' of='brick'/><fill from='1 7 14' to='2 "
         "7 14' of='brick'/>"
         "<fill from='0 8 14' to='1 8 14' of='brick'/><fill from='0 9 14' to='0 30 14' of='air'/>",
         "rim of the world at 0 9 14"},
        {"\n<copy of='items/locker' at='14 5 14'/>"},
        {"\n<copy of='items/locker' at='14 5 14'/><fill from='14 5 15' to='14 6 15' of='brick'/>", "no room"},
        {"\n<copy of='network/Vehicle_Turret' at='14 5 14'/>"},
        {"\n<copy of='network/Vehicle_Turret' at='14 5 14'/><fill from='11 5 11' to='17 7 17' of='brick'/><fill from='14 5 "
         "14' to='14 7 14' of='air'/>",
         "no room"},
        {"\n<object tag='Respawn' at='14 5 14'/><fill from='14 6 14' of='brick'/>", "no room"},
        {"\n<object tag='Respawn' at='14 5 14'/><fill from='12 0 12' to='16 4 16' of='air'/>", "no room"},
    };
    for (const Case& test : cases) {
        Plan made(
            "<map size='32 32 32'><fill from='0 0 0' to='31 4 31' of='grass'/><fill from='0 5 0' to='31 30 31' of='brick'/>"
            "<fill from='1 5 1' to='30 30 30' of='air'/><object tag='Respawn' at='25 5 25'/>" +
            test.things + "</map>");
        made.plan->types = {GameType::shooter};
        std::vector<ItemPhys> items;
        for (const MapPlan::Thing& thing : made.plan->things) {
            if (thing.item) items.push_back({thing.cell, thing.item->phys});
        }
        Source source(".", "maps/test.map");
        std::string mistake;
        try {
            checkReach(source, *made.plan, *made.map, *bakePhysics(made.plan->world, items));
        } catch (const Mistake& found) {
            mistake = found.what();
        }
        EXPECT_EQ(mistake.empty(), !test.mistake) << test.things << "\n" << mistake;
        if (test.mistake) EXPECT_NE(mistake.find(test.mistake), std::string::npos) << test.things << "\n" << mistake;
    }
}

}
