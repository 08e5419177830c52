#include "services/gameserver/parameters.h"

#include <gtest/gtest.h>

using namespace tess;

namespace {
const std::string key = md5(std::string(62, 'x'));
}

TEST(GameProtocol, SignsRequestsAndAnswersAsTheGameDoes) {
    EXPECT_EQ(key, "31f6affeacbf0a8196f061a4e49a8a15");
    EXPECT_EQ(protocol::signature({{"id", "7"}, {"newname", "Bob"}, {"requestCode", "12"}}, key),
              "eb9427908d79d13921f219b5e2368b9d");
    EXPECT_NO_THROW(
        Parameters("id=7&requestCode=14&typebullets=2&tarif=1&sig=c70f17d08365bca529fe40dab72c2243").checkSignature(key));
    EXPECT_EQ(protocol::signedAnswer("0", 7, {"500", "0", "0;3;0"}, 1600000000, key),
              "0^0^500^0^0;3;0^b19c071869ec84395315ce8a07720822^1600000000");
    EXPECT_EQ(protocol::loginReply("{}", key), std::string("\2\0\0\0{}", 6) + md5("{}" + key));
}

TEST(GameProtocol, FormsAreReadStrictly) {
    Parameters form("a=1&name=two+words%2B%D0%96&empty=&n=-12");
    EXPECT_EQ(form.text("name"), "two words+Ж");
    EXPECT_EQ(form.text("empty"), "");
    EXPECT_EQ(form.number("n"), -12);
    EXPECT_FALSE(form.has("b"));

    std::string many = "a0=1";
    for (int i = 1; i < 100; ++i) many += "&a" + std::to_string(i) + "=1";
    for (const std::string& bad : {std::string(""), std::string("a"), std::string("=1"), std::string("a=1&"),
                                   std::string("a=1&a=2"), std::string("a;b=1"), std::string("a=%4"), std::string("a=%-1"),
                                   std::string("a=%00"), std::string("a=%FF"), many, "a=" + std::string(longestForm, 'x')})
        EXPECT_THROW(Parameters{bad}, BadRequest) << bad.substr(0, 40);
    for (const char* number : {"", "1x", " 1", "+1", "1.5", "99999999999999999999"})
        EXPECT_FALSE(wholeNumber(number)) << number;
    EXPECT_THROW(Parameters("a=1&sig=00").checkSignature(key), BadRequest);
}
