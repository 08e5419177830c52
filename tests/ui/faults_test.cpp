/*
 * Places labels and buttons so that they are readable or spoiled in a known way, and compares the
 * messages of layoutFaults with what was done. found() runs a frame first, so that the check sees
 * finished positions and sizes. The widgets add up within a test, so later expectations list the
 * earlier faults as well, in a fixed order.
 */
#include "engine/ui/faults.h"

#include "engine/ui/Button.h"
#include "tests/ui/UiTest.h"

#include <gmock/gmock.h>

using namespace tess;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class LayoutFaults : public UiTest {
protected:
    Label& label(const char* text, Vector2 middle, Vector2 size) {
        Label& label = widget<Label>(screen, middle, size);
        // With a single line the text can't wrap, so one that is too long for its width has to be
        // cut.
        label.setLines(1);
        label.setText(text);
        return label;
    }
    std::vector<std::string> found() {
        frame();
        return layoutFaults(screen);
    }
};

}

TEST_F(LayoutFaults, AreTextsThatCantBeRead) {
    label("Two words", {0, 100}, {200, 20});
    // Centred at 100 and 70 and 20 high, the two leave a gap of 10. The label at 66 further down
    // reaches from 56 to 76 and so overlaps this one, which begins at 60.
    label("Two words", {0, 70}, {200, 20});
    EXPECT_THAT(found(), IsEmpty());
    label("Many more words than there is room for", {0, 0}, {60, 20});
    EXPECT_THAT(found(), ElementsAre(EndsWith("is cut")));
    label("Others", {0, 66}, {200, 20});
    // Reaches from -560 to -360, while the screen ends at -500.
    label("Beyond the side", {-460, -100}, {200, 20});
    EXPECT_THAT(found(), ElementsAre(HasSubstr("lies below"), EndsWith("is cut"), EndsWith("is half outside")));
}

TEST_F(LayoutFaults, AreButtonsUnderOthersUnlessADialogCoversThem) {
    // The buttons cover -40 to 40 and 10 to 90, so 30 units are shared. The touchable sprite over
    // the whole screen then keeps the pointer from both, and their overlap no longer matters.
    for (float x : {0, 50}) {
        Sprite& button = widget<Sprite>(screen, {x, 0}, {80, 80});
        button.object().add<Button>();
    }
    EXPECT_THAT(found(), ElementsAre(HasSubstr("lies below")));
    widget<Sprite>(screen, {0, 0}, {1000, 600}).setTouchable(true);
    EXPECT_THAT(found(), IsEmpty());
}
