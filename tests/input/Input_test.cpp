#include "engine/input/feed.h"

#include <gtest/gtest.h>

namespace tess {

using input::feed::beginFrame;
using input::feed::key;

class InputTest : public testing::Test {
protected:
    InputTest() { input::feed::reset(); }
};

TEST_F(InputTest, AKeyIsPressedAndReleasedInOneFrameEach) {
    key(Key::W, true);
    EXPECT_FALSE(input::held(Key::W)) << "what comes in the middle of a frame waits for the next";
    beginFrame();
    EXPECT_TRUE(input::held(Key::W) && input::pressed(Key::W));
    EXPECT_EQ(input::axis("Vertical"), 1);
    key(Key::W, true, true);
    beginFrame();
    EXPECT_TRUE(input::held(Key::W) && !input::pressed(Key::W)) << "a repeated key is no new press";
    EXPECT_TRUE(input::events()[0].repeated) << "but widgets that edit text want it";
    key(Key::W, false);
    key(Key::Space, true);
    key(Key::Space, false);
    beginFrame();
    EXPECT_TRUE(!input::held(Key::W) && input::released(Key::W));
    EXPECT_TRUE(input::pressed("Jump") && input::released("Jump") && !input::held("Jump")) << "a tap within a frame counts";
}

TEST_F(InputTest, AVirtualPressCountsInTheFrameThatMadeIt) {
    beginFrame();
    input::hold("Fire1", true);
    EXPECT_TRUE(input::pressed("Fire1"));
    EXPECT_EQ(input::axis("Fire1"), 1);
    beginFrame();
    EXPECT_TRUE(input::held("Fire1") && !input::pressed("Fire1"));
    input::hold("Fire1", false);
    EXPECT_TRUE(input::released("Fire1"));
    beginFrame();
    EXPECT_TRUE(!input::held("Fire1") && !input::released("Fire1"));
}

TEST_F(InputTest, TheMouseBelongsToWidgetsOrToTheBattle) {
    input::feed::mouseMoved({100, 50}, {4, 2});
    key(Key::Mouse0, true);
    beginFrame();
    EXPECT_TRUE(input::pointer().pressed);
    EXPECT_EQ(input::pointer().position, Vector2(100, 50));
    EXPECT_EQ(input::axis("Fire1"), 0);
    input::captureMouse(true);
    EXPECT_EQ(input::axis("Fire1"), 1);
    key(Key::Mouse0, false);
    input::feed::mouseMoved({500, 50}, {10, 0});
    key(Key::Mouse0, true);
    beginFrame();
    EXPECT_TRUE(input::pointer().released && !input::pointer().held) << "a press that a widget has seen ends for it";
    EXPECT_EQ(input::pointer().position, Vector2(100, 50));
    EXPECT_EQ(input::mouseMotion(), Vector2(10, 0));
    EXPECT_TRUE(input::events().empty());
}

TEST_F(InputTest, FingersGetTheLowestFreeNumberAndTheFirstIsThePointer) {
    input::feed::touchDown(7001, {10, 10});
    input::feed::touchDown(7002, {300, 10});
    beginFrame();
    EXPECT_TRUE(input::pointer().pressed);
    input::feed::touchMoved(7001, {15, 12});
    input::feed::touchUp(7001);
    beginFrame();
    ASSERT_EQ(input::touches().size(), 2u);
    EXPECT_TRUE(input::touches()[0].released && input::pointer().released);
    EXPECT_EQ(input::touches()[0].motion, Vector2(5, 2));
    EXPECT_EQ(input::events().back().position, Vector2(15, 12));
    input::feed::touchDown(7003, {20, 20});
    beginFrame();
    ASSERT_EQ(input::touches().size(), 2u);
    EXPECT_EQ(input::touches()[0].finger, 1);
    EXPECT_EQ(input::touches()[1].finger, 0);
}

TEST_F(InputTest, TheOpenKeyboardTakesWhatIsTyped) {
    auto keyboard = input::openKeyboard("при");
    key(Key::W, true);
    input::feed::text("вет!");
    key(Key::Backspace, true);
    beginFrame();
    EXPECT_FALSE(input::held(Key::W));
    EXPECT_EQ(keyboard->text(), "привет");
    EXPECT_FALSE(keyboard->done());
    key(Key::Return, true);
    key(Key::Space, true);
    beginFrame();
    EXPECT_TRUE(keyboard->done() && input::held(Key::Space) && !input::pressed(Key::Return));
    auto second = input::openKeyboard("");
    key(Key::Escape, true);
    beginFrame();
    EXPECT_TRUE(second->cancelled());
}

TEST_F(InputTest, LosingTheFocusReleasesEverything) {
    key(Key::W, true);
    beginFrame();
    key(Key::D, true);
    input::feed::focusLost();
    beginFrame();
    EXPECT_FALSE(input::held(Key::W) || input::held(Key::D));
}

}
