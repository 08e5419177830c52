#include "game/player/DressScript.h"

#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/graphics/MeshRenderer.h"
#include "game/core/Tess.h"
#include "game/server/InventoryScript.h"
#include "game/server/ResourceManager.h"
#include "tests/scene/SceneTest.h"

using namespace tess;

namespace {

// A skeleton to dress in things of the real catalogue.
class DressTest : public SceneTest {
protected:
    DressTest() {
        setLogEcho(LogEcho::nothing);
        copy(content_[0]->load<Template>("data/Inventory"));
        for (const std::string& bone : Tess::IS->clothesTransforms) {
            if (!figure.findBelow(bone)) figure.addChild(bone);
        }
        body = figure.add<MeshRenderer>();
        dress = figure.add<DressScript>();
    }
    static int number(const std::string& title) {
        for (size_t i = 0; i < Tess::IS->dressItems.size(); ++i) {
            if (Tess::IS->dressItems[i]->title == title) return static_cast<int>(i);
        }
        return -1;
    }
    // The bones that something hangs on.
    std::string worn() {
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
    dress->DressSkin("3;1;" + cap + ";-1;" + boots + ";99999");
    EXPECT_EQ(worn(), "Head; R Foot; L Foot; ");
    EXPECT_EQ(body->sharedMaterial(), Tess::RM().playerMaterialBlue[3]);
    dress->DressSkin("3;0;-1;-1;-1;-1;-1;-1;-1;" + cap);
    EXPECT_EQ(worn(), "");
    EXPECT_EQ(body->sharedMaterial(), Tess::RM().playerMaterial[3]);
    dress->DressSkin("3;2;" + cap);
    EXPECT_EQ(worn(), "") << "only people and zombies have clothes";
}

TEST_F(DressTest, WhatCannotBeReadTakesTheClothesOff) {
    dress->DressSkin("0;1;" + std::to_string(number("Cap")));
    EXPECT_EQ(worn(), "Head; ");
    EXPECT_ANY_THROW(dress->DressSkin("nobody;1;0"));
    EXPECT_EQ(worn(), "");
}
