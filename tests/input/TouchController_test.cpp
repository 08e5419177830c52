#include "engine/input/TouchController.h"
#include "engine/input/feed.h"
#include "tests/scene/SceneTest.h"

namespace tess {

using namespace input;

class TouchControllerTest : public SceneTest {
protected:
    TouchControllerTest() {
        feed::reset();
        feed::screenSize({1000, 500});
        Object& touch = object("Touch");
        touch.add<TouchStick>();
        for (const char* name : {"look", "ZONE", "map", "screen"}) touch.add<TouchZone>().name = name;
        controller = touch.add<TouchController>();
        zone(1).widgets = true;
        zone(3).watches = true;
        controller->setHitTest(
            [](Name zone, Vector2 place) { return zone == Name("ZONE") && place.x > 900 && place.y > 400; });
    }
    TouchZone& zone(size_t index) { return *controller->zone(index); }
    TouchStick& stick() { return *controller->stick(0); }

    Ref<TouchController> controller;
};

TEST_F(TouchControllerTest, EachFingerReachesWhatItCameDownOn) {
    feed::touchDown(1, {200, 100});    // pixels from below: the stick
    feed::touchDown(2, {950, 50});     // a widget
    feed::touchDown(3, {600, 300});    // nothing: the view
    feed::beginFrame();
    EXPECT_TRUE(stick().justPressed() && zone(1).justPressed() && zone(0).justPressed());
    EXPECT_TRUE(!zone(0).pressed(1) && !zone(1).pressed(1) && zone(3).pressed(2)) << "the last one watches them all";
    feed::touchMoved(1, {200, 500});
    feed::touchMoved(2, {700, 50});
    feed::touchMoved(3, {650, 290});
    feed::beginFrame();
    EXPECT_FALSE(stick().justPressed());
    EXPECT_EQ(stick().vector(), Vector2(0, 1));
    EXPECT_EQ(stick().base(), (Rect{120, 320, 160, 160}));
    EXPECT_TRUE(zone(1).pressed()) << "a finger stays with what it came down on";
    EXPECT_EQ(zone(0).dragDelta(), Vector2(0.05f, 0.01f));
    EXPECT_EQ(zone(3).dragDelta(), Vector2(0)) << "only one finger drags";
}

TEST_F(TouchControllerTest, ATapWithinAFrameIsPressedAndTapped) {
    feed::touchDown(1, {500, 400});
    feed::touchUp(1);
    feed::beginFrame();
    EXPECT_TRUE(zone(0).pressed() && zone(0).justTapped());
    EXPECT_EQ(zone(0).tapPosition(), Vector2(500, 100));
    feed::beginFrame();
    EXPECT_FALSE(zone(0).pressed() || zone(0).justTapped());
}

TEST_F(TouchControllerTest, LeftHandedPlayersHaveItMirrored) {
    controller->leftHanded = true;
    feed::touchDown(1, {800, 100});
    feed::beginFrame();
    EXPECT_TRUE(stick().pressed());
    feed::touchUp(1);
    feed::beginFrame();
    feed::beginFrame();
    EXPECT_FALSE(stick().pressed());
    EXPECT_FLOAT_EQ(stick().base().x, 860 - 80);
}

TEST_F(TouchControllerTest, KeysAndMouseWorkItOnADesktop) {
    feed::key(Key::W, true);
    feed::key(Key::D, true);
    feed::mouseMoved({500, 250}, {30, 15});
    feed::beginFrame();
    EXPECT_TRUE(stick().justPressed() && stick().vector().y > 0.7f && stick().vector().x > 0.7f);
    EXPECT_FALSE(zone(0).pressed() || zone(1).pressed());
    captureMouse(true);
    feed::mouseMoved({500, 250}, {30, 15});
    feed::key(Key::Z, true);
    feed::beginFrame();
    EXPECT_EQ(zone(0).dragDelta(), Vector2(0.01f, -0.005f));
    EXPECT_TRUE(zone(1).justPressed()) << "other keys stand for widgets";
    feed::key(Key::Z, false);
    feed::beginFrame();
    EXPECT_FALSE(zone(0).pressed() || zone(1).pressed());
}

TEST_F(TouchControllerTest, UnknownNamesGiveNone) {
    EXPECT_EQ(controller->zone("ZONE"), controller->zone(1));
    EXPECT_FALSE(controller->zone("no such zone"));
    EXPECT_FALSE(controller->stick(1));
}

}
