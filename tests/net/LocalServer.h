#pragma once

#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace tess {

// An HTTP server of a few lines, on a free port of this machine, that answers as a test wants.
class LocalServer {
public:
    // Gets the whole request and gives the whole answer. An empty one leaves the client waiting.
    using Answer = std::function<std::string(const std::string& request)>;

    explicit LocalServer(Answer answer);
    ~LocalServer();

    std::string address(const std::string& path = "/") const { return "http://127.0.0.1:" + std::to_string(port_) + path; }
    std::vector<std::string> requests() const;
    size_t connections() const;

private:
    void accept();
    void serve(int connection);

    Answer answer_;
    int listener_;
    int port_;
    mutable std::mutex mutex_;
    std::vector<std::string> requests_;
    std::vector<int> connections_;
    std::vector<std::thread> threads_;
    std::thread acceptor_;
};

std::string httpAnswer(int status, const std::string& body, const std::string& headers = "");

}
