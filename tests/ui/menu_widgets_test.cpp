/*
 * Uses the widgets of the menus as a player would, with clicks, drags and keys at computed places.
 * The choices are built from two templates, one for the list that opens and one for its rows, and
 * a button on the same object opens them. A frame usually follows the opening click, so that the
 * new list is laid out before it is clicked. The remaining tests cover groups that grow together,
 * events passed up to parents, and toggles and timers that step through states.
 */
#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "game/ui/BubleUp.h"
#include "game/ui/SecondsTimer.h"
#include "game/ui/UIPopupListEx.h"
#include "game/ui/hoverScale.h"
#include "game/ui/toggles.h"
#include "tests/ui/UiTest.h"

using namespace tess;

namespace {

class MenuWidgets : public UiTest {
protected:
    MenuWidgets() { screen.add<Panel>(); }

    static Asset<Template> listTemplate() {
        auto list = std::make_unique<Object>("list");
        // Lines are 30 high, so three of the five choices can be seen and the rest must be
        // scrolled to.
        list->add<Sprite>().setSize({100, 90});
        list->add<Panel>();
        Object& view = list->addChild("view");
        view.add<Widget>().setMargins(0, 0, 0, 0);
        view.add<ScrollView>();
        Grid& lines = view.add<Grid>();
        lines.setColumns(1);
        lines.setGap(0);
        lines.setAlignY(AlignY::top);
        return make<Template>(std::move(list));
    }
    static Asset<Template> rowTemplate() {
        auto row = std::make_unique<Object>("row");
        row->add<Widget>().setHeight(30);
        // One group for all rows, so that a single choice is marked at a time.
        row->add<Toggle>().group = "siblings";
        row->addChild("text").add<Label>();
        return make<Template>(std::move(row));
    }
    UIPopupListEx& choice(Vector2 place) {
        Object& object = widget<Widget>(screen, place, {200, 30}).object();
        UIPopupListEx& choice = object.add<UIPopupListEx>();
        choice.popupTemplate = listTemplate();
        choice.row = rowTemplate();
        choice.setItems({"one", "two", "three", "four", "five"});
        object.add<Button>().onClick.add({choice, "Open"});
        return choice;
    }
};

}

TEST_F(MenuWidgets, AChoiceOpensAListOverItsSurroundingsAndClosesWithThePick) {
    UIPopupListEx& upper = choice({0, 200});
    UIPopupListEx& lower = choice({0, -200});
    int changes = 0;
    upper.onChange.add(Delegate([&] { ++changes; }));
    click({0, 200});
    frame();
    ASSERT_TRUE(upper.isOpen());
    // From the middle of the field it is 15 down to its edge, 2 of gap and 45 to the middle of the
    // second line, since the first takes 30 and half of the next is 15.
    click({0, 200 - 15 - 2 - 45});    // the second of three lines that can be seen
    EXPECT_EQ(upper.value(), "two");
    EXPECT_EQ(changes, 1);
    EXPECT_FALSE(upper.isOpen());

    click({0, -200});
    frame();
    click({0, -200 + 15 + 2 + 45});    // in the lower half the list is above
    EXPECT_EQ(lower.value(), "two");

    click({0, 200});
    // The arrow key moves on from "two" while the list is open, without a click on a row. The list
    // stays open, so that the click on the other choice has something to close.
    input::feed::key(Key::Down, true);
    frame();
    EXPECT_EQ(upper.value(), "three");
    click({0, -200});
    frame();
    EXPECT_TRUE(!upper.isOpen() && lower.isOpen()) << "the player has turned to something else";
    EXPECT_TRUE(UIPopupListEx::CloseOpen());
    // The result tells whether there was a list to close, so the second call gives false.
    EXPECT_FALSE(UIPopupListEx::CloseOpen());
}

TEST_F(MenuWidgets, ALongListOfChoicesFollowsTheHandOnItsRows) {
    UIPopupListEx& list = choice({0, 200});
    click({0, 200});
    frame();
    press({0, 200 - 15 - 2 - 75});
    // The hand moves 92 units, but five lines of 30 in a view of 90 leave only 60 to scroll. The
    // list has to return from beyond its end, which is what the 120 frames are for.
    moveTo({0, 200});    // farther than the list is long
    release();
    for (int i = 0; i < 120; ++i) frame();
    ASSERT_TRUE(list.isOpen());
    // The same place as before, the third visible line. After scrolling by 60 it shows "five"
    // instead of "three", and the drag itself must not have picked anything.
    click({0, 200 - 15 - 2 - 75});
    EXPECT_EQ(list.value(), "five");
}

TEST_F(MenuWidgets, AGroupStaysLargeWhileThePointerIsOnOneOfIt) {
    Object& group = screen.addChild("group");
    Object &a = widget<Widget>(group, {0, 0}, {50, 50}).object(), &b = widget<Widget>(group, {60, 0}, {50, 50}).object();
    // No duration, so the sizes jump and the test needn't wait for an animation.
    for (Object* button : {&a, &b}) button->add<UIGroupScale>().duration = 0;
    auto rest = [&] {
        for (int i = 0; i < 3; ++i) frame();
    };
    auto scales = [&] { return Vector2(a.transform().localScale().x, b.transform().localScale().x); };
    moveTo({0, 0});
    rest();
    EXPECT_EQ(scales(), Vector2(1.1f, 1));
    moveTo({60, 0});
    rest();
    // The pointer is on b alone, yet a keeps its size because it belongs to the same group. Both
    // shrink only once neither is under the pointer.
    EXPECT_EQ(scales(), Vector2(1.1f));
    moveTo({300, 0});
    rest();
    EXPECT_EQ(scales(), Vector2(1));
}

TEST_F(MenuWidgets, EventsBubbleOnceToEachOneAbove) {
    List<ToggleTextButton*> counted;
    Object* parent = &screen;
    // Each widget goes into the one before, with the same place and size, so the innermost takes
    // the click and the outer two hear of it only through BubleUp.
    for (int i = 0; i < 3; ++i) {
        parent = &widget<Widget>(*parent, {0, 0}, {50, 50}).object();
        parent->add<BubleUp>();
        counted.push_back(&parent->add<ToggleTextButton>());
    }
    auto states = [&] { return std::array{counted[0]->value(), counted[1]->value(), counted[2]->value()}; };
    click({0, 0});
    // A toggle shows doubled events: one that heard the click twice would be back at false.
    EXPECT_EQ(states(), (std::array{true, true, true}));
    // The innermost still switches itself, to false, but passes nothing on, so the outer two keep
    // their true.
    parent->get<BubleUp>()->eat = true;
    click({0, 0});
    EXPECT_EQ(states(), (std::array{true, true, false}));
}

TEST_F(MenuWidgets, ADayToggleGoesRoundAndATimerEndsAtZero) {
    DayToggle& day = widget<Widget>(screen, {0, 0}, {50, 50}).object().add<DayToggle>();
    day.states = {"all", "week", "day"};
    for (int expected : {1, 2, 0}) {
        click({0, 0});
        EXPECT_EQ(DayToggle::current->state, expected);
    }
    SecondsTimer& timer = screen.addChild("timer").add<SecondsTimer>();
    timer.label = timer.object().add<Label>();
    // After 60 frames of 0.02 seconds 0.8 seconds are left, shown as "1", so the number is rounded
    // up. After 210 frames far more than 2 seconds have passed, and it must stand at "0" and not
    // go below.
    timer.ResetTimer(2);
    for (int i = 0; i < 60; ++i) frame();
    EXPECT_EQ(timer.label->text(), "1");
    for (int i = 0; i < 150; ++i) frame();
    EXPECT_EQ(timer.label->text(), "0");
}
