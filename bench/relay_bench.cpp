#include "bench/BareServer.h"
#include "bench/Bench.h"
#include "engine/wire/messages.h"
#include "engine/wire/values.h"
#include "services/front/Front.h"
#include "tests/services/smallCatalogue.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <pthread.h>
#include <sys/epoll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <ctime>

using namespace tess;
using namespace tess::bench;

namespace {

constexpr int rooms = 50, members = 12, players = rooms * members;
// Messages of each member in a second: records of his avatar, records of monsters that he runs, and calls.
constexpr int streams = 4, calls = 2, monsters = 5;
constexpr double warmUp = 0.5, measured = 1.5;

double now() {
    static const auto start = std::chrono::steady_clock::now();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// A client of a few lines, since 600 of them share a core. Each message ends with the time of its sending.
class Member {
public:
    Member(uint16_t port, int number) : actor_(number % members + 1), socket_(::socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(port);
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        if (connect(socket_, reinterpret_cast<sockaddr*>(&address), sizeof address)) throw std::runtime_error("no server");
        int on = 1;
        setsockopt(socket_, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        write("GET /realtime HTTP/1.1\r\nHost: localhost\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
              "Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\nSec-WebSocket-Version: 13\r\n\r\n");
        std::string answer;
        for (char next; !answer.ends_with("\r\n\r\n"); answer += next) {
            if (recv(socket_, &next, 1, 0) != 1) throw std::runtime_error("the server closed the connection");
        }
    }
    ~Member() { close(socket_); }
    Member(const Member&) = delete;

    int socket() const { return socket_; }

    template<class... Parts>
    void say(const Parts&... parts) {
        ByteWriter message;
        (wire::write(message, parts), ...);
        size_t size = message.data().size();
        std::string frame = "\x82";
        if (size < 126)
            frame += static_cast<char>(128 + size);
        else
            frame += {static_cast<char>(128 + 126), static_cast<char>(size >> 8), static_cast<char>(size)};
        frame.append(4, '\0');    // the mask
        write(frame.append(ByteView(message.data()).text()));
    }

    // Sends the message of this step; a second has several steps.
    void play(int step) {
        const Vector3 place(1, 2, 3);
        auto timed = [](std::vector<Value> values) {
            values.push_back(now());
            return writeValues(values);
        };
        auto view = static_cast<uint16_t>(actor_ * wire::idsPerSlot + 1);
        if (step < streams) {
            wire::Stream stream{actor_, 0, {}};
            for (int i = 0; i < monsters; ++i)
                stream.records.push_back({static_cast<uint16_t>(view + 1 + i), timed({place, int16_t(1), place})});
            stream.records.push_back({view, timed({uint8_t(1), place, noRotation, place, int16_t(1)})});
            say(stream);
        } else {
            say(wire::Call{actor_, 0, wire::Target::all, 0, view, "_ApplyDamage", timed({17, int16_t(4), 2.5f})});
        }
    }

    void hear(std::vector<double>* delays) {
        char bytes[64 * 1024];
        ssize_t count = recv(socket_, bytes, sizeof bytes, MSG_DONTWAIT);
        if (count <= 0) return;
        unread_.append(bytes, count);
        size_t start = 0;
        while (unread_.size() >= start + 10) {
            auto byte = [&](size_t place) { return static_cast<size_t>(static_cast<uint8_t>(unread_[start + place])); };
            size_t size = byte(1), header = 2;
            if (size == 127) throw std::runtime_error("a message that is not part of the play");
            if (size == 126) size = byte(2) << 8 | byte(3), header = 4;
            if (unread_.size() < start + header + size) break;
            start += header + size;
            double sent = 0;
            std::memcpy(&sent, unread_.data() + start - 8, 8);
            if (delays) delays->push_back(now() - sent);
        }
        unread_.erase(0, start);
    }

private:
    void write(std::string_view text) {
        if (send(socket_, text.data(), text.size(), MSG_NOSIGNAL) != std::ssize(text))
            throw std::runtime_error("the server closed a connection");
    }

    const int actor_;
    const int socket_;
    std::string unread_;
};

struct Result {
    double delay;    // the median, in seconds
    double cost;     // of the server's thread, in seconds for each second
};

// All members play at an even pace.
Result play(std::vector<std::unique_ptr<Member>>& crowd, std::thread& server) {
    int poll = epoll_create1(0);
    for (auto& member : crowd) {
        epoll_event event{EPOLLIN, {member.get()}};
        epoll_ctl(poll, EPOLL_CTL_ADD, member->socket(), &event);
    }
    clockid_t clock;
    pthread_getcpuclockid(server.native_handle(), &clock);
    auto used = [&] {
        timespec time;
        clock_gettime(clock, &time);
        return time.tv_sec + time.tv_nsec * 1e-9;
    };
    const int perSecond = players * (streams + calls);
    std::vector<double> delays;
    const double start = now();
    double costStart = 0, costFrom = 0;
    for (int sent = 0; now() < start + warmUp + measured;) {
        for (; sent < (now() - start) * perSecond; ++sent)
            crowd[sent * 7 % players]->play(sent / players % (streams + calls));
        epoll_event events[64];
        int count = epoll_wait(poll, events, 64, 0);
        bool counts = now() > start + warmUp;
        if (counts && !costFrom) {
            costFrom = now();
            costStart = used();
        }
        for (int i = 0; i < count; ++i) static_cast<Member*>(events[i].data.ptr)->hear(counts ? &delays : nullptr);
    }
    double cost = (used() - costStart) / (now() - costFrom);
    close(poll);
    double due = perSecond * (members - 1) * measured;
    if (delays.size() < 0.9 * due)
        throw std::runtime_error("only " + std::to_string(delays.size()) + " messages came through");
    std::nth_element(delays.begin(), delays.begin() + delays.size() / 2, delays.end());
    return {delays[delays.size() / 2], cost};
}

Result playOnRelay() {
    GameServer game(":memory:", smallCatalogue());
    Relay relay([](const std::string& id, auto&, auto&) { return std::optional<int64_t>(std::stoll(id)); }, now);
    FrontOptions options;
    options.port = 0;
    Front front(options, game, relay);
    std::thread thread([&] { front.run(); });
    std::vector<std::unique_ptr<Member>> crowd;
    for (int i = 0; i < players; ++i) {
        Member& member = *crowd.emplace_back(std::make_unique<Member>(front.port(), i));
        member.say(wire::Login{wire::protocol, "1", "", {{"id", std::to_string(i + 1)}}},
                   wire::Enter{wire::How::joinOrCreate, "room " + std::to_string(i / members), 0, {}, {}, {}});
        for (int n = 0; n <= monsters; ++n) {
            auto view = static_cast<uint16_t>((i % members + 1) * wire::idsPerSlot + 1 + n);
            member.say(wire::Create{i % members + 1, 0, view, "player", {}, noRotation, {0}});
        }
    }
    Result result = play(crowd, thread);
    front.stop();
    thread.join();
    return result;
}

Result playOnBareServer() {
    BareServer server(members);
    std::vector<std::unique_ptr<Member>> crowd;
    for (int i = 0; i < players; ++i) crowd.push_back(std::make_unique<Member>(server.port(), i));
    return play(crowd, server.thread());
}

const Bench delay("relay, from client to client in 50 rooms of 12",
                  [] { return Row{median([] { return playOnRelay().delay * 1000; }), "ms", 1}; });

const Bench cost("relay, cost in 50 rooms of 12", [] {
    double relay = median([] { return playOnRelay().cost * 1000; });
    double bare = median([] { return playOnBareServer().cost * 1000; });
    return Row{relay, "ms of a core each second", bare, 1.5};
});

}
