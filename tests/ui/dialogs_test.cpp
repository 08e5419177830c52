/*
 * Builds dialogs, a message box and a message line from bare objects, then drives them through
 * Tes2UI and the pointer. The fixture makes its dialogs switched off, so that a test decides when
 * and in which order they open. The open ones are reached through static calls and not through the
 * fixture, which is why its destructor closes what a test has left open. The tests read the
 * outcome from depths, the black sprite, results and alpha.
 */
#include "engine/ui/Button.h"
#include "game/ui/MessageBox.h"
#include "game/ui/ModalChild.h"
#include "game/ui/SystemMessages.h"
#include "game/ui/Tes2UI.h"
#include "tests/ui/UiTest.h"

using namespace tess;

namespace {

class DialogsTest : public UiTest {
protected:
    DialogsTest() { screen.add<Tes2UI>(); }
    ~DialogsTest() override { ModalPanel::close(); }

    Object& dialog(const std::string& name) {
        Object& dialog = screen.addChild(name);
        // Switched off before its parts are added, so that nothing opens while it is being built.
        dialog.setActive(false);
        dialog.add<Panel>();
        dialog.addChild("list").add<Panel>();
        dialog.addChild("black").add<Sprite>();
        dialog.add<ModalChild>();
        return dialog;
    }
    static int depth(Object& object) { return object.get<Panel>()->depth(); }
    static bool isDark(Object& dialog) { return dialog.find("black")->isActive(); }
};

}

TEST_F(DialogsTest, TheNewestIsInFrontAndAloneDarkensTheScreen) {
    Object &a = dialog("a"), &b = dialog("b"), &c = dialog("c");
    // Opening b again leaves it where it is. The dialogs stand ten apart, at 1000, 1010 and 1020,
    // which leaves room for panels inside them, such as the list of b at 1011.
    for (const char* name : {"a", "b", "c", "b"}) Tes2UI::FindAndOpenDialog(name);
    frame();
    EXPECT_EQ(depth(a), 1000);
    EXPECT_EQ(depth(b), 1010);
    EXPECT_EQ(depth(*b.find("list")), 1011);
    EXPECT_EQ(depth(c), 1020);
    EXPECT_TRUE(isDark(c) && !isDark(a) && !isDark(b));

    // With b gone, c moves down from 1020 to 1010 at once, without a frame in between.
    b.setActive(false);
    EXPECT_EQ(depth(c), 1010);
    c.get<ModalChild>()->closeOnEsc = false;
    ModalPanel::currentDialog()->OnEscape();
    EXPECT_TRUE(c.isActive());
    c.get<ModalChild>()->CloseOk();
    EXPECT_EQ(c.get<ModalChild>()->modalResult, 1);
    EXPECT_TRUE(isDark(a));
    Tes2UI::CloseAllDialogs();
    EXPECT_FALSE(ModalPanel::currentDialog());
}

TEST_F(DialogsTest, AnAnswerMayAskTheNextQuestion) {
    Object& box = dialog("dialog_message");
    auto& message = box.add<MessageBox>();
    message.label = box.addChild("text").add<Label>();
    for (int i = 0; i < 2; ++i) {
        // The index of a button is the answer it gives: 0 for the one at x 0, 1 for the one at x
        // 200.
        message.buttons.push_back(widget<Widget>(box, {i * 200.0f, 0}, {100, 50}).object().add<Button>());
        message.buttons[i]->onClick.add({message, "onClick"});
    }
    std::string answers;
    Tes2UI::MessageBox("First?", [&] {
        answers += std::to_string(MessageBox::current->modalResult);
        // Asked from within the answer to the first, so the end of that answer must not close the
        // box again. Clicking 1 and then 0 leaves "10".
        Tes2UI::MessageBox("Second?", [&] { answers += std::to_string(MessageBox::current->modalResult); });
    });
    frame();
    click({200, 0});
    EXPECT_TRUE(box.isActive());
    EXPECT_EQ(message.label->text(), "Second?");
    click({0, 0});
    EXPECT_FALSE(box.isActive());
    EXPECT_EQ(answers, "10");
}

TEST_F(DialogsTest, AMessageTakesThePlaceOfTheOthersAndFades) {
    Object& line = screen.addChild("line");
    auto& messages = line.add<SystemMessages>();
    messages.panel = line.add<Panel>();
    messages.label = line.addChild("text").add<Label>();
    messages.PushMessage("Old", {}, 100);
    messages.ShowMessage("New", {}, 2);
    // With frames of 0.02 seconds, 40 of them are 0.8 of the 2 seconds: in place and fully
    // visible. After 80 frames, at 1.6 seconds, the message is fading, and after 120 it is gone.
    for (int i = 0; i < 40; ++i) frame();
    EXPECT_EQ(messages.label->text(), "New");
    EXPECT_EQ(messages.panel->alpha(), 1);
    EXPECT_EQ(messages.label->transform().localPosition(), messages.to);
    for (int i = 0; i < 40; ++i) frame();
    EXPECT_GT(messages.panel->alpha(), 0);
    EXPECT_LT(messages.panel->alpha(), 1);
    for (int i = 0; i < 40; ++i) frame();
    EXPECT_EQ(messages.panel->alpha(), 0);
}

TEST_F(DialogsTest, PlacesOnTheScreenCountFromItsMiddle) {
    EXPECT_EQ(Tes2UI::activeWidth(), 1000);
    EXPECT_EQ(Tes2UI::activeHeight(), 600);
    // The middle is (500, 300), so the point lies 100 to the right and 100 up. FromScreenPoint
    // turns y round, and a size is not shifted at all.
    EXPECT_EQ(Tes2UI::ScreenPoint({600, 400}), Vector2(100, 100));
    EXPECT_EQ(Tes2UI::FromScreenPoint({600, 400}), Vector2(100, -100));
    EXPECT_EQ(Tes2UI::FromScreenSize({1000, 600}), Vector2(1000, 600));
}
