#pragma once

#include "services/gameserver/GameServer.h"

#include <deque>

namespace tess {

// Imitates the social networks whose pages hold the game, for tests and trials. Anybody can sign in as anybody, payments are
// free, and all players are friends. The game's calls are checked as strictly as the networks check them.
//
//     /networks/ok/start?user=5    the data that the network's page gives to the game for player 5
//     /networks/ok/order           payments of the player
//     /networks/ok/wall            posts of the player
//
// and the web service that the game itself calls. All requests run on one thread.
class TrialNetworks {
public:
    explicit TrialNetworks(GameServer& game);

    struct Question {
        std::string path;      // behind "/networks/"
        std::string query;     // behind "?"
        std::string body;      // of a POST
        std::string origin;    // "http://127.0.0.1:4774"
    };
    struct Answer {
        std::string text;
        const char* kind = "application/json";
    };
    // Throws BadRequest for a request that no network knows.
    Answer answer(const Question& question);

private:
    struct Visit;
    struct Post {
        std::string network, user, text, picture;
    };

    Json start(const Visit& visit) const;
    Json about(const Visit& visit) const;
    Json order(const Visit& visit);
    Json wall(const Visit& visit);
    Json vk(const Visit& visit);
    std::string ok(const Visit& visit);
    Json mm(const Visit& visit);
    Json fb(const Visit& visit);

    std::string keyFor(const std::string& purpose, const std::string& uid) const;
    std::string tokenOf(const std::string& network, const std::string& user) const;
    std::string userOf(const std::string& network, const std::string& token) const;
    std::vector<std::pair<std::string, std::string>> friendsOf(const std::string& network, const std::string& user) const;
    std::string keepPicture(const std::string& form);

    GameServer& game_;
    const std::string secret_;
    std::deque<Post> posts_;
    std::map<int64_t, std::string> pictures_;
    int64_t lastPicture_ = 0, lastOrder_ = 0;
};

}
