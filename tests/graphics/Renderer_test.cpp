#include "engine/graphics/BodyRenderer.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "tests/scene/SceneTest.h"

namespace tess {

class RendererTest : public SceneTest {
protected:
    // The draw list of a camera at zero that looks along +z.
    DrawList seen(uint32_t layers = ~0u) {
        DrawList list(View(Matrix4(1), perspective(60, 1, 0.1f, 100), zero, forward));
        list.collect(layers);
        list.sort();
        return list;
    }

    static Asset<Model> figure() {
        Asset<Model> model = make<Model>();
        ModelBone body{.name = "body", .at = {0, 1, 0}, .box = {ModelBox{.at = {0, 1, 0}}}};
        body.bone.push_back({.name = "right arm",
                             .twin = "left arm",
                             .at = {0.6f, 1.5f, 0},
                             .box = {ModelBox{.at = {0.6f, 1, 0}, .size = {0.2f, 0.6f, 0.2f}}}});
        model->bones = {body};
        return model;
    }
};

TEST_F(RendererTest, bodyFollowsItsBonesAndShowsWhileTheyAreInactive) {
    Object& man = object("Man");
    man.transform().setPosition({0, 0, 5});
    BodyRenderer& body = man.add<BodyRenderer>();
    body.setModel(figure());

    Ref<Object> arm = man.find("bones/body/left arm");
    ASSERT_TRUE(arm);
    EXPECT_EQ(arm->transform().position(), Vector3(-0.6f, 1.5f, 5));
    body.bones()->setActive(false);
    arm->transform().setLocalAngles({0, 0, 180});

    DrawList list = seen();
    ASSERT_EQ(list.items().size(), 1u);
    const DrawList::Item& item = list.items()[0];
    ASSERT_EQ(item.boneCount, 4u);    // the man, his body and two arms
    Vector4 hand = list.bones(item)[3] * Vector4(-0.6f, 1, 0, 1);
    EXPECT_NEAR(hand.y, 2, 1e-4f);    // the arm points up now

    body.setEnabled(false);
    EXPECT_TRUE(seen().items().empty());
}

TEST_F(RendererTest, ownMaterialIsMadeAtTheFirstWrite) {
    Asset<Material> shared = make<Material>();
    MeshRenderer &a = object("a").add<MeshRenderer>(), &b = object("b").add<MeshRenderer>();
    a.setMaterial(shared);
    b.setMaterial(shared);
    a.material()->color = {1, 0, 0, 1};
    EXPECT_EQ(b.sharedMaterial(), shared);
    EXPECT_EQ(shared->color, Color{});
    EXPECT_EQ(a.material(), a.sharedMaterial());
    b.setMaterial(a.sharedMaterial());
    EXPECT_EQ(b.sharedMaterial()->color, (Color{1, 0, 0, 1}));
}

TEST_F(RendererTest, drawsWhatTheCameraSeesInOrder) {
    Asset<Mesh> mesh = figure();
    auto show = [&](std::string name, Vector3 at, Shader shader) -> MeshRenderer& {
        Object& shown = object(std::move(name));
        shown.transform().setPosition(at);
        MeshRenderer& renderer = shown.add<MeshRenderer>();
        renderer.mesh = mesh;
        renderer.setMaterial(make<Material>(nullptr, shader));
        return renderer;
    };
    MeshRenderer& far = show("far", {0, 0, 50}, Shader::solid);
    MeshRenderer& glass = show("glass", {0, 0, 5}, Shader::blended);
    MeshRenderer& water = show("water", {0, 0, 30}, Shader::blended);
    MeshRenderer& near = show("near", {0, 0, 10}, Shader::solid);
    MeshRenderer& behind = show("behind", {0, 0, -10}, Shader::solid);
    show("layer", {0, 0, 10}, Shader::solid).object().setLayer(5);

    std::vector<const Material*> drawn;
    DrawList list = seen(~(1u << 5));
    for (const DrawList::Item& item : list.items()) drawn.push_back(item.material);
    auto of = [](MeshRenderer& renderer) { return renderer.sharedMaterial().get(); };
    EXPECT_EQ(drawn, (std::vector<const Material*>{of(near), of(far), of(water), of(glass)}));
    EXPECT_TRUE(near.isVisible());
    EXPECT_FALSE(behind.isVisible());
}

// Cubes at zero and beside it, the second one in the shade.
TEST_F(RendererTest, modelsTakeTheLightOfTheFloorTheyStandOn) {
    MeshArrays floor;
    for (float x : {0.f, 1.f}) {
        uint32_t first = uint32_t(floor.positions.size());
        floor.positions.insert(floor.positions.end(),
                               {{x - 0.5f, 0, 4.5f}, {x - 0.5f, 0, 5.5f}, {x + 0.5f, 0, 5.5f}, {x + 0.5f, 0, 4.5f}});
        floor.normals.resize(floor.positions.size(), up);
        floor.colors.resize(floor.positions.size(), x == 0 ? Color32{255, 255, 255, 255} : Color32{51, 51, 102, 255});
        for (uint32_t corner : {0, 1, 2, 2, 3, 0}) floor.triangles.push_back(first + corner);
    }
    MeshRenderer& cubes = object("Cubes").add<MeshRenderer>();
    cubes.mesh = make<Mesh>(floor);
    cubes.setMaterial(make<Material>(make<Tiles>(List<Paint>{Paint{}})));
    BodyRenderer& body = object("Man").add<BodyRenderer>();
    body.setModel(figure());
    body.transform().setPosition({1.4f, 0.1f, 5});
    auto lightOnMan = [&] {
        DrawList list = seen();
        for (const DrawList::Item& item : list.items()) {
            if (item.boneCount) return item.light;
        }
        return zero;
    };
    EXPECT_NEAR(lightOnMan().z, 0.5f, 0.01f);    // never darker than that
    body.transform().setPosition({-0.4f, 0.1f, 5});
    for (int i = 0; i < 100; ++i) {
        frame();
        lightOnMan();
    }
    EXPECT_NEAR(lightOnMan().z, 1, 0.01f);
}

}
