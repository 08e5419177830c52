#include "engine/base/Random.h"
#include "tests/running/Fighter.h"

#include <thread>

using namespace tess;
using fight::Player;

namespace {

// Battles of six clients that tests/players plays, on slow lines that stall and break.
class HonestLong : public fight::Battles, public testing::WithParamInterface<std::pair<GameType, int>> {
protected:
    static constexpr size_t count = 6;
    static constexpr double delay = 0.08;

    void search(Player& player) {
        const auto [type, map] = GetParam();
        player.search(type, map);
    }
    // Each new avatar needs a player again, also after a reconnect.
    void playOn(Player& player, size_t number) {
        player.game.ask(number % 2 ? "click redJoin" : "click blueJoin");
        player.game.ask("standin");
    }
    void spoil(Player& player) {
        player.line->setDelay(randomInt(0, 20) == 0 ? randomFloat(1, 4) : delay);
        if (randomInt(0, 60) == 0) player.line->cut();
    }
    static void expectNoRefusal(Player& player) {
        for (size_t i = 1; i <= count; ++i) {
            const std::string said = player.game.ask("get Player(copy)[" + std::to_string(i) + "]:Conduct.refusals");
            if (said.starts_with("ok")) EXPECT_EQ(said, "ok 0") << "the log has the ways of both";
        }
    }
    static std::string table(Player& player) {
        std::vector<std::string> rows;
        for (size_t i = 1; i <= count; ++i) {
            const std::string avatar = "get Player(copy)[" + std::to_string(i) + "]:PlayerScript.";
            std::string row;
            for (const char* field : {"playerName", "team", "frags", "deadTimes"})
                row += player.game.ask(avatar + field) + ' ';
            rows.push_back(row);
        }
        std::ranges::sort(rows);
        std::string all;
        for (const std::string& row : rows) all += row + '\n';
        return all;
    }
};

}

TEST_P(HonestLong, NoHitIsRefusedAndAllSeeTheSameTable) {
    constexpr int seconds = 50;
    for (size_t i = 0; i < count; ++i) {
        players.push_back(std::make_unique<Player>(server, "player" + std::to_string(i), delay));
        search(*players.back());
        ASSERT_TRUE(soon([&] { return playOn(*players.back(), i), players.back()->game.ask("standin") == "ok"; }, 40));
    }
    for (int second = 0; second < seconds; ++second) {
        for (size_t i = 0; i < count; ++i) {
            playOn(*players[i], i);
            spoil(*players[i]);
            expectNoRefusal(*players[i]);
        }
        std::this_thread::sleep_for(std::chrono::seconds(1));
    }
    for (auto& player : players) {
        player->line->setDelay(delay);
        if (player->findOwn() != "nobody") player->game.ask("set " + player->own + ":PlayerScript.paused true");
    }
    const auto agree = [&] {
        return std::ranges::all_of(players, [&](auto& player) { return table(*player) == table(*players[0]); });
    };
    EXPECT_TRUE(soon(agree, 30)) << table(*players[0]) << "and\n" << table(*players[1]);
}

INSTANTIATE_TEST_SUITE_P(Battles, HonestLong,
                         testing::Values(std::pair(GameType::teams, 1), std::pair(GameType::shooter, 5),
                                         std::pair(GameType::bomb, 1)));
