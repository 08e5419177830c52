#include "engine/assets/Bundle.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Template.h"
#include "tools/builder/Zip.h"

#include <gtest/gtest.h>

using namespace tess;

namespace {

Bytes bytesOf(std::string_view text) { return Bytes(text.begin(), text.end()); }

Asset<Bundle> pack(Color32 color) {
    return Bundle::open(builder::zip({{"icons/star.png", encodePng(Picture(2, 1, color))},
                                      {"gun.xml", bytesOf("<object name=\"gun\"><object name=\"muzzle\"/></object>")},
                                      {"street.scene", bytesOf("<scene><copy of=\"gun\"/></scene>")}}));
}

}

TEST(Bundle, WhatIsInUseOutlivesItsPack) {
    Asset<Bundle> first = pack({255, 0, 0, 255}), second = pack({0, 255, 0, 255});
    Asset<Texture> icon = findAsset<Texture>("star");
    EXPECT_EQ(icon, first->load<Texture>("icons/star")) << "by its path and by its bare name";
    EXPECT_FALSE(first->load<Template>("star")) << "not that kind";
    auto street = loadScene("street");

    first->end();
    EXPECT_FALSE(first);
    EXPECT_EQ(icon->picture().at(1, 0), (Color32{255, 0, 0, 255}));
    EXPECT_EQ(street.front()->madeFrom()->root().child(0).name(), "muzzle");
    EXPECT_EQ(findAsset<Texture>("star")->picture().at(1, 0), (Color32{0, 255, 0, 255})) << "now the other pack answers";

    releaseUnusedAssets();
    EXPECT_TRUE(findAsset<Texture>("star")) << "read anew when somebody asks for it";
    second->end();
    EXPECT_FALSE(findAsset<Texture>("star"));
    EXPECT_THROW(loadScene("street"), std::invalid_argument);
}

TEST(Bundle, RefusesWhatWasDamagedOnItsWay) {
    const Bytes whole = builder::zip({{"gun.xml", bytesOf("<object/>")}, {"notes/empty.txt", {}}});
    EXPECT_EQ(Bundle::open(whole)->read("gun.xml"), bytesOf("<object/>"));
    EXPECT_THROW(Bundle::open(whole)->read("gun"), std::runtime_error);
    for (size_t length = 0; length < whole.size(); ++length)
        EXPECT_ANY_THROW(Bundle::open(Bytes(whole.begin(), whole.begin() + ptrdiff_t(length)))) << length;
    // Names and dates may still pass, but no other content does, and nothing is read outside of the bytes.
    for (size_t place = 0; place < whole.size(); ++place) {
        Bytes damaged = whole;
        damaged[place] ^= 0xff;
        try {
            const Asset<Bundle> bundle = Bundle::open(damaged);
            bundle->check();
            if (bundle->contains("gun")) EXPECT_EQ(bundle->read("gun.xml"), bytesOf("<object/>")) << place;
        } catch (const std::exception&) {
        }
    }
}
