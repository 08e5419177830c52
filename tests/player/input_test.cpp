#include "engine/base/Settings.h"
#include "engine/base/digest.h"
#include "engine/input/feed.h"
#include "game/player/ControlsConfig.h"
#include "game/player/DesktopControls.h"
#include "game/player/TessAnchor.h"
#include "game/player/TessInput.h"
#include "tests/scene/SceneTest.h"

using namespace tess;

namespace {

class BattleInput : public SceneTest {
protected:
    BattleInput() {
        input::feed::reset();
        input::feed::screenSize({1280, 720});
    }
    void frame() {
        clock::beginFrame(0.02);
        input::feed::beginFrame();
    }
};

}

TEST_F(BattleInput, AButtonOnTheScreenIsAKey) {
    frame();
    TessInput::Press("Sprint", true);
    EXPECT_TRUE(TessInput::GetKeyDown(Key::Q));
    EXPECT_TRUE(TessInput::GetKey(Key::Q));
    frame();
    EXPECT_FALSE(TessInput::GetKeyDown(Key::Q));
    EXPECT_TRUE(TessInput::GetKey(Key::Q));
    TessInput::Press("Jump", true);
    TessInput::Press("Jump", false);
    EXPECT_TRUE(TessInput::GetKey(Key::Q)) << "the other thumb still holds its button";
    TessInput::Press("Sprint", false);
    EXPECT_FALSE(TessInput::GetKey(Key::Q));
}

TEST_F(BattleInput, OnlyNativeKeysAreReadFromTheKeyboard) {
    for (Key key : {Key::E, Key::R, Key::T}) input::feed::key(key, true);
    frame();
    EXPECT_TRUE(TessInput::GetKeyDown(Key::E));
    EXPECT_FALSE(TessInput::GetKey(Key::R));
    EXPECT_FALSE(TessInput::GetKey(Key::T));
    frame();
    EXPECT_FALSE(TessInput::GetKeyDown(Key::E));
    EXPECT_TRUE(TessInput::GetKey(Key::E));
}

TEST_F(BattleInput, AKeyCountsThatIsPressedAndReleasedWithinOneFrame) {
    object("controls").add<DesktopControls>();
    auto step = [&] {
        input::feed::beginFrame();
        SceneTest::frame();
    };
    step();
    input::feed::key(Key::R, true);
    input::feed::key(Key::R, false);
    step();
    EXPECT_TRUE(TessInput::GetKeyDown(Key::R));
    step();
    EXPECT_FALSE(TessInput::GetKey(Key::R));
    input::feed::key(Key::R, true);
    step();
    input::feed::key(Key::R, false);
    input::feed::key(Key::R, true);
    step();
    step();
    EXPECT_TRUE(TessInput::GetKey(Key::R)) << "it was released for a moment and is held again";
    input::feed::key(Key::R, false);
    step();
    EXPECT_FALSE(TessInput::GetKey(Key::R));
}

TEST_F(BattleInput, ControlsComeBackWhereTheyWere) {
    Object& fire = object("fire");
    Object& jump = object("jump");
    fire.transform().setLocalPosition({-120.7f, 30, 5});
    jump.transform().setLocalPosition({400, -200, 0});
    ControlsConfig::Write({fire, jump}, false);
    fire.transform().setLocalPosition({0, 0, 5});
    Object& added = object("zoom");
    ControlsConfig::Read({fire, jump, added}, false);
    EXPECT_EQ(fire.transform().localPosition(), Vector3(-120, 30, 5));
    EXPECT_EQ(added.transform().localPosition(), Vector3(0));
    ControlsConfig::Read({fire, jump}, true);
    EXPECT_EQ(fire.transform().localPosition(), Vector3(120, 30, 5)) << "for a left-handed player";
    ControlsConfig::Write({fire, jump}, true);
    ControlsConfig::Read({fire, jump}, false);

    for (const char* damaged : {"AARm", "no base 64", "/////w=="}) {
        settings().set("controls_1280720", std::string(damaged));
        ControlsConfig::Read({fire, jump}, false);
        EXPECT_EQ(fire.transform().localPosition(), Vector3(-120, 30, 5));
    }
}

TEST_F(BattleInput, AnchorsKnowTheSidesOfTheScreen) {
    using Side = TessAnchor::Side;
    const Vector2 screen{1000, 600};
    EXPECT_EQ(TessAnchor::placeOf(Side::BottomLeft, screen), Vector2(-500, -300));
    EXPECT_EQ(TessAnchor::placeOf(Side::Top, screen), Vector2(0, 300));
    EXPECT_EQ(TessAnchor::placeOf(Side::Right, screen), Vector2(500, 0));
    EXPECT_EQ(TessAnchor::placeOf(Side::Center, screen), Vector2(0));
}
