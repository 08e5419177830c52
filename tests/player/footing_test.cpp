#include "game/player/footing.h"

#include "tests/physics/PhysicsTest.h"

using namespace tess;

namespace {

// A floor, a kerb on it, and a thin rail that is as high as a man.
class Footing : public PhysicsTest {
protected:
    Footing() {
        solid("floor", {0, -0.5f, 0}).setSize({50, 1, 50});
        solid("kerb", {5.5f, 0.25f, 0}).setSize({1, 0.5f, 1});
        solid("rail", {0, 0.9f, 0}).setSize({4, 1.8f, 0.1f});
    }
};

}

TEST_F(Footing, CopiesStandWhereTheirOwnersDo) {
    struct Case {
        const char* where;
        Vector3 feet;
        bool stands;
    };
    const Case cases[] = {
        {"on the floor", {10, 0, 0}, true},
        {"on the rail", {0, 1.8f, 0}, true},
        {"on the rail, beside its middle", {0, 1.79f, 0.15f}, true},
        {"on the edge of the kerb", {4.9f, 0.49f, 0}, true},
        {"beside the rail", {0, 1, 0.42f}, false},
        {"above the floor", {10, 0.5f, 0}, false},
    };
    for (const Case& test : cases) {
        EXPECT_EQ(footing::stand(test.feet), test.stands) << test.where;
        Vector3 feet = test.feet;
        bool grounded = test.stands;
        for (int frame = 0; frame < 15; ++frame) feet += footing::step(feet, {0, grounded ? 0 : -0.02f, 0}, grounded);
        EXPECT_NEAR(feet.y, test.feet.y - (test.stands ? 0 : 0.3f), 0.02f) << test.where;
    }
}
