/*
 * Dresses a bare figure in clothes from the real catalogue and checks which bones carry something
 * and which material the body has. A look is one text of numbers split by semicolons: the skin,
 * the wearer, then the clothes. The fixture loads the inventory first, because the bones to create
 * are read from it.
 */
#include "game/player/DressScript.h"

#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "game/core/Tess.h"
#include "game/server/InventoryScript.h"
#include "game/server/ResourceManager.h"
#include "tests/scene/SceneTest.h"

#include <algorithm>

using namespace tess;

namespace {

// A skeleton to dress in things of the real catalogue.
class DressTest : public SceneTest {
protected:
    DressTest() {
        setLogEcho(LogEcho::nothing);
        copy(content_[0]->load<Template>("data/Inventory"));
        for (const std::string& bone : Tess::IS->clothesTransforms) {
            // Only missing bones are added, so a name that occurs twice in the list still gives
            // one bone.
            if (!figure.findBelow(bone)) figure.addChild(bone);
        }
        body = figure.add<MeshRenderer>();
        dress = figure.add<DressScript>();
    }
    // The index in the catalogue serves as the number in a look. An unknown title gives -1, which
    // a look reads as an empty place.
    static int number(const std::string& title) {
        for (size_t i = 0; i < Tess::IS->dressItems.size(); ++i) {
            if (Tess::IS->dressItems[i]->title == title) return static_cast<int>(i);
        }
        return -1;
    }
    // The bones that something hangs on.
    std::string worn() {
        // Clothes taken off stay on their bones until destroyed objects are removed, and would
        // still be counted. The first four characters of a bone's name are cut from the result.
        world.removeDestroyed();
        std::string bones;
        for (Object* bone : figure.children()) {
            if (!bone->children().empty()) bones += bone->name().substr(4) + "; ";
        }
        return bones;
    }

    Asset<Bundle> content_[2] = {Bundle::open(TESSORA_BINARIES "/content/base.bundle"),
                                 Bundle::open(TESSORA_BINARIES "/content/assets5.bundle")};
    Object& figure = object("Figure");
    Ref<MeshRenderer> body;
    Ref<DressScript> dress;
};

}

TEST_F(DressTest, ALookIsASkinAndUpToSevenClothes) {
    const std::string cap = std::to_string(number("Cap")), boots = std::to_string(number("Boots"));
    // Skin 3 on wearer 1, with a cap, an empty place, boots that hang on both feet, and a number
    // beyond the catalogue that is passed over.
    dress->DressSkin("3;1;" + cap + ";-1;" + boots + ";99999");
    EXPECT_EQ(worn(), "Head; R Foot; L Foot; ");
    EXPECT_EQ(body->sharedMaterial(), Tess::RM().playerMaterialBlue[3]);
    // Seven empty places come before the cap, which is thus the eighth and isn't worn.
    dress->DressSkin("3;0;-1;-1;-1;-1;-1;-1;-1;" + cap);
    EXPECT_EQ(worn(), "");
    EXPECT_EQ(body->sharedMaterial(), Tess::RM().playerMaterial[3]);
    dress->DressSkin("3;-1;" + cap);
    EXPECT_EQ(worn(), "") << "who watches wears nothing";
}

TEST_F(DressTest, AllClothesCanBeSeen) {
    for (const Asset<DressDescObj>& clothes : Tess::IS->dressItems) {
        dress->DressSkin("0;1;" + std::to_string(clothes->id));
        EXPECT_NE(worn(), "") << clothes->title;
    }
}

TEST_F(DressTest, PeopleAreToldApartByTheirColours) {
    // Returns a copy of the colour, so two results can be compared although the second call
    // dresses the same figure anew.
    auto colourOf = [&](const char* paint, int skin, int wearer) {
        dress->DressSkin(std::to_string(skin) + ';' + std::to_string(wearer));
        const List<Paint>& paints = body->sharedMaterial()->paints;
        return std::ranges::find(paints, paint, &Paint::name)->color;
    };
    constexpr int field = 0, lab = 2, red = wearer::dyed, blue = wearer::dyed + 1;
    EXPECT_EQ(colourOf("tunic", field, red), colourOf("tunic", lab, red));
    EXPECT_NE(colourOf("tunic", lab, red), colourOf("tunic", lab, blue));
    EXPECT_EQ(colourOf("skin", lab, red), colourOf("skin", lab, wearer::people)) << "the face stays";

    List<Color> newcomers;
    // Eight accounts in a row must get eight different shirts.
    for (int account = 17; account < 25; ++account) {
        const Color shirt = colourOf("tunic", field, Tess::IS->wearerOf(field, account));
        EXPECT_EQ(std::ranges::count(newcomers, shirt), 0) << account;
        newcomers.push_back(shirt);
    }
    EXPECT_EQ(Tess::IS->wearerOf(lab, 17), wearer::people) << "what was bought looks as it was bought";
}

TEST_F(DressTest, WhatCannotBeReadTakesTheClothesOff) {
    dress->DressSkin("0;1;" + std::to_string(number("Cap")));
    EXPECT_EQ(worn(), "Head; ");
    // The skin isn't a number, so the call throws, but the cap from before must be gone all the
    // same.
    EXPECT_ANY_THROW(dress->DressSkin("nobody;1;0"));
    EXPECT_EQ(worn(), "");
}
