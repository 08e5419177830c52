#include "engine/assets/Bundle.h"
#include "tests/scene/SceneTest.h"
#include "tools/builder/Builder.h"

#include <fstream>

using namespace tess;
using namespace tess::builder;
namespace fs = std::filesystem;

namespace {

struct Shout : Resource {
    RECORD(Shout, Resource)

public:
    std::string text;
};
void Shout::describe(Describe<Shout>&) {}

class Crier : public Component {
    COMPONENT(Crier, Component)

public:
    Asset<Shout> shout;
    Ref<Crier> other;
};
void Crier::describe(Describe<Crier>& crier) { crier.field("shout", &Crier::shout).field("other", &Crier::other); }

Asset<Resource> readShout(Bytes bytes, const std::string&) {
    auto shout = make<Shout>();
    shout->text.assign(bytes.begin(), bytes.end());
    return shout;
}
const AssetReader reader("shout", &Shout::staticType, readShout);

// A whisper file names the file with its words.
void buildShout(Source& source) {
    std::string words = source.read(source.text());
    for (char& letter : words) letter = static_cast<char>(std::toupper(letter));
    source.write("shout", Bytes(words.begin(), words.end()));
}
const Recipe recipe("whisper", buildShout);

class BuilderTest : public SceneTest {
protected:
    BuilderTest() : project(fs::temp_directory_path() / ("tessora-builder-" + std::to_string(getpid()))) {
        write("content/words.txt", "hello");
        write("content/sounds/hi.whisper", "words.txt");
        write("content/crier.xml", R"(<object name="crier"><Crier shout="hi"/></object>)");
        write("content/maps/square.xml", R"(<scene><copy of="crier"/></scene>)");
        write("content/bundles.txt", "square: maps/square");
    }
    ~BuilderTest() { fs::remove_all(project); }

    void write(const std::string& file, const std::string& text) {
        fs::create_directories((project / file).parent_path());
        std::ofstream(project / file) << text;
    }
    size_t build() {
        Builder builder(project, project / "out");
        bool good = builder.build();
        for (const Problem& problem : builder.problems()) problems += problem.message() + "\n";
        EXPECT_EQ(good, builder.problems().empty());
        return builder.builtCount();
    }

    fs::path project;
    std::string problems;
};

}

TEST_F(BuilderTest, BuildsWhatChangedAndTheGameReadsIt) {
    EXPECT_EQ(build(), 3u);
    EXPECT_EQ(build(), 0u);
    write("content/words.txt", "good day");
    EXPECT_EQ(build(), 1u) << "a file that a source has read counts as well";
    EXPECT_EQ(problems, "");

    Asset<Bundle> base = Bundle::open((project / "out/base.bundle").string());
    Asset<Bundle> square = Bundle::open((project / "out/square.bundle").string());
    EXPECT_TRUE(base->contains("sounds/hi") && base->contains("hi") && !base->contains("square"));
    EXPECT_FALSE(base->load<Template>("hi")) << "another kind is none";
    world.setSceneSource(loadScene);
    world.load("square");
    world.switchScenes();
    EXPECT_EQ(world.first<Crier>()->shout->text, "GOOD DAY");

    // Assets in use outlive their bundle; the others go.
    destroy(base);
    destroy(square);
    EXPECT_EQ(world.first<Crier>()->shout->text, "GOOD DAY");
    EXPECT_FALSE(findAsset<Shout>("hi"));
}

TEST_F(BuilderTest, ASceneAndATemplateReferToEachOther) {
    write("content/crier.xml", R"(<object name="crier"><Crier other="##Square/gate"/></object>)");
    write(
        "content/maps/square.xml",
        R"(<scene><object name="Square" active="false"><object name="gate"><Crier other="##crier"/></object></object></scene>)");
    build();
    EXPECT_EQ(problems, "");

    Asset<Bundle> base = Bundle::open((project / "out/base.bundle").string());
    Asset<Bundle> square = Bundle::open((project / "out/square.bundle").string());
    world.setSceneSource(loadScene);
    world.load("square");
    world.switchScenes();
    world.find("Square")->setActive(true);
    frame();
    Ref<Crier> gate = world.find("Square/gate")->get<Crier>();
    EXPECT_FALSE(gate->other);
    Ref<Crier> crier = copy(base->load<Template>("crier")).get<Crier>();
    EXPECT_EQ(crier->other, gate) << "from the moment it is there";
    frame();
    EXPECT_EQ(gate->other, crier);

    write("content/crier.xml", "<object name=\"crier\">\n<Crier other=\"##Square/gte\"/></object>");
    build();
    EXPECT_EQ(problems, "crier.xml:2: other: no scene or template has all objects of \"##Square/gte\"\n");
}

TEST_F(BuilderTest, NamesMistakesAndKeepsTheOldBundles) {
    build();
    auto before = fs::last_write_time(project / "out/base.bundle");
    write("content/crier.xml", "<object name=\"crier\">\n<Crier shout=\"ho\"/></object>");
    write("content/sounds/ha.whisper", "nowhere.txt");
    build();
    EXPECT_EQ(problems, "sounds/ha.whisper:0: there is no file nowhere.txt\n"
                        "crier.xml:2: shout: there is no Shout \"ho\"\n");
    EXPECT_EQ(fs::last_write_time(project / "out/base.bundle"), before);
}
