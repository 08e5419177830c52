#pragma once

#include "engine/base/Log.h"
#include "services/gameserver/GameServer.h"
#include "tests/services/Player.h"

#include <gtest/gtest.h>

namespace tess {

// The game server with the real catalogues, and two guests.
class GameServerTest : public testing::Test {
protected:
    GameServerTest() { setLogEcho(LogEcho::nothing); }
    ~GameServerTest() override { std::filesystem::remove_all(folder_); }

    std::string send(const Player& player, const Form& form, const std::string& key = protocol::newKey(),
                     HttpMethod method = HttpMethod::post) {
        return server.answer({method, form.encoded(), key, player.token}).text;
    }
    std::string send(const Player& player, int code, const protocol::Fields& fields) {
        return send(player, player.form(code, fields));
    }
    Json login(Player& player) { return player.readLogin(send(player, player.loginForm())); }
    // Balance and item counts, as the next login tells them.
    std::string state(Player& player) {
        Json record = login(player)["r"];
        return record[protocol::record::money].text() + " " + record[protocol::record::items].text();
    }

private:
    std::filesystem::path folder_ = [] {
        auto folder = std::filesystem::temp_directory_path() / ("tessora " + protocol::newKey());
        std::filesystem::create_directory(folder);
        return folder;
    }();

protected:
    const std::filesystem::path file = folder_ / "accounts.db";
    GameServer server{file, Catalogue::ofFile(TESSORA_BINARIES "/content/server.json")};
    Player ann, bob;
};

}
