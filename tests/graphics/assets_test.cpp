#include "engine/assets/Bundle.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Model.h"
#include "tests/scene/SceneTest.h"
#include "tools/builder/Zip.h"

namespace tess {

class PictureAssetTest : public SceneTest {
protected:
    static Asset<Bundle> pack(std::map<std::string, Bytes> files) { return Bundle::open(builder::zip(files)); }
    static Bytes bytes(std::string_view text) { return {text.begin(), text.end()}; }
};

TEST_F(PictureAssetTest, anIconStaysAfterItsPackIsGone) {
    Picture star(2, 1);
    star.set(1, 0, {200, 100, 50, 7});
    Asset<Bundle> icons = pack({{"icons/star.png", encodePng(star)}});
    Asset<Texture> shown = icons->load<Texture>("star");
    ASSERT_TRUE(shown);
    icons->end();
    icons = {};
    EXPECT_EQ(shown->width(), 2);
    EXPECT_EQ(shown->picture().at(1, 0), (Color32{200, 100, 50, 7}));
}

TEST_F(PictureAssetTest, aMapsAssetsLiveUntilItsSceneIsGone) {
    Asset<Bundle> map =
        pack({{"yard.scene", bytes("<scene><object name='Post'><MeshRenderer mesh='post'/></object></scene>")},
              {"models/post.xml", bytes("<Model><box size='0.2 3 0.2'/></Model>")}});
    Asset<Bundle> next = pack({{"lobby.scene", bytes("<scene/>")}});
    world.setSceneSource(loadScene);
    world.load("yard");
    frame();
    Asset<Mesh> mesh = world.first<MeshRenderer>()->mesh;
    map->end();
    map = {};
    world.load("lobby");
    EXPECT_EQ(mesh->bounds().size.y, 3);
    EXPECT_GT(mesh->uses(), 1u);
    frame();
    EXPECT_EQ(mesh->uses(), 1u);    // the test's own
}

}
