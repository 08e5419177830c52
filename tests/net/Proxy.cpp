#include "tests/net/Proxy.h"

#include "engine/net/Connection.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <stdexcept>

namespace tess {

namespace {

sockaddr_in here(uint16_t port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(port);
    return address;
}

void sendAtOnce(int socket) {
    int on = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

}

Proxy::Proxy(uint16_t server) : server_(server), listener_(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address = here(0);
    socklen_t size = sizeof address;
    auto* plain = reinterpret_cast<sockaddr*>(&address);
    if (bind(listener_, plain, size) || listen(listener_, 16) || getsockname(listener_, plain, &size))
        throw std::runtime_error("the proxy can't listen");
    port_ = ntohs(address.sin_port);
    thread_ = std::thread([this] { run(); });
}

Proxy::~Proxy() {
    ends_ = true;
    thread_.join();
    cut();
    for (const Pair& pair : pairs_) close(pair.client), close(pair.server);
    close(listener_);
}

void Proxy::run() {
    for (int silences = 0, cuts = 0; !ends_;) {
        std::vector<pollfd> sockets{{listener_, POLLIN, 0}};
        for (const Pair& pair : pairs_) {
            if (pair.silent) continue;
            sockets.push_back({pair.client, POLLIN, 0});
            sockets.push_back({pair.server, POLLIN, 0});
        }
        poll(sockets.data(), sockets.size(), 1);
        if (silences != silences_) {
            silences = silences_;
            for (Pair& pair : pairs_) pair.silent = true;
        }
        bool cutNow = cuts != cuts_;
        cuts = cuts_;
        for (auto next = pairs_.begin(); next != pairs_.end();) {
            auto pair = next++;
            if (!cutNow && (pair->silent || pass(*pair))) continue;
            close(pair->client);
            close(pair->server);
            pairs_.erase(pair);
        }
        if (sockets[0].revents) accept();
    }
}

void Proxy::accept() {
    int client = accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC);    // a game that starts later must not keep it open
    int server = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    int smallest = 1;    // a slow network holds little
    if (rate_) setsockopt(server, SOL_SOCKET, SO_RCVBUF, &smallest, sizeof smallest);
    sockaddr_in address = here(server_);
    if (refuses_ || connect(server, reinterpret_cast<sockaddr*>(&address), sizeof address)) {
        close(client);
        close(server);
        return;
    }
    sendAtOnce(client);
    sendAtOnce(server);
    pairs_.push_back({client, server});
    pairs_.back().openedAt = steadyTime();
}

bool Proxy::pass(Pair& pair) {
    constexpr size_t atOnce = 64 * 1024;
    if (!rate_) return pass(pair.up, atOnce) && pass(pair.down, atOnce);
    double allowed = (steadyTime() - pair.openedAt) * rate_ - pair.passed;
    return pass(pair.up, atOnce) && (allowed < 1 || pass(pair.down, static_cast<size_t>(allowed), &pair.passed));
}

bool Proxy::pass(Way& way, size_t most, double* passed) {
    std::vector<char> bytes(most);
    ssize_t count = recv(way.from, bytes.data(), bytes.size(), MSG_DONTWAIT);
    if (count == 0 || (count < 0 && errno != EAGAIN)) return false;
    if (count > 0) {
        bytes.resize(count);
        if (passed) *passed += static_cast<double>(count);
        way.parts.push_back({steadyTime() + delay_, std::move(bytes)});
    }
    for (; !way.parts.empty() && way.parts.front().due <= steadyTime(); way.parts.pop_front()) {
        const auto& part = way.parts.front().bytes;
        if (send(way.to, part.data(), part.size(), MSG_NOSIGNAL) < 0) return false;
    }
    return true;
}

}
