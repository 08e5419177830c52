#pragma once

#include "engine/base/Allowance.h"
#include "services/front/Front.h"

#include <boost/asio/awaitable.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/thread_pool.hpp>

#include <map>

namespace tess {

namespace asio = boost::asio;

struct Front::State {
    State(FrontOptions options, GameServer& game, Relay& relay);
    ~State();

    asio::awaitable<void> accept();
    asio::awaitable<void> tick();

    // Adds one to a number for as long as the object lives.
    struct Count {
        explicit Count(int& count) : count(count) { ++count; }
        ~Count() { --count; }
        Count(const Count&) = delete;
        int& count;
    };

    // Connections that may end to make room for others, the lowest first: those that have never asked anything, then those that
    // wait for the next question, and then those that only show that a game is there. Of each kind the oldest ends first.
    enum class Rank { silent, idle, present };
    using Replaceable = std::map<std::pair<Rank, int64_t>, asio::ip::tcp::socket*>;

    // The connections of one address. Many players may share it.
    struct Peer {
        Allowance requests{200, 5000};
        Allowance lists{10, 250};    // each takes the time of twenty other requests
        // A WebSocket without a login stays open for ten seconds, and must not fill up the places of its address.
        Allowance webSockets{40, 1000};
        Allowance newcomers{1.0 / 300, 100};    // a school comes at once, and nobody makes accounts without end
        int connections = 0;
        int64_t asked = 0, answered = 0;    // requests to the game server
        Replaceable replaceable;
        bool endOldest();    // false when none may end
    };
    static constexpr int mostAtOnce = 10;    // of one address; its further requests wait, so that those of others needn't
    static constexpr int mostConnections = 10'000, mostOfPeer = 2000;
    Peer& peer(const std::string& address);
    // Ends half of the connections of the address that has the most. False when nobody has more than one.
    bool makeRoom();

    // A file in packed form, for clients that can unpack it. Each file is packed once.
    struct Packed {
        std::string version;
        std::shared_ptr<const Bytes> bytes;
    };
    std::map<std::filesystem::path, Packed> packed;

    const FrontOptions options;
    GameServer& game;
    Relay& relay;
    int connections = 0;
    int64_t lastConnection = 0;    // their number since the start
    int games = 0;                 // each game holds a connection for this count
    int64_t usedAt;
    std::map<std::string, Peer> peers;

    asio::io_context io{1};
    asio::thread_pool worker{1};    // for the game server, which waits for the disk
    asio::thread_pool lister{1};    // and for its lists
    asio::thread_pool packer{1};
    asio::ip::tcp::acceptor acceptor{io};
    std::optional<asio::ssl::context> tls;
};

// Answers the requests of a connection until it ends.
asio::awaitable<void> serve(asio::ip::tcp::socket socket, Front::State& front);

}
