/*
 * Reads screens from XML text and checks that names in it find the right widgets and methods. The
 * fixture is itself the surroundings of the reader: it supplies the assets from the real bundle
 * and collects the problems, so a test can compare messages as well as behaviour. MarketStall
 * stands for a screen's own class and logs each call. Fields and handlers are bound while reading,
 * and copies must get bindings of their own.
 */
#include "engine/assets/Bundle.h"
#include "engine/assets/TextFile.h"
#include "engine/scene/layers.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Toggle.h"
#include "tests/ui/UiTest.h"

using namespace tess;

namespace {

// An example of a screen's own class.
class MarketStall : public Component {
    COMPONENT(MarketStall, Component)

public:
    Ref<Label> price;
    Ref<Grid> goods;
    std::string log;
    void Buy(int count) { log += "buy " + std::to_string(count) + "; "; }
    void OnClick() { log += "clicked; "; }
    // Toggle::current is set only while a change is being told, so it tells which switch has
    // called.
    void Pick() { log += Toggle::current->object().name() + (Toggle::current->value() ? " on; " : " off; "); }
};

// XML can reach only what is registered here, under the names given here.
void MarketStall::describe(Describe<MarketStall>& stall) {
    stall.field("price", &MarketStall::price)
        .field("goods", &MarketStall::goods)
        .method("Buy", &MarketStall::Buy)
        .method("OnClick", &MarketStall::OnClick)
        .method("Pick", &MarketStall::Pick);
}

// Screens made of the real building blocks.
class ScreensTest : public UiTest, public FileSurroundings {
protected:
    // The bundle is a member with an initializer, so it is already open when this body reads from
    // it.
    ScreensTest() {
        Bytes names = content->read("layers.txt");
        readLayerNames({reinterpret_cast<const char*>(names.data()), names.size()});
        Look::use(findAsset<Look>("ui/look"));
    }
    Object& read(const std::string& xml) {
        // The local name hides the fixture's screen, hence this->screen as parent. The scene tag
        // adds no line break, so line numbers in problems are those of the XML in the test.
        Object& screen =
            world.place(std::move(readScene("<scene>" + xml + "</scene>", "test.xml", *this).front()), &this->screen);
        frame();
        return screen;
    }
    Asset<Resource> asset(const std::string& path, const Type& kind) override {
        if (Asset<Resource> found = findAsset(path, kind)) return found;
        // Throws instead of returning nothing, so that a misspelt path ends the test at once.
        throw std::invalid_argument("there is no " + path);
    }
    void problem(const Problem& problem) override { problems += problem.message() + "\n"; }

    Asset<Bundle> content = Bundle::open(TESSORA_BINARIES "/content/base.bundle");
    std::string problems;
};

}

TEST_F(ScreensTest, ButtonsCallMethodsByNameAndFieldsFindTheirWidgets) {
    Object& shop = read(R"xml(<screen name="shop">
        <MarketStall price="#price"/>
        <column>
          <text name="price" text="12"/>
          <button text="One" width="100" height="40" onClick="Buy(1)"/>
          <button text="Many" onClick="#shop.Buy(10), #price.hide"/>
          <switch name="gift" text="As a gift" onChange="Pick"/>
          <button text="Yes" onClick="OnClick"/>
          <button text="Dead" onClick="#price.Buy"/>
        </column>
      </screen>)xml");
    // A wrong handler is reported with its line and left out, while the rest of the screen still
    // works.
    EXPECT_EQ(problems, "test.xml:9: onClick: \"#price\" has no method Buy\n");
    MarketStall& menu = *shop.get<MarketStall>();
    EXPECT_EQ(menu.price->text(), "12");
    // Child 0 is the text, so the buttons begin at 1. World positions times 300 are units of the
    // screen. They are read anew for each click, since the second one hides the price and the
    // column can close up.
    for (int line : {1, 2, 3, 4}) click(shop.child(0).child(line).transform().position() * 300.f);
    // Buy(1) without a target finds the stall above the button, and Pick sees the switch already
    // in its new state.
    EXPECT_EQ(menu.log, "buy 1; buy 10; gift on; clicked; ");
    EXPECT_FALSE(menu.price->object().isActive());
}

TEST_F(ScreensTest, RowsFindTheirPlaceInAList) {
    Object& shop = read(
        R"xml(<screen name="shop"><MarketStall goods="#goods"/><list name="goods" width="300" height="200"/></screen>)xml");
    Object& row = read(R"xml(<item name="row"><text text="a"/></item>)xml");
    Object& list = shop.get<MarketStall>()->goods->object();
    Widget &first = *copy(row, list).get<Widget>(), &second = *copy(row, list).get<Widget>();
    frame();
    // The list is 200 high around its middle, so the first row touches its upper edge at 100, and
    // the second follows with a gap of 4.
    EXPECT_EQ(Vector2(first.transform().localPosition()), Vector2(0, 100 - first.height() / 2));
    EXPECT_EQ(second.transform().localPosition().y, first.transform().localPosition().y - first.height() - 4);
    EXPECT_EQ(first.width(), 288);
}

TEST_F(ScreensTest, ACopyOfARowHasItsOwnBindings) {
    Object& row = read(
        R"xml(<item name="row"><MarketStall price="#name"/><text name="name" text="a"/><button text="x" onClick="#row.Buy(3)"/></item>)xml");
    Object& second = copy(row, screen);
    second.get<MarketStall>()->price->setText("b");
    // Runs the handler directly, without the pointer. The name #row must mean the copy and not the
    // row it was made from, whose log stays empty.
    second.getBelow<Button>()->onClick.run(*second.getBelow<Button>());
    EXPECT_EQ(row.get<MarketStall>()->price->text(), "a");
    EXPECT_EQ(row.get<MarketStall>()->log, "");
    EXPECT_EQ(second.get<MarketStall>()->log, "buy 3; ");
}
