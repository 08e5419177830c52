#include "engine/base/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Model.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/drawing.h"
#include "tests/scene/SceneTest.h"

namespace tess {

// Draws in memory, so it runs where there is no display.
class DrawingTest : public SceneTest {
protected:
    DrawingTest() { camera.backdrop = Backdrop::color; }

    Picture draw() {
        drawCameras();
        return decodePicture(captureScreen());
    }

    Screen screen{{.kind = Screen::Kind::offscreen, .size = {64, 64}}};
    Camera& camera = object("Eye").add<Camera>();
};

// A square of one metre that looks to −z, at the camera.
Asset<Mesh> square(std::vector<Color32> colors = {}) {
    Asset<Mesh> mesh = make<Mesh>();
    mesh->setPositions({{-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}});
    mesh->setUvs({{0, 0}, {0, 1}, {1, 1}, {1, 0}});
    mesh->setColors(std::move(colors));
    mesh->setTriangles({0, 1, 2, 2, 3, 0, 0, 0, 0});
    mesh->recomputeNormals();
    return mesh;
}

TEST_F(DrawingTest, stillThingsAreDrawnOnceAndHideOthersAsBefore) {
    constexpr int still = 8;
    auto add = [&](Vector3 place, Color color) -> MeshRenderer& {
        Object& shown = object("Square");
        shown.transform().setPosition(place);
        MeshRenderer& renderer = shown.add<MeshRenderer>();
        renderer.mesh = square();
        renderer.setMaterial(make<Material>(Asset<Texture>(), Shader::flat));
        renderer.material()->color = color;
        return renderer;
    };
    MeshRenderer& wall = add({0, 0.2f, 2}, {1, 0, 0, 1});
    wall.object().setLayer(still);
    MeshRenderer& before = add({-0.3f, 0, 1.5f}, {0, 1, 0, 1});
    add({0.4f, 0, 2.5f}, {0, 0, 1, 1});
    auto expectTheSame = [&] {
        camera.stillLayers = 0;
        const Picture wanted = draw();
        camera.stillLayers = 1 << still;
        for (int frame = 0; frame < 3; ++frame) EXPECT_EQ(draw().pixels, wanted.pixels) << "frame " << frame;
    };
    for (int level : {1, 0}) {
        setQualityLevel(level);
        expectTheSame();
        const int triangles = lastDrawCounts().triangles;
        EXPECT_EQ(triangles, screen.isSoftware() ? 4 : 6);
        before.transform().setPosition({0.3f, 0.1f, 1.5f});
        expectTheSame();
        wall.material()->color = {1, 1, 0, 1};
        expectTheSame();
    }
    setQualityLevel(2);
}

TEST_F(DrawingTest, frontFacesAreClockwiseAndTexturesStandUpright) {
    Picture quarters(2, 2);
    quarters.set(0, 0, {255, 0, 0, 255});    // lower left
    quarters.set(1, 1, {0, 0, 255, 255});    // upper right
    Asset<Texture> texture = make<Texture>(quarters);
    texture->smooth = false;

    Object& shown = object("Square");
    shown.transform().setPosition({0, 0, 1});
    MeshRenderer& renderer = shown.add<MeshRenderer>();
    renderer.mesh = square();
    renderer.setMaterial(make<Material>(texture, Shader::flat));
    Picture seen = draw();
    EXPECT_EQ(seen.at(24, 24), (Color32{255, 0, 0, 255}));
    EXPECT_EQ(seen.at(40, 40), (Color32{0, 0, 255, 255}));
    EXPECT_EQ(seen.at(2, 2), (Color32{0, 0, 0, 255}));

    shown.transform().setLocalScale({-1, 1, 1});    // mirrored, and still a front
    EXPECT_EQ(draw().at(40, 24), (Color32{255, 0, 0, 255}));
    shown.transform().setLocalScale(one);
    shown.transform().setLocalAngles({0, 180, 0});
    EXPECT_EQ(draw().at(24, 24), (Color32{0, 0, 0, 255}));
}

TEST_F(DrawingTest, camerasDrawOverEachOtherAndIntoTextures) {
    Object& shown = object("Square");
    shown.setLayer(3);
    shown.transform().setPosition({0, 0, 1});
    MeshRenderer& renderer = shown.add<MeshRenderer>();
    renderer.mesh = square();
    renderer.setMaterial(make<Material>(nullptr, Shader::flat));
    camera.color = {0, 1, 0, 1};
    camera.showLayer(3, false);

    Camera& second = object("Second").add<Camera>();
    second.order = 1;
    second.backdrop = Backdrop::picture;
    Picture seen = draw();
    EXPECT_EQ(seen.at(2, 2), (Color32{0, 255, 0, 255}));
    EXPECT_EQ(seen.at(32, 32), (Color32{255, 255, 255, 255}));

    second.backdrop = Backdrop::color;
    second.color = {1, 0, 0, 1};
    second.target = make<RenderTexture>(32, 32);
    EXPECT_EQ(draw().at(32, 32), (Color32{0, 255, 0, 255}));
    Batch batch;
    batch.use(second.target);
    batch.clip(Rect{0, 0, 64, 32});
    batch.add(Rect{0, 0, 64, 64});
    drawInPixels(batch);
    seen = decodePicture(captureScreen());
    EXPECT_EQ(seen.at(2, 2), (Color32{255, 0, 0, 255}));
    EXPECT_EQ(seen.at(32, 30), (Color32{255, 255, 255, 255}));
    EXPECT_EQ(seen.at(32, 34), (Color32{0, 255, 0, 255}));
}

TEST_F(DrawingTest, aPictureChangesWhileItIsShown) {
    Object& shown = object("Square");
    shown.transform().setPosition({0, 0, 1});
    MeshRenderer& renderer = shown.add<MeshRenderer>();
    renderer.mesh = square();
    Asset<Texture> texture = plainTexture({255, 0, 0, 255});
    renderer.setMaterial(make<Material>(texture, Shader::flat));
    EXPECT_EQ(draw().at(32, 32), (Color32{255, 0, 0, 255}));
    texture->load(encodePng(Picture(3, 5, {0, 0, 255, 255})));
    EXPECT_EQ(draw().at(32, 32), (Color32{0, 0, 255, 255}));
}

TEST_F(DrawingTest, tilesShowNothingOfTheirNeighbours) {
    Picture atlas(32, 32, {0, 255, 0, 255});
    for (int y = 16; y < 32; ++y) {
        for (int x = 16; x < 32; ++x) atlas.set(x, y, {255, 0, 0, 255});
    }
    Asset<Texture> texture = make<Texture>(atlas);
    texture->tilesInRow = 2;
    Asset<Mesh> wall = square();
    wall->setUvs({{0.5f, 0.5f}, {0.5f, 1}, {1, 1}, {1, 0.5f}});
    Object& shown = object("Wall");
    MeshRenderer& renderer = shown.add<MeshRenderer>();
    renderer.mesh = wall;
    renderer.setMaterial(make<Material>(texture, Shader::flat));
    for (float distance : {0.7f, 2.f, 9.f}) {    // also where the smaller copies are shown
        shown.transform().setPose({0.3f, 0, distance}, rotationFromAngles({10, 50, 5}));
        Picture seen = draw();
        int red = 0;
        for (size_t i = 0; i < seen.pixels.size(); i += 4) {
            EXPECT_EQ(seen.pixels[i + 1], 0);
            red += seen.pixels[i] == 255;
        }
        EXPECT_GT(red, 3);
    }
}

// A wall and a window before its right half are one mesh; a spark between them shows, whether it is drawn before or after.
TEST_F(DrawingTest, panesHideNothing) {
    Picture atlas(32, 32, {255, 0, 0, 255});
    for (int y = 16; y < 32; ++y) {
        for (int x = 16; x < 32; ++x) atlas.set(x, y, {0, 255, 0, 64});
    }
    Asset<Texture> texture = make<Texture>(atlas);
    texture->tilesInRow = 2;
    Asset<Mesh> house = make<Mesh>();
    house->setPositions({{-4, -4, 3}, {-4, 4, 3}, {4, 4, 3}, {4, -4, 3}, {0, -1, 1}, {0, 1, 1}, {1, 1, 1}, {1, -1, 1}});
    house->setUvs({{0, 0}, {0, 0.5f}, {0.5f, 0.5f}, {0.5f, 0}, {0.5f, 0.5f}, {0.5f, 1}, {1, 1}, {1, 0.5f}});
    house->setTriangles({0, 1, 2, 2, 3, 0, 4, 5, 6, 6, 7, 4});
    house->recomputeNormals();
    MeshRenderer& renderer = object("House").add<MeshRenderer>();
    renderer.mesh = house;
    renderer.setMaterial(make<Material>(texture, Shader::panes));

    Object& spark = object("Spark");
    spark.transform().setPosition({0, 0, 2});
    MeshRenderer& shown = spark.add<MeshRenderer>();
    shown.mesh = square();
    shown.setMaterial(make<Material>(plainTexture({0, 0, 255, 255}), Shader::glow));
    for (int order : {0, 1}) {
        shown.order = order;
        Picture seen = draw();
        EXPECT_EQ(seen.at(28, 32).b, 255) << order;
        EXPECT_GT(seen.at(36, 32).b, 150) << order;
        EXPECT_GT(seen.at(36, 32).g, seen.at(28, 32).g) << order;
        EXPECT_GT(seen.at(36, 32).r, 100) << order;
    }
}

TEST_F(DrawingTest, everyQualityLevelShowsTheScene) {
    Object& shown = object("Square");
    shown.transform().setPosition({0, 0, 1});
    MeshRenderer& renderer = shown.add<MeshRenderer>();
    renderer.mesh = square();
    renderer.setMaterial(make<Material>(plainTexture({255, 0, 0, 255}), Shader::flat));
    for (int level = qualityLevels - 1; level >= 0; --level) {
        setQualityLevel(level);
        Picture seen = draw();
        EXPECT_EQ(seen.at(32, 32), (Color32{255, 0, 0, 255})) << level;
        EXPECT_EQ(seen.at(1, 62), (Color32{0, 0, 0, 255})) << level;
    }
    setQualityLevel(5);
    EXPECT_EQ(qualityLevel(), 2);
}

TEST_F(DrawingTest, brokenMeshesAndPicturesHarmNothingElse) {
    setLogEcho(LogEcho::nothing);
    Asset<Mesh> broken = square();
    broken->setTriangles({0, 1, 99});
    Bytes half = encodePng(Picture(40, 40, {255, 0, 0, 255}));
    half.resize(half.size() / 2);
    auto show = [&](Asset<Mesh> mesh, float x, Asset<Texture> texture) {
        Object& shown = object("Square");
        shown.transform().setPosition({x, 0, 2});
        MeshRenderer& renderer = shown.add<MeshRenderer>();
        renderer.mesh = mesh;
        renderer.setMaterial(make<Material>(texture, Shader::flat));
    };
    show(broken, -0.6f, nullptr);
    show(square(), 0, make<Texture>(half));
    show(square(), 0.6f, plainTexture({0, 0, 255, 255}));
    EXPECT_EQ(draw().at(50, 32), (Color32{0, 0, 255, 255}));
}

// All sides of a box that look to the camera show, also where the camera stands beside it.
TEST_F(DrawingTest, orthographicCamerasSeeTheSidesThatFaceThem) {
    camera.isOrthographic = true;
    camera.orthographicSize = 2;
    camera.transform().setPose({3, 3, -3}, lookRotation({-1, -1, 1}));
    Asset<Model> box = make<Model>();
    box->boxes = {ModelBox{.at = {0, 0.2f, 0}}};
    object("Box").add<MeshRenderer>().mesh = box;
    Picture seen = draw();
    int covered = 0;
    for (size_t i = 0; i < seen.pixels.size(); i += 4) covered += seen.pixels[i] > 0;
    EXPECT_NEAR(covered, 16 * 16 * std::sqrt(3), 25);    // of a cube seen along its diagonal
}

TEST_F(DrawingTest, theScreenTakesAnotherSize) {
    camera.color = {0, 1, 0, 1};
    screen.setSize({200, 100});
    screen.present();
    Picture seen = draw();
    ASSERT_EQ(seen.width, 200);
    EXPECT_EQ(seen.at(199, 99), (Color32{0, 255, 0, 255}));
    screen.setFullScreen(true);
    EXPECT_TRUE(screen.isFullScreen());
    EXPECT_EQ(screen.resolutions(), std::vector{Resolution(200, 100)});
}

}
