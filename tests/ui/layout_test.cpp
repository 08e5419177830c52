/*
 * Checks where things end up: first the pure calculations for the screen's units and for rows,
 * columns and cells, then real widgets over several frames. Changes to texts, sizes or children
 * show in the positions after a frame, so the tests change something, call frame() and compare.
 * The last test has no expected layout: it mixes random changes with frames and clicks to see that
 * the scene survives them.
 */
#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/SpringPanel.h"
#include "tests/ui/UiTest.h"

#include <random>

using namespace tess;

using LayoutTest = UiTest;

TEST(Screen, HoldsAThousandBySixHundredUnitsInItsOwnShape) {
    // The scale is the smaller of width / 1000 and height / 600, so both always fit. Here it is
    // min(1.92, 1.8) = 1.8, which gives 1067 by 600; for 1024 by 768 the width decides and the
    // height grows to 750.
    EXPECT_EQ(unitsOf({1920, 1080}), Vector2(1067, 600));
    EXPECT_EQ(unitsOf({1024, 768}), Vector2(1000, 750));
    EXPECT_EQ(unitsOf({2340, 1080}), Vector2(1300, 600));
}

TEST(Arrange, GivesEachItemItsPlace) {
    struct Case {
        const char* what;
        GridRules rules;
        std::vector<GridItem> items;
        Vector2 room;
        std::string places;
    };
    // The text has a width of its own but fills the line in a column and may shrink in a row. A
    // share makes it take what is left over in a row, too.
    const GridItem icon{.size = {20, 20}}, text{.size = {60, 10}, .fillsWidth = true, .yields = true},
        growing{.size = {60, 10}, .fillsWidth = true, .yields = true, .share = 1};
    // Places are written as x,y and size, with y counted downwards from the upper left corner. In
    // the second case the growing text gets 200 - 20 - 5 = 175. In the column, padding leaves 100
    // - 2 * 10 = 80 for the text, and its y is 10 + 20 + 5 = 35.
    const Case cases[] = {
        {"a row stands in the middle of its height", {.gap = 5}, {icon, text}, {200, 30}, "0,5 20x20 | 25,10 60x10 | "},
        {"what grows takes the rest", {.gap = 5}, {growing, icon}, {200, 20}, "0,5 175x10 | 180,0 20x20 | "},
        {"those that grow are equal", {}, {growing, growing}, {200, 10}, "0,0 100x10 | 100,0 100x10 | "},
        {"texts yield, pictures don't", {}, {icon, text}, {50, 20}, "0,0 20x20 | 20,0 30x20 | "},
        {"a column is as wide as its room",
         {.columns = 1, .gap = 5, .padding = 10},
         {icon, text},
         {100, anyLength},
         "10,10 20x20 | 10,35 80x10 | "},
        {"lines to the right", {.align = Align::right}, {icon, icon}, {100, 20}, "60,0 20x20 | 80,0 20x20 | "},
        {"cells",
         {.columns = 2, .cell = {30, 30}},
         {icon, icon, icon},
         {100, 100},
         "5,5 20x20 | 35,5 20x20 | 5,35 20x20 | "},
    };
    for (const Case& test : cases) {
        // A text that is half as wide is twice as high.
        GridLayout layout = arrange(test.rules, test.items, test.room, [&](size_t item, float width) {
            return test.items[item].size.x > width ? 2 * test.items[item].size.y : test.items[item].size.y;
        });
        std::string places;
        for (const Rect& place : layout.places) {
            char text[64];
            std::snprintf(text, sizeof text, "%g,%g %gx%g | ", place.x, place.y, place.width, place.height);
            places += text;
        }
        EXPECT_EQ(places, test.places) << test.what;
    }
}

TEST_F(LayoutTest, WhatStandsBelowAGrowingTextMakesRoomForIt) {
    Object& column = widget(screen, {0, 0}, {100, 300}).object();
    column.add<Grid>().setColumns(1);
    Label& text = column.addChild("text").add<Label>();
    text.setText("one");
    Widget& below = column.addChild("below").add<Sprite>();
    below.setSize({20, 20});
    frame();
    float before = below.transform().localPosition().y;
    text.setText("one two three four five six seven eight nine ten");
    frame();
    EXPECT_EQ(text.width(), 100);
    EXPECT_GT(text.height(), 50);
    // With y pointing up, the widget sinks by exactly what the text has gained over one line.
    EXPECT_NEAR(below.transform().localPosition().y, before - (text.height() - measure("one", text.format()).y), 0.1f);
}

TEST_F(LayoutTest, MarginsFollowTheScreenAndKeepWhatCodeHasMoved) {
    Widget& corner = screen.addChild("corner").add<Widget>();
    corner.setSize({100, 40});
    // The margins are left, right, top and bottom, and an empty one leaves that side free. With 10
    // on the right and 20 at the top, the middle is at 500 - 10 - 50 = 440 and 300 - 20 - 20 =
    // 260.
    corner.setMargins({}, 10, 20, {});
    frame();
    EXPECT_EQ(Vector2(corner.transform().localPosition()), Vector2(440, 260));
    // Ten units to the left of where the margins put it. On the wider screen they would give 1000
    // - 10 - 50 = 940, and the offset is kept, so 930 is expected.
    corner.transform().setLocalPosition({430, 260, 0});
    int resized = 0;
    UiRoot::resized().add([&] { ++resized; });
    device.setSize({2000, 600});
    frame();
    EXPECT_EQ(Vector2(corner.transform().localPosition()), Vector2(930, 260));
    EXPECT_EQ(resized, 1);
    // The event is static and the listener holds a reference to a local variable, so it must not
    // outlive this test.
    UiRoot::resized().clear();
}

TEST_F(LayoutTest, AnUnchangedPanelKeepsWhatItDrew) {
    Label& label = screen.addChild("label").add<Label>();
    label.setText("1");
    frame();
    Ref<Panel> panel = label.panel();
    uint64_t changes = panel->changes();
    // Setting values that a label already has must not count as a change, or the panel would be
    // rebuilt for nothing. The new text further down costs exactly one rebuild.
    label.setText("1");
    label.setDepth(0);
    label.setFontSize(15);
    frame();
    EXPECT_EQ(panel->changes(), changes);
    label.setText("2");
    frame();
    EXPECT_EQ(panel->changes(), changes + 1);
}

TEST_F(LayoutTest, AListKeepsItsPlaceWhenRowsComeAndEndsWhereItsContentsEnd) {
    Object& list = widget(screen, {0, 0}, {200, 100}).object();
    list.add<Grid>().setColumns(1);
    ScrollView& view = list.add<ScrollView>();
    auto add = [&](int rows) {
        for (int i = 0; i < rows; ++i) list.addChild("row").add<Widget>().setSize({200, 50});
    };
    add(10);
    frame();
    EXPECT_EQ(view.place(), Vector2(0));
    // Scrolled away from the start, the list must not jump when its contents grow from 500 to 1000
    // units.
    view.moveBy({0, 120});
    add(10);
    frame();
    EXPECT_EQ(list.transform().localPosition().y, 120);
    view.setPlace({0, 1});
    // The end is 1000 units of rows less the 100 that can be seen.
    EXPECT_EQ(list.transform().localPosition().y, 900);
    while (list.children().size() > 3) {
        // Switched off first, so that the row no longer counts in the layout. Three rows remain,
        // 150 units high, and the view has to come back from 900 to 150 - 100 = 50.
        list.child(3).setActive(false);
        destroy(list.child(3));
        frame();
    }
    frame();
    EXPECT_EQ(list.transform().localPosition().y, 50);

    SpringPanel::begin(list, {0, 7, 0}, 8);
    // Enough frames for the spring to come to rest. It has to land exactly on its target, not just
    // near it, and take the clip along.
    for (int i = 0; i < 100; ++i) frame();
    EXPECT_EQ(list.transform().localPosition(), Vector3(0, 7, 0));
    EXPECT_EQ(list.get<Panel>()->clipOffset(), Vector2(0, -7));
}

TEST_F(LayoutTest, APictureThatComesLaterTakesItsPlaceInARow) {
    Object& row = widget(screen, {0, 0}, {300, 50}).object();
    row.add<Grid>();
    Sprite& picture = row.addChild("picture").add<Sprite>();
    // The picture has an atlas but no sprite name yet, so its size of 20 by 20 can come only from
    // the entry that setSprite finds later.
    picture.setAtlas(
        make<SpriteAtlas>(nullptr, std::unordered_map<Name, SpriteAtlas::Entry>{{"crown", {{0, 0, 1, 1}, {20, 20}, {}}}}));
    row.addChild("text").add<Label>().setText("text");
    frame();
    picture.setSprite("crown");
    frame();
    EXPECT_EQ(picture.size(), Vector2(20));
}

// Parts of a screen come, go and move in every order, with the pointer on them.
TEST_F(LayoutTest, AScreenOutlivesWhateverHappensToItsParts) {
    // A fixed seed, so that a failure comes back at the same step.
    std::minstd_rand random(7);
    auto pick = [&](size_t count) { return random() % count; };
    std::vector<Ref<Object>> parts{screen};
    for (int step = 0; step < 4000; ++step) {
        // Destroying a part takes those below it along, and their handles become empty. They are
        // dropped before the next pick; the screen is never destroyed, so the list can't run
        // empty.
        std::erase_if(parts, [](const Ref<Object>& part) { return !part; });
        Ref<Object> part = parts[pick(parts.size())], other = parts[pick(parts.size())];
        const bool isRoot = part == screen;
        switch (pick(14)) {
        case 0:
        case 1: parts.push_back(widget<Sprite>(*part, {float(pick(400)) - 200, 0}, {50, 50}).object()); break;
        case 2: parts.push_back(widget<Label>(*part, {0, 0}, {50, 20}).object()); break;
        case 3: part->add<Panel>(); break;
        case 4: part->add<Grid>().setColumns(static_cast<int>(pick(4))); break;
        case 5: part->add<ScrollView>(); break;
        case 6: part->add<Button>(); break;
        case 7: part->setActive(isRoot || !part->isSwitchedOn()); break;
        case 8:
            // Moving a part under one of its own descendants would close the tree into a ring.
            if (!isRoot && !other->isBelow(*part)) part->setParent(other.get());
            break;
        case 9:
            if (!isRoot) destroy(*part);
            break;
        case 10:
            if (!isRoot && !part->components().empty()) destroy(*part->components().back());
            break;
        case 11:
            if (!isRoot && !part->components().empty()) part->components().front()->setEnabled(pick(2));
            break;
        case 12:
            if (Ref<Label> label = part->get<Label>()) label->setText(std::string(pick(30), 'x'));
            break;
        case 13: click({float(pick(1000)) - 500, float(pick(600)) - 300}); break;
        }
        // Only about every third step gets a frame, so that several changes pile up before the
        // layout sees them.
        if (pick(3) == 0) frame();
    }
    // Case 7 keeps the root switched on. The real test is to get here at all.
    EXPECT_TRUE(screen.isActive());
}
