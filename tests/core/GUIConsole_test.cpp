#include "engine/base/Settings.h"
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
