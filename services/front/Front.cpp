#include "services/front/State.h"

#include "engine/base/Log.h"
#include "engine/base/WallClock.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>

#include <algorithm>

namespace tess {

namespace {

using namespace std::chrono_literals;

void throwOn(std::exception_ptr error) {
    if (error) std::rethrow_exception(error);
}

asio::ssl::context readCertificate(const FrontOptions& options) {
    asio::ssl::context tls(asio::ssl::context::tls_server);
    SSL_CTX_set_min_proto_version(tls.native_handle(), TLS1_2_VERSION);
    // The library's messages name neither the option nor the file.
    auto read = [](const char* option, const std::filesystem::path& file, auto use) {
        boost::system::error_code error;
        use(file, error);
        if (error) throw std::invalid_argument(std::string(option) + " " + file.string() + ": " + error.message());
    };
    read("--certificate", options.certificate,
         [&](const std::string& file, auto& error) { tls.use_certificate_chain_file(file, error); });
    read("--key", options.key,
         [&](const std::string& file, auto& error) { tls.use_private_key_file(file, asio::ssl::context::pem, error); });
    return tls;
}

}

Front::State::State(FrontOptions given, GameServer& game, Relay& relay)
    : options(std::move(given)), game(game), relay(relay), usedAt(milliseconds()) {
    boost::system::error_code error;
    asio::ip::tcp::endpoint here(asio::ip::make_address(options.address, error), options.port);
    if (error) throw std::invalid_argument("--address " + options.address + " is no number of this machine, like 0.0.0.0");
    if (!options.certificate.empty()) tls = readCertificate(options);
    if (!tls && !options.unencrypted && !here.address().is_loopback())
        throw std::invalid_argument(options.address + " is open to other machines, which needs a certificate");
    acceptor.open(here.protocol());
    acceptor.set_option(asio::socket_base::reuse_address(true));
    acceptor.bind(here, error);
    if (error) throw std::runtime_error(options.address + ", port " + std::to_string(options.port) + ": " + error.message());
    acceptor.listen();
    this->game.onDismissal = [this](const Dismissal& who) {
        asio::post(io, [=, this] { who.fromRoomOnly ? this->relay.kick(who.account) : this->relay.dismiss(who.account); });
    };
}

Front::State::~State() {
    worker.join();
    lister.join();
    packer.join();
    game.onDismissal = {};
}

asio::awaitable<void> Front::State::accept() {
    asio::steady_timer pause(io);
    for (;;) {
        asio::ip::tcp::socket socket(io);
        boost::system::error_code error;
        co_await acceptor.async_accept(socket, asio::redirect_error(asio::use_awaitable, error));
        const bool isFull = connections >= mostConnections || error == asio::error::no_descriptors;
        const bool hasRoom = !isFull || makeRoom();
        if (error || !hasRoom) {
            logWarning("a connection was refused: " + (error ? error.message() : std::string("too many")));
            pause.expires_after(100ms);
            co_await pause.async_wait(asio::use_awaitable);
            continue;
        }
        socket.set_option(asio::ip::tcp::no_delay(true), error);
        asio::co_spawn(io, serve(std::move(socket), *this), throwOn);
    }
}

asio::awaitable<void> Front::State::tick() {
    asio::steady_timer timer(io);
    for (;;) {
        timer.expires_after(200ms);
        co_await timer.async_wait(asio::use_awaitable);
        relay.tick();
        deliverLog();
        if (games > 0) usedAt = milliseconds();
        if (static_cast<double>(milliseconds() - usedAt) > options.endAfter * 1000) io.stop();
    }
}

Front::State::Peer& Front::State::peer(const std::string& address) {
    if (peers.size() > mostConnections) std::erase_if(peers, [](const auto& peer) { return peer.second.connections == 0; });
    return peers[address];
}

bool Front::State::Peer::endOldest() {
    if (replaceable.empty()) return false;
    boost::system::error_code ignored;
    replaceable.extract(replaceable.begin()).mapped()->close(ignored);
    return true;
}

bool Front::State::makeRoom() {
    const auto most = std::ranges::max_element(peers, {}, [](const auto& peer) { return peer.second.replaceable.size(); });
    if (most == peers.end() || most->second.replaceable.size() < 2) return false;
    for (size_t left = most->second.replaceable.size() / 2; left > 0; --left) most->second.endOldest();
    return true;
}

Front::Front(FrontOptions options, GameServer& game, Relay& relay)
    : state_(std::make_unique<State>(std::move(options), game, relay)) {}

Front::~Front() = default;

uint16_t Front::port() const { return state_->acceptor.local_endpoint().port(); }

void Front::run() {
    // A signal ends this function, so that the accounts are closed. Only then does their file hold all of them.
    asio::signal_set ends(state_->io, SIGINT, SIGTERM);
    ends.async_wait([this](boost::system::error_code error, int) {
        if (!error) stop();
    });
    asio::co_spawn(state_->io, state_->accept(), throwOn);
    asio::co_spawn(state_->io, state_->tick(), throwOn);
    state_->io.run();
}

void Front::stop() { state_->io.stop(); }

}
