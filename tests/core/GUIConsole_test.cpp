#include "engine/base/Settings.h"
#include "engine/input/feed.h"
#include "game/core/GUIConsole.h"
#include "game/core/TUI.h"
#include "tests/scene/SceneTest.h"

using namespace tess;

namespace {

class Cook : public Component {
    COMPONENT(Cook, Component)

public:
    List<std::string> ordered;
    void CMD_cook(const List<std::string>& words) { ordered = words; }
};
void Cook::describe(Describe<Cook>& cook) { cook.method("CMD_cook", &Cook::CMD_cook); }

class GUIConsoleTest : public SceneTest {
protected:
    GUIConsole& console = object("Console").add<GUIConsole>();
};

}

TEST_F(GUIConsoleTest, RunsItsOwnCommandsAndThoseOfTheScene) {
    Cook& cook = object("Cook").add<Cook>();
    console.Execute("set volume 2");
    console.Execute("set ratio 2.5");
    console.Execute("set name Bob");
    EXPECT_EQ(settings().getInt("volume"), 2);
    EXPECT_EQ(settings().getFloat("ratio"), 2.5f);
    EXPECT_EQ(settings().getText("name"), "Bob");
    console.Execute("cook two eggs");
    EXPECT_EQ(cook.ordered, (List<std::string>{"cook", "two", "eggs"}));
    console.Execute("cook");
    EXPECT_EQ(cook.ordered.size(), 1u);

    console.entries.clear();
    console.Execute("get name");
    console.Execute("get");    // too few words: an error in the log, nothing else
    ASSERT_EQ(console.entries.size(), 4u);
    EXPECT_EQ(console.entries[0].message, "> get name");
    EXPECT_EQ(console.entries[1].message, "name = Bob");
    EXPECT_EQ(console.entries[3].type, LogKind::exception);
    console.Clear();
    EXPECT_EQ(console.entries.size(), 1u);
}

// A click in a slow frame begins and ends between two updates.
TEST_F(GUIConsoleTest, TwoClicksAreNoSwipe) {
    input::feed::reset();
    input::feed::screenSize({1000, 500});
    auto move = [](float y) { input::feed::mouseMoved({500, y}, {0, 0}); };
    auto press = [](bool down) { input::feed::key(Key::Mouse0, down); };
    auto update = [&] {
        input::feed::beginFrame();
        frame();
    };
    for (float y : {450.f, 100.f}) {
        move(y), press(true), press(false);
        update();
        EXPECT_FALSE(console.show);
    }
    move(450), press(true);
    update();
    move(100), press(false);
    update();
    EXPECT_TRUE(console.show) << "one swipe over two frames";
    input::feed::reset();
}

TEST(GUIConsole, ASwipeFromTheUpperEdgeOpensIt) {
    using Swipe = GUIConsole::Swipe;
    Vector2 screen{1000, 500};
    EXPECT_EQ(GUIConsole::swipeOf({500, 450}, {500, 125}, screen), Swipe::open);
    EXPECT_EQ(GUIConsole::swipeOf({500, 350}, {500, 25}, screen), Swipe::none) << "began too low";
    EXPECT_EQ(GUIConsole::swipeOf({500, 450}, {700, 125}, screen), Swipe::none) << "went right";
    EXPECT_EQ(GUIConsole::swipeOf({500, 100}, {450, 250}, screen), Swipe::close);
    EXPECT_EQ(TUI::referenceSize({1920, 1080}), Vector2(1067, 600));
    EXPECT_EQ(TUI::referenceSize({1024, 768}), Vector2(1000, 750));
}
