#include "game/core/CachedObject.h"
#include "tests/scene/SceneTest.h"

using namespace tess;

namespace {

class Spark : public Component {
    COMPONENT(Spark, Component)

public:
    int madeCount = 0, startCount = 0;

protected:
    void created() override { ++madeCount; }
    void start() override { ++startCount; }
};
void Spark::describe(Describe<Spark>&) {}

class CachedObjectTest : public SceneTest {
protected:
    CachedObjectTest() {
        auto root = std::make_unique<Object>("spark");
        root->add<Spark>();
        spark = make<Template>(std::move(root));
    }
    ~CachedObjectTest() override { CachedObject::ClearCache(); }
    Asset<Template> spark;
};

}

TEST_F(CachedObjectTest, HandsOutTheLastOneFirstAndRunsItsHandlersAgain) {
    Ref<Object> first = CachedObject::Instantiate(spark, {1, 0, 0});
    Ref<Object> second = CachedObject::Instantiate(spark, {2, 0, 0});
    frame();
    CachedObject::Destroy(first);
    CachedObject::Destroy(second);
    EXPECT_TRUE(first->isActive()) << "not at once";
    frame();
    frame();
    EXPECT_FALSE(first->isActive());
    Object& again = CachedObject::Instantiate(spark, {3, 0, 0});
    EXPECT_EQ(second, again);
    EXPECT_EQ(again.transform().position(), Vector3(3, 0, 0));
    EXPECT_EQ(again.get<Spark>()->madeCount, 2);
    EXPECT_EQ(again.get<Spark>()->startCount, 1);
    frame();
    EXPECT_EQ(again.get<Spark>()->startCount, 2);
}

TEST_F(CachedObjectTest, ALateOrDoubleHandBackDoesNothing) {
    Ref<Object> object = CachedObject::Instantiate(spark, zero);
    CachedObject::Destroy(object, 0.1f);
    CachedObject::Destroy(object);
    CachedObject::Destroy(object);
    frame();
    frame();
    EXPECT_EQ(object, CachedObject::Instantiate(spark, zero));
    EXPECT_FALSE(object == CachedObject::Instantiate(spark, zero)) << "it is there once";
    for (int i = 0; i < 10; ++i) frame();
    EXPECT_TRUE(object->isActive()) << "the first hand-back was for its earlier use";
}

TEST_F(CachedObjectTest, KeepsSoManyAndDestroysTheRest) {
    std::vector<Ref<Object>> objects;
    for (int i = 0; i < 258; ++i) objects.push_back(CachedObject::Instantiate(spark, zero));
    for (const auto& object : objects) CachedObject::Destroy(object);
    frame();
    frame();
    EXPECT_TRUE(objects[256]);
    EXPECT_FALSE(objects[257]);

    // A scene change takes the spares with it.
    world.setSceneSource([](const std::string&) { return std::vector<std::unique_ptr<Object>>(); });
    world.load("next");
    frame();
    EXPECT_FALSE(objects[0]);
    EXPECT_EQ(CachedObject::Instantiate(spark, zero).get<Spark>()->madeCount, 1);
}
