#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/assets/TextFile.h"
#include "engine/base/Log.h"
#include "tests/scene/SceneTest.h"

#include <map>

namespace tess {

namespace {

// Hears what clips call, and turns the chest late, as the aim of a player does.
class Listener : public Component {
    COMPONENT(Listener, Component)

public:
    std::string heard;
    Ref<Object> twisted;
    void Step() { heard += "step "; }
    void Hit() { heard += "hit "; }

protected:
    void lateUpdate() override {
        if (twisted) twisted->transform().turn({0, 30, 0});
    }
};

void Listener::describe(Describe<Listener>& listener) {
    listener.method("Step", &Listener::Step).method("Hit", &Listener::Hit);
}

struct Texts : FileSurroundings {
    std::map<std::string, Asset<Resource>> assets;
    std::vector<std::string> problems;
    Asset<Resource> asset(const std::string& path, const Type&) override { return assets.at(path); }
    void problem(const Problem& problem) override { problems.push_back(problem.text); }
    template<class T>
    Asset<T> read(const std::string& path, const char* xml) {
        Asset<Resource> made = readResource(xml, path, *this);
        made->setPath(path);
        assets[path] = made;
        return made.as<T>();
    }
};

}

class AnimationTest : public SceneTest {
protected:
    AnimationTest() {
        for (const char* name : {"Rig L Arm", "Rig R Arm", "Rig Chest"}) figure.addChild(name);
        texts.read<AnimationClip>("wave", R"(
            <AnimationClip length="1">
              <turn part="Rig R Arm" ease="linear" keys="0: 0 0 0, 1: -90 0 0"/>
              <event at="0.5" call="Hit"/>
            </AnimationClip>)");
        texts.read<AnimationClip>("walk", R"(
            <AnimationClip length="0.4" loop="true">
              <turn part="Rig L Arm" ease="linear" mirror="0.5" keys="0: 0 5 0, 0.2: 40 5 0"/>
              <move part="Rig Chest" ease="linear" keys="0: 0, 0.2: 0.1"/>
              <event at="0" call="Step"/>
            </AnimationClip>)");
    }
    void TearDown() override { EXPECT_EQ(texts.problems, std::vector<std::string>()); }

    void frames(int count, double seconds = 0.1) {
        for (int i = 0; i < count; ++i) frame(seconds);
    }
    Vector3 angles(const char* part) {
        Vector3 angles = figure.find(part)->transform().localAngles();
        for (int i = 0; i < 3; ++i) angles[i] = std::round(angleDifference(0, angles[i]));
        return angles;
    }

    Texts texts;
    Object& figure = object("figure");
    Listener& listener = figure.add<Listener>();
};

TEST_F(AnimationTest, AClipMovesItsPartsAndCallsItsObject) {
    ClipPlayer& player = figure.add<ClipPlayer>();
    player.clips = {texts.assets["wave"].as<AnimationClip>(), texts.assets["walk"].as<AnimationClip>()};
    EXPECT_FALSE(player.play("dance"));
    player.setSpeed("wave", 2);
    player.play("wave");
    frames(2);
    EXPECT_EQ(angles("Rig R Arm"), Vector3(-36, 0, 0));
    EXPECT_EQ(listener.heard, "");
    frames(1);
    EXPECT_EQ(listener.heard, "hit ");
    EXPECT_TRUE(player.isPlaying("wave") && player.isPlaying() && !player.isPlaying("walk"));
    frames(3);
    EXPECT_FALSE(player.isPlaying());
    EXPECT_EQ(angles("Rig R Arm"), Vector3(-90, 0, 0)) << "it stays where the clip has left it";
    player.rewind("wave");
    EXPECT_EQ(angles("Rig R Arm"), Vector3(0, 0, 0));
    EXPECT_FALSE(player.isPlaying());
    EXPECT_EQ(player.length("wave"), 1);
}

TEST_F(AnimationTest, ALoopMirrorsLimbsAndCallsOnEachRound) {
    ClipPlayer& player = figure.add<ClipPlayer>();
    player.play(texts.assets["walk"].as<AnimationClip>());
    figure.find("Rig Chest")->transform().setLocalPosition({0, 1, 0});
    frames(2);
    EXPECT_EQ(angles("Rig L Arm"), Vector3(40, 5, 0));
    EXPECT_EQ(angles("Rig R Arm"), Vector3(0, -5, 0));
    frames(1);
    EXPECT_EQ(angles("Rig L Arm"), Vector3(20, 5, 0)) << "back to the first key";
    EXPECT_FLOAT_EQ(figure.find("Rig Chest")->transform().localPosition().y, 0.05f) << "against the pose of its first play";
    frames(6);
    EXPECT_EQ(listener.heard, "step step step ");
}

TEST_F(AnimationTest, AFigureWalksAndShootsAtTheSameTime) {
    Animator& animator = figure.add<Animator>();
    animator.setController(texts.read<AnimatorController>("figure", R"(
        <AnimatorController floats="Speed" triggers="Shoot" bools="Wall">
          <layer name="legs">
            <state name="stand"> <go to="walk" when="Speed above 0.5 and not Wall" blend="0.2"/> </state>
            <state name="walk" clip="walk" speedBy="Speed"> <go to="stand" when="Speed below 0.5" blend="0"/> </state>
          </layer>
          <layer name="arms">
            <state name="free"/>
            <state name="shoot" clip="wave"> <go to="free" when="end" blend="0.1"/> </state>
            <go to="shoot" when="Shoot" blend="0"/>
          </layer>
        </AnimatorController>)"));
    animator.setBool("Wall", true);
    animator.setFloat("Speed", 1);
    frames(1);
    EXPECT_EQ(animator.states(), "stand free");
    animator.setBool("Wall", false);
    animator.setTrigger("Shoot");
    frames(1);
    EXPECT_EQ(animator.states(), "walk shoot");
    frames(1);
    EXPECT_EQ(angles("Rig L Arm").x, 10) << "half of the walk, half of standing";
    EXPECT_EQ(angles("Rig R Arm").x, -9) << "the arms' layer has the last word";
    frames(5);
    EXPECT_EQ(listener.heard, "step step hit ");
    frames(4);
    EXPECT_EQ(animator.states(), "walk free") << "a trigger is used once";
    animator.setFloat("Speed", 0);
    frames(2);
    EXPECT_EQ(angles("Rig L Arm").x, 0);
}

TEST_F(AnimationTest, ClipsAreMixedByTwoParameters) {
    Animator& animator = figure.add<Animator>();
    texts.read<AnimationClip>("left",
                              R"(<AnimationClip length="1"><turn part="Rig Chest" keys="0: 0 0 20"/></AnimationClip>)");
    texts.read<AnimationClip>("ahead",
                              R"(<AnimationClip length="1"><turn part="Rig Chest" keys="0: 20 0 0"/></AnimationClip>)");
    texts.read<AnimationClip>("rest",
                              R"(<AnimationClip length="1"><turn part="Rig Chest" keys="0: 0 0 0"/></AnimationClip>)");
    animator.setController(texts.read<AnimatorController>("figure", R"(
        <AnimatorController floats="X Z">
          <layer> <state by="X Z">
            <mix clip="rest" at="0 0"/> <mix clip="left" at="-4 0"/> <mix clip="ahead" at="0 4"/>
          </state> </layer>
        </AnimatorController>)"));
    for (auto [x, z, angles] :
         {std::tuple(0, 0, Vector3(0)), {-4, 0, Vector3(0, 0, 20)}, {0, 4, Vector3(20, 0, 0)}, {0, 2, Vector3(10, 0, 0)}}) {
        animator.setFloat("X", static_cast<float>(x));
        animator.setFloat("Z", static_cast<float>(z));
        frames(1);
        EXPECT_EQ(this->angles("Rig Chest"), angles);
    }
}

TEST_F(AnimationTest, ALateTurnIsDrawnAndForgotten) {
    Animator& animator = figure.add<Animator>();
    animator.chest = "Rig Chest";
    listener.twisted = animator.bone(Bone::chest);
    animator.setController(
        texts.read<AnimatorController>("none", "<AnimatorController><layer><state/></layer></AnimatorController>"));
    frames(3);
    EXPECT_EQ(angles("Rig Chest"), Vector3(0, 30, 0));
}

TEST_F(AnimationTest, AHeadLooksAsFarAsANeckCanTurn) {
    Animator& animator = figure.add<Animator>();
    EXPECT_FALSE(animator.isHumanoid());
    animator.head = "Rig Chest";
    figure.transform().setLocalAngles({0, 90, 0});
    animator.lookAt({5, 5, 0});
    EXPECT_EQ(angles("Rig Chest"), Vector3(-45, 0, 0));
    animator.lookAt({0, 0, 5});
    EXPECT_EQ(angles("Rig Chest"), Vector3(0, -75, 0)) << "a quarter to the left is too far";
}

TEST_F(AnimationTest, AnUnknownParameterGivesOneWarningAndNoEffect) {
    std::vector<std::string> lines;
    setLogEcho(LogEcho::nothing);
    setLogReceiver([&](const std::string& text, const std::string&, LogKind) { lines.push_back(text); });
    Animator& animator = figure.add<Animator>();
    animator.setController(texts.read<AnimatorController>("dummy", R"(<AnimatorController triggers="Kicked"/>)"));
    animator.setInt("Kicked", 0);
    animator.setInt("Kicked", 0);
    animator.setTrigger("Kicked");
    deliverLog();
    setLogReceiver({});
    EXPECT_EQ(lines, std::vector<std::string>{"dummy has no int Kicked"});
}

TEST_F(AnimationTest, MistakesInTextFilesAreTold) {
    texts.read<AnimationClip>("a",
                              R"(<AnimationClip length="1"><turn part="Neck" mirror="0" keys="0: 1"/></AnimationClip>)");
    texts.read<AnimationClip>("b", R"(<AnimationClip><move part="Neck" keys="0: 1 2 3, 1: 1"/></AnimationClip>)");
    texts.read<AnimatorController>(
        "c", R"(<AnimatorController><layer name="x"><state><go to="y" when="end"/></state></layer></AnimatorController>)");
    texts.read<AnimatorController>(
        "d", R"(<AnimatorController><layer><state name="y"/><go to="y" when="Speed over 3"/></layer></AnimatorController>)");
    EXPECT_EQ(texts.problems,
              (std::vector<std::string>{"\"Neck\" has no side to mirror", "keys: \" 1: 1\" has 1 numbers",
                                        "layer x has no state y",
                                        "when: \"Speed over 3\" is no condition: write \"Speed above 0.2 and not Wall\""}));
    texts.problems.clear();
}

}
