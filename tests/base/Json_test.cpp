/*
 * Checks that JSON is read strictly, with a JsonError for bad texts, missing members and wrong
 * kinds, and that values of mixed types are written and read back equal.
 */
#include "engine/base/Json.h"

#include <gtest/gtest.h>

#include <array>

using namespace tess;

namespace cards {

// In a namespace of its own, so that toJson has to be found through the argument's type.
struct Card {
    int id;
};
Json toJson(const Card& card) { return card.id < 0 ? Json() : Json("c" + std::to_string(card.id)); }

}

TEST(Json, ReadsStrictly) {
    const Json answer = Json::parse(R"({"z": [12, "12", 1.5, true, null], "a": {"да": "\u0416"}, "n": null})");
    EXPECT_EQ(answer["z"][0].as<int>(), 12);
    // text() gives numbers and strings alike, while as<>() converts neither into the other.
    EXPECT_EQ(answer["z"][0].text(), answer["z"][1].text());
    EXPECT_EQ(answer["z"][0].as<float>(), 12.f);
    EXPECT_EQ(answer["z"][2].text(), "1.5");
    EXPECT_EQ(answer["a"]["да"].as<std::string>(), "Ж");
    EXPECT_EQ(answer.members()[0].first, "z");
    EXPECT_TRUE(answer.has("n") && answer["n"].isNull() && !answer.has("m"));

    EXPECT_THROW(answer["m"], JsonError);
    EXPECT_THROW(answer["z"][5], JsonError);
    EXPECT_THROW(answer["z"]["a"], JsonError);
    EXPECT_THROW(answer["a"][0], JsonError);
    EXPECT_THROW(answer["z"][1].as<int>(), JsonError);
    EXPECT_THROW(answer["z"][0].as<std::string>(), JsonError);
    EXPECT_THROW(answer["z"][2].as<int>(), JsonError);
    EXPECT_THROW(answer["z"].text(), JsonError);
    // Above 2147483647, the largest int.
    EXPECT_THROW(Json::parse("3000000000").as<int>(), JsonError);
    // Of equal keys the last one counts.
    EXPECT_EQ(Json::parse(R"({"a":1,"a":2})")["a"], Json(2));
}

TEST(Json, BadTextsThrow) {
    for (std::string bad : {"", "{", "[1,]", "{} x", "\"\xff\"", "1e999"}) EXPECT_THROW(Json::parse(bad), JsonError) << bad;
    // Such deep nesting has to end in an exception and not exhaust the stack.
    EXPECT_THROW(Json::parse(std::string(1000000, '[')), JsonError);
}

TEST(Json, WritesNestedAndMixedValues) {
    const std::array grid{std::vector{1, 2}, std::vector{3}};
    Json sent = Json::object({{"b", Json::array(1, 0.5f, "x\"", nullptr, Json::array())}, {"a", grid}});
    sent.set("cards", std::vector{cards::Card{7}, cards::Card{-1}});
    // Replacing a value keeps the key's place, so "b" is still written first.
    sent.set("b", true);
    EXPECT_EQ(sent.write(), R"({"b":true,"a":[[1,2],[3]],"cards":["c7",null]})");
    // A float is written with the digits of the double it becomes, and 2.0 keeps its point so that
    // it doesn't turn into an integer.
    EXPECT_EQ(Json::array(1, 0.1f, 2.0, "x\"\n", Json::object()).write(), R"([1,0.10000000149011612,2.0,"x\"\n",{}])");
    EXPECT_EQ(Json::parse(sent.write()), sent);
}
