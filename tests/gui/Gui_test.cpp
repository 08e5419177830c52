/*
 * Plays the user of an immediate GUI: input is fed in, the handlers run for one pass, and the
 * tests look at the results of the controls and at the vertices. Controls are drawn anew in each
 * pass and report a click as a return value, so tests collect it in variables that their lambdas
 * capture. Input counts y from the lower edge, controls from the upper one, hence the many 720 -
 * y.
 */
#include "engine/base/Log.h"
#include "engine/graphics/Texture.h"
#include "engine/gui/Gui.h"
#include "engine/gui/Pass.h"
#include "engine/input/feed.h"
#include "tests/graphics/testFont.h"
#include "tests/scene/SceneTest.h"

using namespace tess;

namespace {

// Runs whatever a test gives it.
class Drawer : public Component {
    COMPONENT(Drawer, Component)

public:
    // Must be set before the first pass, as calling an empty std::function throws.
    std::function<void()> draws;

protected:
    void gui() override { draws(); }
};

void Drawer::describe(Describe<Drawer>&) {}

// On a screen of 1280 x 720 that nothing is drawn on.
class GuiTest : public SceneTest {
protected:
    GuiTest() {
        // Set before any pass, since the controls draw their texts without naming a font.
        defaultFont() = testFont();
        input::feed::reset();
        input::feed::screenSize({1280, 720});
    }

    // Each call makes an object of its own, so two calls give two handlers in the same pass.
    void draw(std::function<void()> draws) { object("gui").add<Drawer>().draws = std::move(draws); }

    // One whole frame of the GUI. Input has to begin its frame first, and beginHandler gives each
    // handler a fresh start. Only the address of the batch is kept; it belongs to the Pass.
    void pass() {
        input::feed::beginFrame();
        gui::Pass::current().begin();
        world.runGui([] { gui::Pass::current().beginHandler(); });
        batch = &gui::Pass::current().end();
    }

    // Moving, pressing and releasing get a pass each, so the controls see them one after another
    // as with a real mouse.
    void click(float x, float y) {    // from the upper left corner
        input::feed::mouseMoved({x, 720 - y}, {0, 0});
        pass();
        input::feed::key(Key::Mouse0, true);
        pass();
        input::feed::key(Key::Mouse0, false);
        pass();
    }

    const Batch* batch = nullptr;
};

}

TEST_F(GuiTest, TheFrontmostControlUnderThePointerIsClicked) {
    int back = 0, front = 0;
    bool on = false;
    draw([&] {
        // A lower depth is nearer. This handler runs first, so without it the later button would
        // lie on top.
        gui::setDepth(-6);
        front += gui::button({100, 100, 100, 30}, "front");
    });
    draw([&] {
        back += gui::button({50, 100, 100, 30}, "back");
        on = gui::toggle({400, 100, 100, 30}, on, "switch");
    });
    // x = 120 is inside both buttons, 100 to 200 and 50 to 150; the 60 further down is inside the
    // back one only.
    click(120, 110);
    EXPECT_EQ(front, 1);
    EXPECT_EQ(back, 0);
    EXPECT_TRUE(gui::covers({120, 720 - 110}));
    click(60, 110);
    EXPECT_EQ(back, 1);
    click(410, 110);
    EXPECT_TRUE(on);
    click(700, 400);
    EXPECT_EQ(front + back, 2);
    EXPECT_FALSE(gui::covers({700, 320}));
}

TEST_F(GuiTest, EachHandlerStartsWhiteAndUnscaled) {
    Color32 expected[] = {{255, 0, 0, 255}, {255, 255, 255, 255}};
    auto white = make<Texture>();
    draw([&] {
        gui::setScale(2, 2);
        // Scale and colour are left changed, and the throw skips whatever might have put them
        // back.
        gui::setColor({1, 0, 0, 1});
        gui::picture({10, 10, 20, 20}, white);
        throw std::runtime_error("a handler that fails leaves nothing behind");
    });
    draw([&] { gui::picture({10, 10, 20, 20}, white); });
    // The failure of the first handler is expected, so its message is kept out of the output.
    setLogEcho(LogEcho::nothing);
    pass();
    // What was drawn before the throw stays: four corners from each handler.
    ASSERT_EQ(batch->vertices().size(), 8u);
    EXPECT_EQ(batch->vertices()[0].color, expected[0]);
    // Scaled by two, the lower edge lies at (10 + 20) * 2 = 60 from the top. Unscaled it is at 30,
    // as expected further down.
    EXPECT_EQ(batch->vertices()[0].position, Vector3(20, 720 - 60, 0));
    EXPECT_EQ(batch->vertices()[4].color, expected[1]);
    EXPECT_EQ(batch->vertices()[4].position, Vector3(10, 720 - 30, 0));
}

TEST_F(GuiTest, AScrollViewGoesToItsEndAndShowsOnlyWhatIsInside) {
    // Far beyond the end: the view has to bring it back into its range and write that into this
    // variable.
    Vector2 position(0, std::numeric_limits<float>::max());
    int lines = 1000, clicked = -1;
    draw([&] {
        gui::Area area({0, 0, 400, 300});
        gui::Scroll scroll(position);
        for (int i = 0; i < lines; ++i) {
            if (gui::button("line " + std::to_string(i))) clicked = i;
        }
    });
    pass();
    EXPECT_FLOAT_EQ(position.y, 1000 * (gui::controlHeight + gui::gap) - 300);
    // A thousand buttons of one quad each would need 4000 corners, so those out of sight must be
    // left out.
    EXPECT_LT(batch->vertices().size(), 1000u);
    click(100, 290);
    EXPECT_EQ(clicked, 999);

    clicked = -1;
    float before = position.y;
    input::feed::key(Key::Mouse0, true);
    pass();
    // The pointer still rests at 430 from the click. Pulling it down by 100 takes the lines along,
    // back towards the start.
    input::feed::mouseMoved({100, 430 - 100}, {0, -100});
    pass();
    input::feed::key(Key::Mouse0, false);
    pass();
    EXPECT_FLOAT_EQ(position.y, before - 100);
    EXPECT_EQ(clicked, -1) << "a drag is no click";

    // Two lines are shorter than the view, so there is nothing left to scroll.
    lines = 2;
    pass();
    EXPECT_EQ(position.y, 0);
}

TEST_F(GuiTest, StretchedControlsShareTheRoomOfTheirRow) {
    draw([&] {
        gui::Area area({100, 0, 600, 100});
        gui::Row row;
        // Names the control that comes next, for placeOf() to find after the pass.
        gui::name("left");
        gui::button("a");
        gui::name("middle");
        gui::toggle(true, "Collapse");
        gui::name("right");
        gui::button("b");
    });
    pass();
    Rect left = *gui::placeOf("left"), middle = *gui::placeOf("middle"), right = *gui::placeOf("right");
    EXPECT_EQ(left.x, 100);
    EXPECT_EQ(right.x + right.width, 700);
    // The toggle keeps the width of its text, and the two buttons share what is left of 600
    // evenly.
    EXPECT_NEAR(left.width, right.width, 2);
    EXPECT_LT(middle.width, 150);
    EXPECT_FALSE(gui::placeOf("nobody"));
}

TEST_F(GuiTest, ATextFieldTakesWhatIsTypedUntilReturn) {
    std::string text = "fp";
    bool done = false, shown = true, wanted = false;
    draw([&] {
        if (!shown) return;
        gui::Area area({0, 0, 300, 100});
        if (std::exchange(wanted, false)) gui::takeKeyboard();
        // Collected with |=, because the field reports the Return in one pass and later passes
        // must not wipe it out.
        done |= gui::textField(text);
    });
    click(50, 10);
    input::feed::text("s");
    pass();
    EXPECT_EQ(text, "fps");
    EXPECT_FALSE(done);
    input::feed::key(Key::Return, true);
    pass();
    EXPECT_TRUE(done);
    // Return has taken the keyboard from the field, so this must go nowhere.
    input::feed::text("x");
    pass();
    EXPECT_EQ(text, "fps");

    // Keys belong to the game again after a click elsewhere, and when the field is gone.
    for (bool hidden : {false, true}) {
        click(50, 10);
        if (hidden) {
            shown = false;
            pass();
        } else {
            click(500, 500);
        }
        input::feed::key(Key::A, true);
        pass();
        // While a field has the keyboard the game sees no keys; here it must see them again.
        EXPECT_TRUE(input::pressed(Key::A)) << hidden;
        // Let go, so that the next round presses it anew.
        input::feed::key(Key::A, false);
    }

    // The handler uses up wanted in one pass, and takeKeyboard() acts on the field drawn right
    // after it.
    shown = wanted = true;
    pass();
    input::feed::text("!");
    pass();
    EXPECT_EQ(text, "fps!") << "without a click";
}
