#include "engine/app/device.h"
#include "engine/base/files.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <thread>

using namespace tess;

TEST(Device, OpensPagesOnlyAndWithoutAShell) {
    std::string folder = (std::filesystem::temp_directory_path() / "tessora-XXXXXX").string();
    ASSERT_TRUE(mkdtemp(folder.data()));
    writeFile(folder + "/xdg-open",
              "#!/bin/sh\nprintf %s \"$1\" > " + folder + "/part; mv " + folder + "/part " + folder + "/opened\n");
    std::filesystem::permissions(folder + "/xdg-open", std::filesystem::perms::owner_all);
    setenv("PATH", (folder + ":" + getenv("PATH")).c_str(), 1);

    for (const char* refused : {"file:///etc/passwd", "javascript:x", "", "--help", "https://a b", "HTTP//x"})
        EXPECT_FALSE(openAddress(refused)) << refused;
    const std::string page = "https://example.org/?a=1&b=$(id);x";
    EXPECT_TRUE(openAddress(page));
    for (int i = 0; i < 200 && !std::filesystem::exists(folder + "/opened"); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(ByteView(readFile(folder + "/opened")).text(), page);
    std::filesystem::remove_all(folder);
}

TEST(Device, KnowsItsPlatform) {
    EXPECT_EQ(platformName(), "Linux");
    playAs(PlayerKind::android);
    EXPECT_EQ(platformName(), "Android");
    playAs(PlayerKind::computer);
}

TEST(Device, KnowsTheSystemsLanguage) {
    setenv("LANG", "pt_BR.UTF-8", 1);
    setenv("LANGUAGE", "", 1);
    EXPECT_EQ(systemLanguage(), "pt");
    EXPECT_FALSE(deviceModel().empty());
}
