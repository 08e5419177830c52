#include "game/core/Localize.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(Localize, ReadsALocaleFile) {
    EXPECT_EQ(Localize::pack, "Pack") << "built in";
    Localize::RankName = {"old"};
    LocalizeUtils::load("\xEF\xBB\xBF"
                        "pack;skipped, the first line is the header\r\n"
                        "ui_loading;\"Loading \"\"x\"\"\\nnow\"\r\n"
                        "RankName[0];Novice\nRankName[2];Expert\nRankName[2];\n"
                        "BCS_exp; a;b \n"
                        "no separator\n"
                        "tip[007];seven\ntip;first\ntip;second\n"
                        "RankName[70000];too many\n"
                        "ok;\"");
    EXPECT_EQ(Localize::pack, "Pack");
    EXPECT_EQ(Localize::ui_loading, "Loading \"x\"\nnow");
    EXPECT_EQ(Localize::RankName, (TextRow{"Novice", "", "Expert"}));
    EXPECT_EQ(Localize::RankName[9], "");
    EXPECT_EQ(Localize::BCS_exp, " a;b ");
    EXPECT_EQ(Localize::ok, "") << "a lone quote is an empty text";

    EXPECT_EQ(Localize::T("tip"), "second");
    EXPECT_EQ(Localize::T("tip[7]"), "seven");
    EXPECT_EQ(Localize::T("RankName[2]"), "Expert");
    EXPECT_EQ(Localize::T("BCS_exp"), " a;b ");
    EXPECT_EQ(Localize::T("nobody knows"), "nobody knows");
    EXPECT_EQ(Localize::T("nobody knows", "default"), "default");
}
