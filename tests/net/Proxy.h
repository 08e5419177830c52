#pragma once

#include <atomic>
#include <cstdint>
#include <deque>
#include <list>
#include <string>
#include <thread>
#include <vector>

namespace tess {

// Stands between clients and a server of this machine, and behaves as badly as a network does.
class Proxy {
public:
    explicit Proxy(uint16_t server);
    ~Proxy();

    uint16_t port() const { return port_; }
    std::string address() const { return "http://127.0.0.1:" + std::to_string(port_); }
    void setDelay(double seconds) { delay_ = seconds; }    // each way
    void setRate(int bytes) { rate_ = bytes; }             // to new clients, per second
    void silence() { ++silences_; }                        // for good, and only the connections that are open now
    void cut() { ++cuts_; }                                // all that are open now
    void refuse(bool refuse) { refuses_ = refuse; }        // new ones

private:
    struct Part {
        double due;
        std::vector<char> bytes;
    };
    struct Way {
        int from, to;
        std::deque<Part> parts;
    };
    struct Pair {
        int client, server;
        Way up{client, server, {}}, down{server, client, {}};
        bool silent = false;
        double openedAt = 0, passed = 0;
    };

    void run();
    void accept();
    bool pass(Pair& pair);    // false when a side has hung up
    bool pass(Way& way, size_t most, double* passed = nullptr);

    const uint16_t server_;
    int listener_;
    uint16_t port_;
    std::atomic<double> delay_ = 0;
    std::atomic<int> rate_ = 0;
    std::atomic<int> silences_ = 0, cuts_ = 0;
    std::atomic<bool> refuses_ = false, ends_ = false;
    std::list<Pair> pairs_;
    std::thread thread_;
};

}
