/*
 * Plays pointer input to small widgets and compares what they hear, in order, with a written log.
 * PointerLog takes the events by method name and appends them to one static string, and heard()
 * hands that string over and empties it, so that each comparison covers just what happened since
 * the last call. Because the string is shared by all listeners, it also shows the order of events
 * between two objects. Other tests ask only which object is on top at a point.
 */
#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "tests/ui/UiTest.h"

using namespace tess;

namespace {

// Writes down what a widget hears.
class PointerLog : public Component {
    COMPONENT(PointerLog, Component)

public:
    static inline std::string heard;
    void tell(const std::string& what) { heard += object().name() + " " + what + "; "; }

private:
    void hover(bool on) { tell(on ? "hover" : "leave"); }
    void press(bool down) { tell(down ? "press" : "release"); }
    void select(bool on) { tell(on ? "select" : "deselect"); }
    void click() { tell("click"); }
    void doubleClick() { tell("double click"); }
};

void PointerLog::describe(Describe<PointerLog>& log) {
    // The events arrive under these names, so a method that isn't registered here would stay
    // silent and its event would be missing from the log.
    log.method("OnHover", &PointerLog::hover)
        .method("OnPress", &PointerLog::press)
        .method("OnSelect", &PointerLog::select)
        .method("OnClick", &PointerLog::click)
        .method("OnDoubleClick", &PointerLog::doubleClick);
}

// Reading also empties the log. Calling it without using the result throws away what a test
// doesn't care about.
std::string heard() { return std::exchange(PointerLog::heard, ""); }

class EventsTest : public UiTest {
protected:
    // The log is static and may still hold events from the test before.
    EventsTest() { heard(); }
    Object& listener(std::string name, Object& parent, Vector2 middle, Vector2 size) {
        Object& object = widget(parent, middle, size).object();
        object.setName(name);
        object.add<PointerLog>();
        return object;
    }
};

}

TEST_F(EventsTest, APressBelongsToTheObjectUnderItUntilItEnds) {
    listener("a", screen, {-100, 0}, {100, 50});
    listener("b", screen, {100, 0}, {100, 50});
    click({-100, 0});
    EXPECT_EQ(heard(), "a hover; a select; a press; a release; a click; ");
    // The pointer hasn't left and a is still selected, so hover and select don't come again, but
    // the second click in a row adds a double click.
    click({-100, 0});
    EXPECT_EQ(heard(), "a press; a release; a click; a double click; ");
    press({100, 0});
    EXPECT_EQ(heard(), "a leave; b hover; a deselect; b select; b press; ");
    EXPECT_EQ(ui::selected()->name(), "b");
    // While the button is down the pointer still belongs to b, so a hears nothing until the
    // release. Hovering alone doesn't select, which is why b is the one deselected by the next
    // click.
    moveTo({-100, 0});
    release();
    EXPECT_EQ(heard(), "b release; b leave; a hover; ") << "released elsewhere: no click";
    click({0, 200});
    EXPECT_EQ(heard(), "a leave; b deselect; ");
    EXPECT_FALSE(ui::selected());
}

TEST_F(EventsTest, WhatWasPressedWhenTheBattleTookTheMouseIsNotClicked) {
    listener("a", screen, {0, 0}, {100, 50});
    press({0, 0});
    heard();
    input::captureMouse(true);
    // Capturing the mouse ends the press with a release and a leave but no click. The real release
    // afterwards finds nothing left to end.
    frame();
    EXPECT_EQ(heard(), "a release; a leave; ");
    release();
    EXPECT_EQ(heard(), "");
}

TEST_F(EventsTest, TheTopmostWidgetIsFoundByPanelThenDepthThenHierarchy) {
    Object& low = listener("low", screen, {0, 0}, {50, 50});
    Object& front = listener("front", screen, {0, 0}, {50, 50});
    EXPECT_EQ(objectAt({0, 0}), "front");
    low.get<Widget>()->setDepth(1);
    EXPECT_EQ(objectAt({0, 0}), "low");
    Object& group = screen.addChild("dialog");
    Panel& panel = group.add<Panel>();
    Object& inDialog = listener("in dialog", group, {0, 0}, {50, 50});
    // Even at -5 it beats the widget at depth 1, since panels are compared before the depths of
    // widgets. Only lowering the panel itself puts it behind.
    inDialog.get<Widget>()->setDepth(-5);
    EXPECT_EQ(objectAt({0, 0}), "in dialog");
    panel.setDepth(-1);
    EXPECT_EQ(objectAt({0, 0}), "low");
    low.get<PointerLog>()->setEnabled(false);
    EXPECT_EQ(objectAt({0, 0}), "front") << "nothing on it takes the pointer any more";
    front.setActive(false);
    EXPECT_EQ(objectAt({0, 0}), "in dialog");
}

TEST_F(EventsTest, WhatMovesIntoAScreenIsOnItsLayer) {
    Object& row = object("row");
    row.setLayer(5);
    row.add<Panel>();
    row.add<Widget>().setSize({100, 50});
    row.add<PointerLog>();
    row.setParent(&screen, Reparent::resetPose);
    EXPECT_EQ(objectAt({0, 0}), "row");
}

TEST_F(EventsTest, AListClipsItsRowsAndADragOfARowMovesItWithoutAClick) {
    Object& list = widget(screen, {0, 0}, {200, 100}).object();
    Grid& grid = list.add<Grid>();
    grid.setColumns(1);
    list.add<ScrollView>();
    for (int i = 0; i < 10; ++i) listener("row " + std::to_string(i), list, {0, 0}, {200, 50});
    // Lays out the rows, which were all made at the middle. Row 0 is then centred at y 25, row 1
    // at -25 and row 2 at -75, while the list shows only -50 to 50.
    frame();
    click({0, 25});
    EXPECT_EQ(heard(), "row 0 hover; row 0 select; row 0 press; row 0 release; row 0 click; ");
    click({0, -75});
    EXPECT_EQ(heard(), "row 0 leave; row 0 deselect; ") << "row 2 is there, but clipped away";

    press({0, -25});
    heard();
    moveTo({0, 0});
    // Once the move counts as a drag, row 1 is released early and can't be clicked any more. The
    // hand moves 50 in all, and the tolerance of 10 allows for the part that goes by before the
    // drag begins.
    moveTo({0, 25});
    EXPECT_EQ(heard(), "row 1 release; ");
    for (int i = 0; i < 5; ++i) frame();    // held still, so that it doesn't run on
    release();
    EXPECT_EQ(heard(), "");
    EXPECT_NEAR(list.transform().localPosition().y, 50, 10);
    // The clip moves against the list, so the window stays in place on the screen while the rows
    // pass through it.
    EXPECT_EQ(list.get<Panel>()->clipOffset().y, -list.transform().localPosition().y);
}
