/*
 * Fills a PagePanel with tiles and turns its pages by arrows, by dragging and by a rotator. fill()
 * adds tiles and arranges them, pass() lets time go by in frames, and cornerOf() reads a tile's
 * place relative to the page that is seen, so a tile near x 10 tells which page is showing.
 * Turning a page takes time, so tests let it settle before they compare places.
 */
#include "engine/ui/Grid.h"
#include "game/ui/PagePanel.h"
#include "game/ui/UIRotator.h"
#include "tests/ui/UiTest.h"

using namespace tess;

namespace {

// A list of two pages with three by two tiles each, seen one page at a time.
class PagesTest : public UiTest {
protected:
    PagesTest() {
        left.onClick.clear();
        Widget& seen = widget<Widget>(screen, {-330, 250}, {660, 500});
        // With this pivot the given point is the upper left corner and not the middle, so the page
        // reaches from -330 to 330 and from 250 down to -250.
        seen.setPivot({0, 1});
        seen.object().add<ScrollView>().movesX = true;
        seen.get<ScrollView>()->movesY = false;
        list = seen.object().add<PagePanel>();
        // Tiles take 200 plus 10 on both sides, so three fill the 660 units exactly. Two rows of
        // 220 fit into the height, which makes six tiles to a page.
        list->padding = {10, 0};
        list->left = left;
        list->right = right;
        fill(7);
    }
    void fill(int tiles) {
        for (int i = 0; i < tiles; ++i) {
            // Names run backwards from "g", so sorting by name turns the order round: the seventh
            // tile is "a" and comes first.
            widget<Widget>(list->object(), {0, 0}, {200, 220}).object().setName(std::string(1, static_cast<char>('g' - i)));
        }
        frame();
        list->Reposition();
        frame();
    }
    void pass(float seconds) {
        // Counts a frame as 0.02 seconds, so 1.5 seconds take about 75 frames.
        for (float left = seconds; left > 0; left -= 0.02f) frame();
    }
    // Of a tile's upper left corner, from that of the page which is seen.
    Vector2 cornerOf(int tile) {
        Object& object = list->object().child(tile);
        const Vector2 place(screen.transform().pointToLocal(object.transform().position()));
        // Half the tile, 100 and 110, leads from its middle to its corner, and 330 and 250 are the
        // corner of the page. The y is turned round to count downwards.
        return {rounded(place.x - 100 + 330), rounded(-(place.y + 110 - 250))};
    }

    // Both buttons exist before the body of the constructor runs, which hands them to the list.
    Button& left = widget<Widget>(screen, {-450, 0}, {50, 50}).object().add<Button>();
    Button& right = widget<Widget>(screen, {450, 0}, {50, 50}).object().add<Button>();
    Ref<PagePanel> list;
};

}

TEST_F(PagesTest, TilesFillThePagesOneAfterTheOther) {
    EXPECT_EQ(list->numPages(), 2);
    EXPECT_EQ(cornerOf(1), Vector2(230, 0));
    EXPECT_EQ(cornerOf(5), Vector2(450, 220));
    // The seventh tile opens the second page, one page of 660 plus the padding of 10.
    EXPECT_EQ(cornerOf(6), Vector2(670, 0));
    EXPECT_FALSE(left.isEnabled());

    list->sorting = true;
    // Hidden tiles take no place. Six remain, so the second page goes away and the right arrow
    // with it.
    list->object().child(0).setActive(false);
    list->Reposition();
    EXPECT_EQ(list->numPages(), 1);
    EXPECT_FALSE(right.isEnabled());
    EXPECT_EQ(cornerOf(6), Vector2(10, 0));    // "a"
}

TEST_F(PagesTest, ArrowsAndDragsLeadToWholePages) {
    int turned = 0;
    list->onPage = [&] { ++turned; };
    click({450, 0});
    pass(1.5f);
    EXPECT_NEAR(cornerOf(6).x, 10, 0.1f);    // though most of the last page is empty
    EXPECT_FALSE(right.isEnabled());
    // Already on the last page, so this must not turn anything or call onPage.
    list->onRight();
    EXPECT_EQ(turned, 1);

    press({0, 0});
    // Eight steps of 50 pull the page 400 to the right, more than half its width, which leads back
    // to page 0.
    for (int x = 1; x <= 8; ++x) moveTo({50 * x, 0});
    release();
    pass(1.5f);
    EXPECT_EQ(list->page, 0);
    EXPECT_NEAR(cornerOf(0).x, 10, 0.1f);
    EXPECT_TRUE(right.isEnabled());
}

TEST_F(PagesTest, ARotatorGoesRoundAndWaitsAfterADrag) {
    // With the seven from the fixture there are 15 tiles, so three pages, and two of the five dots
    // are left over.
    fill(8);
    UIRotator& rotator = screen.addChild("dots").add<UIRotator>();
    rotator.page = list;
    for (int i = 0; i < 5; ++i) rotator._sdots.push_back(widget<Sprite>(rotator.object(), {0, 0}, {5, 5}));
    list->rotator = rotator;
    std::vector<int> pages;
    for (int turn = 0; turn < 4; ++turn) {
        pages.push_back(list->page);
        // Slightly longer than the delay, so that each pass contains one turn. The page is noted
        // before it, and after the fourth pass the list stands on page 1 again.
        pass(rotator.delay + 0.03f);
    }
    EXPECT_EQ(pages, (std::vector{0, 1, 2, 0}));
    EXPECT_FALSE(rotator._sdots[3]->isLive());
    EXPECT_GT(rotator._sdots[1]->color().r, rotator._sdots[0]->color().r);

    rotator.Stop();
    // Without Stop() the rotator would have turned to page 2 within this time.
    pass(rotator.delay * 1.5f);
    EXPECT_EQ(list->page, 1);
}
