/*
 * Reads scenes and records from XML text and compares the objects, the reported problems and the
 * text written back with what is expected. Shelf, Slot and Stock describe fields of many kinds,
 * among them enums, colours, lists, nested values and references, so that reader and writer meet
 * each of these. Texts is handed to the reader, which asks it for the files a text names and
 * reports mistakes to it. A mistake doesn't stop the reading, so a test looks at the problems as
 * well as at the objects.
 */
#include "engine/assets/TextFile.h"

#include <gtest/gtest.h>

using namespace tess;

namespace {

// A plain value inside a component, read from an element named after the field. What still has its
// default isn't written: the slot with "apple" has a count of 1 and comes back without that
// attribute.
struct Slot {
    std::string item;
    int count = 1;
    Ref<Component> user;
    static void describe(Describe<Slot>& slot) {
        slot.field("item", &Slot::item).field("count", &Slot::count).field("user", &Slot::user);
    }
};

enum class Size { small, large };
// The names are the words used in the text, and the numbers must follow the order of Size: small
// is 0, large is 1.
EnumNames enumNames(Size) { return {{"small", 0}, {"large", 1}}; }

class Shelf : public Component {
    COMPONENT(Shelf, Component)

public:
    Size size = Size::small;
    Color color;
    List<Vector3> places;
    List<std::string> labels;
    List<Slot> slots;
    Slot spare;
    Ref<Object> target;
    List<Ref<Shelf>> neighbours;
    float width() const { return width_; }
    void setWidth(float width) { width_ = width; }

private:
    float width_ = 1;
};

void Shelf::describe(Describe<Shelf>& shelf) {
    shelf.field("size", &Shelf::size)
        .field("color", &Shelf::color)
        .field("places", &Shelf::places)
        .field("labels", &Shelf::labels)
        .field("slots", &Shelf::slots)
        .field("spare", &Shelf::spare)
        .field("target", &Shelf::target)
        .field("neighbours", &Shelf::neighbours)
        .property("width", &Shelf::width, &Shelf::setWidth);
}

class Stock : public Resource {
    RECORD(Stock, Resource)

public:
    int price = 0;
    Asset<Stock> better;
};

void Stock::describe(Describe<Stock>& stock) { stock.field("price", &Stock::price).field("better", &Stock::better); }

// Other files are texts of the test.
class Texts : public FileSurroundings {
public:
    std::map<std::string, std::string> files;
    std::vector<std::string> problems;

    // Reads the named text anew on each call, passing itself on, so that files named inside that
    // text come from the same map. The exception for an unknown path ends up as a problem with
    // file and line, as in "a.xml:7: there is no missing". The check comes before files[path]
    // because that operator would add an empty text.
    Asset<Resource> asset(const std::string& path, const Type&) override {
        if (!files.contains(path)) throw std::invalid_argument("there is no " + path);
        Asset<Resource> made = readResource(files[path], path, *this);
        // The text doesn't hold its own path, and the tests expect references to be written as the
        // path they were read from, such as better="gold".
        made->setPath(path);
        return made;
    }
    void problem(const Problem& problem) override { problems.push_back(problem.message()); }
};

// Passes on bare pointers in the given order; the caller's list still owns the objects.
std::string written(const std::vector<std::unique_ptr<Object>>& objects) {
    std::vector<Object*> tops;
    for (const auto& object : objects) tops.push_back(object.get());
    return writeScene(tops);
}

}

TEST(TextFile, ASceneReadsAndIsWrittenBackTheSame) {
    // This has to be in exactly the writer's form, with its indentation, attribute order and
    // spaces, since it is compared as a whole below. Labels are elements because a text may hold a
    // comma itself: "one, two" is one label, while the comma in places parts two vectors.
    std::string xml = R"(<scene>
  <object name="Room" tag="Exit" layer="8" position="1 0 2" rotation="0 90 0">
    <Shelf enabled="false" size="large" color="#102030" places="1 2 3, 4 5 6" target="#box" neighbours="#low #Room" width="2.5">
      <labels>one, two</labels>
      <labels>three</labels>
      <slots item="apple" user="#box" />
      <slots count="3" />
      <spare item="pear" />
    </Shelf>
    <object name="box" active="false" scale="2 2 2">
      <Shelf />
      <object name="low">
        <Shelf />
      </object>
    </object>
  </object>
</scene>
)";
    Texts around;
    auto objects = readScene(xml, "room.xml", around);
    EXPECT_EQ(around.problems, std::vector<std::string>());
    ASSERT_EQ(objects.size(), 1u);
    Object& room = *objects[0];
    Shelf& shelf = *room.get<Shelf>();
    EXPECT_EQ(shelf.places, (List<Vector3>{{1, 2, 3}, {4, 5, 6}}));
    EXPECT_EQ(shelf.labels[0], "one, two");
    // The text names the object box, but the field refers to a component, so the reference leads
    // to the Shelf on it.
    EXPECT_EQ(shelf.slots[0].user, room.child(0).get<Shelf>());
    // The object low stands further down in the text than the shelf that names it, so references
    // can't be settled until the objects after them are known.
    EXPECT_EQ(shelf.neighbours[0], room.child(0).child(0).get<Shelf>());
    EXPECT_FALSE(shelf.isEnabled());
    EXPECT_EQ(written(objects), xml);
}

TEST(TextFile, CopiesOfTemplatesStayCopiesWithWhatDiffers) {
    Texts around;
    // The expose line gives copies an attribute of their own: wide stands for the width of the
    // Shelf on leaf.
    around.files["door"] = R"(<object name="Door">
        <expose wide="leaf:Shelf.width"/>
        <Shelf target="#leaf"/>
        <object name="leaf"><Shelf size="large"/></object>
      </object>)";
    // The first copy differs in nothing and must stay a bare element. In the second, part changes
    // the object leaf itself and the Shelf with an "at" changes the component on it; only such
    // differences may be written.
    std::string xml = R"(<scene>
  <copy of="door" />
  <copy of="door" name="Gate" position="3 0 0">
    <Shelf width="4" />
    <part at="leaf" active="false" />
    <Shelf at="leaf" size="small" width="7" />
  </copy>
</scene>
)";
    auto objects = readScene(xml, "gates.xml", around);
    EXPECT_EQ(written(objects), xml);
    // A reference within the template must lead to the copy's own leaf, not to the one in the
    // template.
    EXPECT_EQ(objects[1]->get<Shelf>()->target, objects[1]->child(0));
    EXPECT_EQ(around.problems, std::vector<std::string>());

    // Covers what a copy may add: a value through the exposed attribute, a reference to a part
    // that comes from the template, and a child of its own.
    auto short_ = readScene(
        R"(<scene><copy of="door" wide="9"><Shelf neighbours="#leaf"/><object name="bell"/></copy></scene>)", "", around);
    EXPECT_EQ(short_[0]->child(0).get<Shelf>()->width(), 9);
    EXPECT_EQ(short_[0]->get<Shelf>()->neighbours[0], short_[0]->child(0).get<Shelf>());
    // The leaf of the template and the added bell.
    EXPECT_EQ(short_[0]->children().size(), 2u);
    EXPECT_EQ(around.problems, std::vector<std::string>());
}

TEST(TextFile, RecordsReadAndAreWrittenBack) {
    Texts around;
    around.files["gold"] = R"(<Stock price="9"/>)";
    Asset<Stock> stock = readResource(R"(<Stock price="5" better="gold"/>)", "stock.xml", around).as<Stock>();
    EXPECT_EQ(stock->better->price, 9);
    EXPECT_EQ(writeRecord(*stock), "<Stock price=\"5\" better=\"gold\" />\n");
}

TEST(TextFile, ItemsOfAListMayStandApart) {
    Texts around;
    // Another field stands between the two labels, so items are gathered by name in their order
    // and needn't be neighbours.
    auto objects = readScene(R"(<scene><object name="a"><Shelf>
        <labels>one</labels><places>1 2 3</places><labels>two</labels></Shelf></object></scene>)",
                             "scene.xml", around);
    EXPECT_EQ(objects.front()->get<Shelf>()->labels, (List<std::string>{"one", "two"}));
}

TEST(TextFile, MistakesAreNamedWithFileAndLineAndTheRestIsRead) {
    Texts around;
    auto objects = readScene(R"(<scene>
  <object name="a" layer="Nowhere" colour="red">
    <Shelf size="huge" wdth="1" target="#nobody"/>
    <Shelff/>
    <Shelf width="x" slots="1"/>
  </object>
  <copy of="missing"/>
  <Shelf/>
</scene>)",
                             "a.xml", around);
    EXPECT_EQ(objects.size(), 1u);
    // The two Shelf components count, although some of their fields were wrong; the unknown Shelff
    // adds nothing.
    EXPECT_EQ(objects[0]->components().size(), 2u);
    EXPECT_EQ(around.problems,
              (std::vector<std::string>{
                  "a.xml:2: layer: there is no layer \"Nowhere\"", "a.xml:2: colour: object has no attribute colour",
                  "a.xml:4: there is no component class Shelff", "a.xml:7: there is no missing",
                  "a.xml:8: <Shelf> where an <object> or a <copy> is expected",
                  "a.xml:3: size: \"huge\" is not one of small, large", "a.xml:3: Shelf has no field wdth",
                  "a.xml:3: target: there is no object \"#nobody\" in this file", "a.xml:5: width: \"x\" is not a number",
                  "a.xml:5: slots: a Slot is an element of its own, not one text"}));
    // Broken XML is reported as a problem too and doesn't throw. Only the place is compared, not
    // the wording.
    readScene("<scene><object></scene>", "b.xml", around);
    EXPECT_TRUE(around.problems.back().starts_with("b.xml:1: "));
}

TEST(TextFile, ANameMustLeadToOneObject) {
    Texts around;
    // Two parts share the name hinge, so that name alone can't pick one.
    around.files["door"] =
        R"(<object name="Door"><object name="leaf"/><object name="hinge"/><object name="hinge"/></object>)";
    auto objects = readScene(R"(<scene>
  <copy of="door"/>
  <object name="Table"><Shelf target="#leaf"/><object name="leaf"/></object>
  <copy of="door" name="Gate"><Shelf target="#hinge"/><part at="hinge" active="false"/><part at="hinge[2]" active="false"/></copy>
  <object><Shelf target="#Door/hinge"/></object>
</scene>)",
                             "a.xml", around);
    EXPECT_EQ(objects[1]->get<Shelf>()->target, objects[1]->child(0)) << "what the file names itself comes first";
    // Children are counted from 0 but parts in a path from 1: after leaf at 0 come hinge[1] at 1
    // and hinge[2] at 2.
    EXPECT_FALSE(objects[2]->child(2).isSwitchedOn());
    // For "#hinge" just the hinges of Gate are offered, though Door has two of the same name: the
    // search begins in the copy that holds the reference.
    EXPECT_EQ(around.problems,
              (std::vector<std::string>{"a.xml:4: Gate has several parts \"hinge\"",
                                        "a.xml:4: target: \"#hinge\" may be any of #Gate/hinge[1], #Gate/hinge[2]",
                                        "a.xml:5: target: \"#Door/hinge\" may be any of #Door/hinge[1], #Door/hinge[2]"}));
}
