#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "tests/scene/SceneTest.h"

namespace tess {

class CameraTest : public SceneTest {
protected:
    Camera& camera = object("Eye").add<Camera>();
};

void expectNear(Vector3 found, Vector3 wanted, float tolerance = 1e-3f) {
    EXPECT_LT(glm::distance(found, wanted), tolerance) << found.x << ' ' << found.y << ' ' << found.z;
}

TEST_F(CameraTest, findsPlacesOnTheScreenWithoutADisplay) {
    camera.fieldOfView = 90;
    camera.transform().setPose({5, 2, 0}, rotationFromAngles({0, 90, 0}));    // towards +x

    expectNear(camera.toViewport({15, 2, 0}), {0.5f, 0.5f, 10});
    expectNear(camera.toScreen({15, 12, 0}),
               {screen().width() / 2, screen().height(), 10});    // 45 degrees up: the upper edge
    EXPECT_GT(camera.toViewport({15, 2, -1}).x, 0.5f);            // −z is on the right of who looks to +x
    EXPECT_FLOAT_EQ(camera.toViewport({1, 2, 0}).z, -4);

    expectNear(camera.fromScreen(camera.toScreen({12, 3, -4})), {12, 3, -4});
    Ray ray = camera.screenRay({screen().width() / 2, screen().height()});
    expectNear(ray.direction, normalized(Vector3(1, 1, 0)));
    expectNear(ray.at(0), {5.1f, 2.1f, 0});
}

TEST_F(CameraTest, keepsSizesWhenOrthographic) {
    camera.isOrthographic = true;
    camera.orthographicSize = 1;
    expectNear(camera.toViewport({0, 1, 3}), {0.5f, 1, 3});
    expectNear(camera.toViewport({0, 1, 300}), {0.5f, 1, 300});
    expectNear(camera.viewportRay({0.5f, 0}).direction, forward);
}

TEST_F(CameraTest, mainIsTheFirstLiveOneWithTheTag) {
    EXPECT_FALSE(Camera::main());
    Camera& second = object("Other").add<Camera>();
    camera.object().setTag("MainCamera");
    second.object().setTag("MainCamera");
    EXPECT_EQ(Camera::main(), camera);
    camera.object().setActive(false);
    EXPECT_EQ(Camera::main(), second);
}

}
