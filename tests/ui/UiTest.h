#pragma once

#include "engine/graphics/Font.h"
#include "engine/graphics/Screen.h"
#include "engine/input/feed.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiCamera.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/events.h"
#include "tests/scene/SceneTest.h"

#include <fstream>

namespace tess {

// A screen of 1000 x 600 pixels, and as many units, with a player who has a mouse.
class UiTest : public SceneTest {
protected:
    UiTest() {
        ui::resetEvents();
        input::feed::reset();
        auto look = make<Look>();
        look->font = play();
        Look::use(look);
        Object& camera = object("camera");
        camera.add<UiCamera>();
        screen.add<UiRoot>();
    }
    ~UiTest() override { Look::use(nullptr); }

    static Asset<Font> play() {
        auto read = [](const char* path) {
            std::ifstream file(path, std::ios::binary);
            return Bytes{std::istreambuf_iterator<char>(file), {}};
        };
        static auto font = make<Font>(read("/usr/share/fonts/truetype/play/Play-Regular.ttf"));
        return font;
    }

    // A widget with its middle at a place counted from that of its parent.
    template<class T = Widget>
    T& widget(Object& parent, Vector2 middle, Vector2 size) {
        Object& object = parent.addChild("widget");
        object.transform().setLocalPosition({middle, 0});
        T& widget = object.add<T>();
        widget.setSize(size);
        return widget;
    }

    void frame() {
        clock::beginFrame(0.02);
        input::feed::beginFrame();
        ui::runEvents();
        world.runFirstFrames();
        world.runUpdates();
        world.runLateUpdates();
        world.removeDestroyed();
        Panel::refreshAll();
    }

    // In units from the middle of the screen.
    void moveTo(Vector2 place) {
        input::feed::mouseMoved(place + Vector2(500, 300), Vector2(0));
        frame();
    }
    void press(Vector2 place) {
        moveTo(place);
        input::feed::key(Key::Mouse0, true);
        frame();
    }
    void release() {
        input::feed::key(Key::Mouse0, false);
        frame();
    }
    void click(Vector2 place) {
        press(place);
        release();
    }

    std::string objectAt(Vector2 place) {
        Ref<Object> object = ui::objectAt(place + Vector2(500, 300));
        return object ? object->name() : "";
    }

    Screen device{{.kind = Screen::Kind::none, .size = {1000, 600}}};
    Object& screen = object("screen");
};

}
