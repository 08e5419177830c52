/*
 * Covers single widgets one behaviour at a time: measuring, toggles, buttons, sliders, text input,
 * empty handles, keys and lists. Most tests put a few widgets on the screen, feed the pointer or
 * the keyboard and read the values back, with a frame where input or layout needs one. Events are
 * delivered through handlers that refer to local variables, which are safe to use only because the
 * widgets and the handlers are triggered within the same test.
 */
#include "engine/ui/ClickSound.h"
#include "engine/ui/Delegates.h"
#include "engine/ui/Grid.h"
#include "engine/ui/KeyNavigation.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/bounds.h"
#include "tests/ui/UiTest.h"

using namespace tess;

using WidgetsTest = UiTest;

namespace {

// A page that fills its list when it opens.
class FillsItsList : public Component {
    COMPONENT(FillsItsList, Component)

public:
    Ref<ScrollView> list;
    Ref<Object> first;

protected:
    // Runs when the page is switched on, so the rows come before their layout. The reset that
    // follows asks for the start of a list that has no final size yet.
    void enabled() override {
        for (int i = 0; i < 3; ++i) {
            Object& row = list->object().addChild("row");
            row.add<Widget>().setHeight(40);
            if (!first) first = row;
        }
        list->reset();
    }
};
// There is nothing to set by name, but the definition is still needed because the macro declares
// it.
void FillsItsList::describe(Describe<FillsItsList>&) {}

}

TEST_F(WidgetsTest, BoundsHaveTheNewWidthRightAfterAText) {
    Label& label = screen.addChild("label").add<Label>();
    label.setFontSize(20);
    label.setText("1");
    float one = bounds(label.object()).size.x;
    label.setText("1000");
    // No frame in between: the measure has to follow the text at once, also for code that arranges
    // things right after setting it.
    EXPECT_GT(bounds(label.object()).size.x, one * 3);
    EXPECT_EQ(label.width(), bounds(label.object()).size.x);
    label.setText("[FFB52E]1[-]");
    EXPECT_EQ(label.width(), one) << "markup takes no room";
    label.object().setActive(false);
    // Set while the label is hidden. The plain call skips hidden objects and gives zero, and false
    // as second argument includes them with the new text.
    label.setText("1000");
    EXPECT_NEAR(bounds(screen, label.object()).size.x, 1000, 0.01) << "only the screen itself";
    EXPECT_GT(bounds(label.object(), false).size.x, one * 3) << "texts of hidden labels are measured, too";
    EXPECT_EQ(bounds(label.object()).size, zero);
}

TEST_F(WidgetsTest, AToggleThatIsHiddenTellsItsChangeAndCurrentIsRightAfterNestedEvents) {
    Toggle& outer = widget(screen, {0, 0}, {10, 10}).object().add<Toggle>();
    Toggle& inner = widget(screen, {0, 50}, {10, 10}).object().add<Toggle>();
    outer.object().setActive(false);
    std::vector<Ref<Toggle>> seen;
    outer.onChange.add([&] {
        seen.push_back(Toggle::current);
        // Fires the event of inner inside that of outer. Toggle::current is inner during it and
        // has to be outer again afterwards, so it must be restored and not just cleared.
        inner.setValue(outer.value());
        seen.push_back(Toggle::current);
        // The value is the same, so no event follows. Otherwise the handler would call itself
        // without end.
        outer.setValue(outer.value());    // reads back: no loop
    });
    inner.onChange.add([&] { seen.push_back(Toggle::current); });
    outer.setValue(true);
    EXPECT_EQ(seen, (std::vector<Ref<Toggle>>{outer, inner, outer}));
    EXPECT_FALSE(Toggle::current);
}

TEST_F(WidgetsTest, OneToggleOfAGroupIsOn) {
    Toggle* toggles[3];
    for (int i = 0; i < 3; ++i) {
        toggles[i] = &widget(screen, {i * 100.f, 0}, {50, 50}).object().add<Toggle>();
        toggles[i]->group = "tabs";
    }
    click({0, 0});
    click({100, 0});
    // A second click on the one that is on changes nothing, since a group keeps one on. With
    // allMayBeOff the same click switches it off.
    click({100, 0});
    EXPECT_EQ((std::vector{toggles[0]->value(), toggles[1]->value(), toggles[2]->value()}),
              (std::vector{false, true, false}));
    toggles[1]->allMayBeOff = true;
    click({100, 0});
    EXPECT_FALSE(toggles[1]->value());
}

TEST_F(WidgetsTest, WhatIsDisabledStaysDeadBesideAClickSound) {
    Button& button = widget(screen, {0, 0}, {50, 50}).object().add<Button>();
    Toggle& toggle = widget(screen, {100, 0}, {50, 50}).object().add<Toggle>();
    int clicks = 0;
    button.onClick.add([&] { ++clicks; });
    auto clickBoth = [&] {
        click({0, 0});
        click({100, 0});
    };
    for (Control* control : {static_cast<Control*>(&button), static_cast<Control*>(&toggle)}) {
        // The sound stays enabled on the same object, so the object can still take the pointer
        // while its control is off. The control itself has to ignore the click.
        control->object().add<ClickSound>();
        control->setEnabled(false);
    }
    clickBoth();
    EXPECT_EQ(clicks, 0);
    EXPECT_FALSE(toggle.value());
    button.setEnabled(true);
    toggle.setEnabled(true);
    clickBoth();
    EXPECT_EQ(clicks, 1);
    EXPECT_TRUE(toggle.value());
}

TEST_F(WidgetsTest, AKeyThatAWidgetPressesCountsInThatFrameOnly) {
    Button& button = widget(screen, {0, 0}, {50, 50}).object().add<Button>();
    button.onClick.add([] { input::hold("Jump", true); });
    press({0, 0});
    EXPECT_FALSE(input::pressed("Jump"));
    release();
    // The click runs while release() handles the input, and the key already counts as pressed
    // then. A frame later it is only held.
    EXPECT_TRUE(input::pressed("Jump"));
    frame();
    EXPECT_FALSE(input::pressed("Jump"));
    EXPECT_TRUE(input::held("Jump"));
}

TEST_F(WidgetsTest, ASliderFollowsThePointerAndReachesItsEnds) {
    Slider& slider = widget(screen, {0, 0}, {200, 20}).object().add<Slider>();
    press({0, 0});
    EXPECT_FLOAT_EQ(slider.value(), 0.5f);
    // The slider reaches from -100 to 100, so x 50 is (50 + 100) / 200 = 0.75. The height no
    // longer matters once it is held, and x 400 stops at 1.
    moveTo({50, 300});
    EXPECT_FLOAT_EQ(slider.value(), 0.75f);
    moveTo({400, 0});
    EXPECT_FLOAT_EQ(slider.value(), 1);
}

TEST_F(WidgetsTest, ATextInputTakesWhatIsTypedWhileItHasTheFocus) {
    Object& field = widget(screen, {0, 0}, {200, 30}).object();
    widget<Label>(field, {0, 0}, {180, 30});
    TextInput& input = field.add<TextInput>();
    input.limit = 6;
    std::string submitted;
    input.onSubmit.add([&] { submitted = TextInput::current->value(); });
    auto type = [&](const std::string& text, std::initializer_list<Key> keys) {
        input::feed::text(text);
        for (Key key : keys) {
            input::feed::key(key, true);
            input::feed::key(key, false);
        }
        frame();
    };
    type("lost", {});
    EXPECT_EQ(input.value(), "");
    click({0, 0});
    EXPECT_TRUE(ui::isTyping());
    // Backspace leaves "Жу" and Left goes before the last letter. Then "12" goes in between, and
    // Home and Delete remove the first letter, which leaves "12у".
    type("Жук", {Key::Backspace, Key::Left});
    type("12", {Key::Home, Key::Delete});
    EXPECT_EQ(input.value(), "12у");
    // The caret is still at the start, and with three letters there the limit of 6 leaves room for
    // "abc". Letters are counted, not bytes, since the Cyrillic one takes two bytes.
    type("abcdef", {Key::Return});
    EXPECT_EQ(submitted, "abc12у");
    // Zero means no limit, since the pasted text has ten letters.
    input.limit = 0;
    input::setClipboard("Grüße,\r\n\tund");
    input::feed::key(Key::LeftControl, true);
    // Control goes down before and is released by the last key of the list, so A marks everything
    // and V replaces it. The line break and the tab become one space.
    type("", {Key::A, Key::V, Key::LeftControl});
    EXPECT_EQ(input.value(), "Grüße, und");
    click({0, 200});
    EXPECT_FALSE(ui::isTyping());

    // Getting the focus now marks the old text, so typing replaces it. The click at -90 comes
    // while the field already has the focus and just moves the caret to the start.
    input.marksOld = true;
    click({0, 0});
    type("new", {});
    EXPECT_EQ(input.value(), "new") << "in place of the old one";
    click({-90, 0});
    type("a", {});
    EXPECT_EQ(input.value(), "anew");
}

TEST_F(WidgetsTest, AnEmptyHandleAnswersDefaultsAndTakesNoChanges) {
    Ref<Label> label;
    Ref<Sprite> sprite;
    Ref<Toggle> toggle;
    Ref<Panel> panel;
    // Calls through an empty handle end nowhere and must leave no trace: the defaults read below
    // would differ if the changes had been kept somewhere.
    label->setText("nobody sees it");
    sprite->setFill(0.5f);
    toggle->setValue(true);
    toggle->onChange.add([] {});
    panel->setAlpha(0);
    label->object().setActive(false);
    destroy(label->object());
    frame();
    EXPECT_EQ(label->text(), "");
    EXPECT_EQ(label->width(), 0);
    EXPECT_EQ(sprite->fill(), 1);
    EXPECT_FALSE(toggle->value() || toggle->onChange.isValid());
    EXPECT_EQ(panel->alpha(), 1);
}

TEST_F(WidgetsTest, ArrowKeysFindWhatThePointerCould) {
    std::string clicked;
    auto button = [&](const std::string& name, Object& parent, Vector2 middle) {
        Object& object = widget<Sprite>(parent, middle, {100, 40}).object();
        object.add<KeyNavigation>();
        object.add<Button>().onClick.add([&clicked, name] { clicked += name; });
    };
    auto press = [&](Key key) {
        // A frame each for down and up, so that a key is seen as pressed once.
        for (bool down : {true, false}) {
            input::feed::key(key, down);
            frame();
        }
    };
    button("a", screen, {0, 100});
    button("b", screen, {0, 0});
    button("c", screen, {200, 0});
    frame();
    // With nothing selected, the first arrow only picks a button, here a. The last Right finds
    // nothing beyond c and stays there, so c is clicked twice.
    for (Key key : {Key::Up, Key::Return, Key::Down, Key::Space, Key::Right, Key::Return, Key::Right, Key::Return})
        press(key);
    EXPECT_EQ(clicked, "abcc");

    Object& dialog = widget<Sprite>(screen, {0, 0}, {1000, 600}).object();
    dialog.add<Panel>().setDepth(10);
    // Touchable, so it takes the pointer from a, b and c behind it, and the arrows may no longer
    // reach them. Only d is left to be found, from any direction.
    dialog.get<Sprite>()->setTouchable(true);
    button("d", dialog, {0, 50});
    frame();
    ui::select(nullptr);
    for (Key key : {Key::Left, Key::Return, Key::Down, Key::Return}) press(key);
    EXPECT_EQ(clicked, "abccdd");
}

TEST_F(WidgetsTest, AListThatIsFilledWhenItsPageOpensBeginsAtItsStart) {
    Object& page = screen.addChild("page");
    // Switched off while it is built, so that enabled() doesn't run before the opener has its
    // list.
    page.setActive(false);
    page.add<Widget>().setMargins(0, 0, 100, 0);
    FillsItsList& opener = page.add<FillsItsList>();
    Object& view = page.addChild("view");
    view.add<Widget>().setMargins(0, 0, 50, 0);
    opener.list = view.add<ScrollView>();
    view.add<Grid>().setColumns(1);
    frame();
    page.setActive(true);
    for (int i = 0; i < 4; ++i) frame();
    // The margins at the top add up to 100 + 50, and half of the row's 40 leads to its middle: 300
    // - 150 - 20 = 130.
    EXPECT_NEAR(screen.transform().pointToLocal(opener.first->transform().position()).y, 300 - 150 - 20, 0.01);
}
