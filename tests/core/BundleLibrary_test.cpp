#include "game/core/BundleLibrary.h"

#include "engine/base/files.h"
#include "engine/net/HttpClient.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/server/ResourceManager.h"
#include "game/server/ServerScript.h"
#include "tests/scene/SceneTest.h"
#include "tools/builder/Zip.h"

#include <filesystem>
#include <unistd.h>

using namespace tess;
namespace fs = std::filesystem;

namespace {

// A server client with two packs and a package in a folder of its own.
class BundleLibraryTest : public SceneTest {
protected:
    BundleLibraryTest() : folder(fs::temp_directory_path() / ("tessora-bundles-" + std::to_string(getpid()))) {
        fs::create_directories(folder);
        write("assets2.bundle", "Assets2.xml", R"(<object name="Assets2"><AssetsScript2/></object>)");
        write("assets3.bundle", "Assets3.xml", R"(<object name="Assets3"><AssetsScript3/></object>)");
        write("items.bundle", "ItemGO7.xml", R"(<object name="ItemGO7"/>)");
        write("yard.bundle", "Yard.scene", "<scene><object name=\"ground\"/></scene>");
        setAssetFolder(folder.string());
        server.bundles.onFailure = [this](const std::string& error, const std::string&) { errors.push_back(error); };
        server.bundles.downloadInfo = {info("Assets2", "assets2.bundle"), info("Assets2_Items", "items.bundle", true),
                                       info("Assets3", "assets3.bundle"), info("Broken", "nowhere.bundle"),
                                       info("Empty", "items.bundle")};
    }
    ~BundleLibraryTest() override { fs::remove_all(folder); }

    static DownloadInfo info(const std::string& name, const std::string& path, bool isPackage = false) {
        DownloadInfo info;
        info.name = name;
        info.path = path;
        info.isPackage = isPackage;
        return info;
    }
    void write(const std::string& bundle, const std::string& file, std::string_view text) {
        writeFile(folder / bundle, builder::zip({{file, Bytes(text.begin(), text.end())}}));
    }
    void frames(int count) {
        for (int i = 0; i < count; ++i) frame();
    }

    fs::path folder;
    ServerScript& server = object("Server").add<ServerScript>();
    std::vector<std::string> errors;
};

}

TEST_F(BundleLibraryTest, CallsBackWhenThePackIsThereAndFindsWhatLiesInPackages) {
    int done = 0;
    server.require("Assets3", [] { throw std::runtime_error("a mistake of somebody else"); });
    server.require("Assets3", [&] { ++done; });
    server.require("Assets3", [&] { ++done; });
    EXPECT_TRUE(server.isPending());
    EXPECT_EQ(done, 0);
    frames(5);
    EXPECT_EQ(done, 2);
    EXPECT_TRUE(Tess::ASS3);
    server.require("Assets3", [&] { ++done; });
    EXPECT_EQ(done, 3) << "at once when it is ready";

    EXPECT_FALSE(server.bundles.FindAsset("ItemGO", 7));
    server.require("Assets2_Items");
    frames(5);
    EXPECT_TRUE(server.bundles.FindAsset("ItemGO", 7));
    EXPECT_TRUE(server.bundles.loadResource("Assets2_Items/ItemGO7", Template::staticType()));
    EXPECT_FALSE(server.bundles.loadResource("Assets2_Items/ItemGO8", Template::staticType()));
    EXPECT_EQ(server.bundles.LoadingProgress().bytesTotal, 0);
}

TEST_F(BundleLibraryTest, TheMenuPackComesBackFromMemoryAfterABattle) {
    server.require("Assets2");
    frames(5);
    Tess::RM().UnloadASS2();
    EXPECT_FALSE(Tess::ASS2);
    EXPECT_TRUE(Tess::RM().minASS2);
    server.require("Assets2");
    frames(5);
    EXPECT_TRUE(Tess::ASS2);
    EXPECT_EQ(errors.size(), 0u);
}

TEST_F(BundleLibraryTest, EverythingCanBeFetchedFirstAndUnpackedLater) {
    bool done = false;
    server.bundles.DownloadGameData(true, [&] { done = true; });
    for (int i = 0; i < 500 && !done; ++i) {
        http().poll(0.01f);
        frame();
    }
    ASSERT_TRUE(done);
    EXPECT_FALSE(Tess::ASS2);
    fs::remove(folder / "assets2.bundle");
    server.require("Assets2");
    frames(5);
    EXPECT_TRUE(Tess::ASS2) << "from memory";
    EXPECT_EQ(errors.size(), 0u) << "what is missing is only noted";

    server.bundles.downloadInfo[2].tag = "Battle";
    server.bundles.requireByTag("Battle");
    frames(5);
    EXPECT_TRUE(Tess::ASS3);
}

TEST_F(BundleLibraryTest, LoadsMapsAndReportsWhatIsMissing) {
    std::string answer;
    server.bundles.downloadMap("Yard", [&](const std::string& text) { answer = text; });
    EXPECT_EQ(answer, "ok");
    EXPECT_EQ(loadScene("Yard").size(), 1u);
    Bytes damaged = readFile(folder / "yard.bundle");
    *std::ranges::find(damaged, 'g') = 'G';
    writeFile(folder / "forest.bundle", damaged);
    server.bundles.downloadMap("Forest");
    EXPECT_EQ(errors.size(), 1u) << "else the battle begins in an empty world";
    errors.clear();
    server.bundles.downloadMap("Nowhere");
    EXPECT_TRUE(server.loadingMap()) << "the road to the level waits behind the fatal screen";
    server.require("Broken");
    server.require("Empty");
    frames(5);
    EXPECT_EQ(errors.size(), 3u) << "a bundle without its pack is broken, too";
    EXPECT_TRUE(server.isPending());
}
