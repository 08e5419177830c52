/*
 * Serves prepared HTTP answers over real sockets. One thread accepts connections and starts a
 * further one for each, which gathers a request, records it and sends what answer_ returns. The
 * records are shared with the test's thread under mutex_.
 */
#include "tests/net/LocalServer.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <stdexcept>

namespace tess {

LocalServer::LocalServer(Answer answer) : answer_(std::move(answer)), listener_(socket(AF_INET, SOCK_STREAM, 0)) {
    // The port is left at 0, so the system picks a free one, and getsockname writes it back into
    // address.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* any = reinterpret_cast<sockaddr*>(&address);
    if (bind(listener_, any, size) != 0 || listen(listener_, 16) != 0 || getsockname(listener_, any, &size) != 0)
        throw std::runtime_error("no port for a test server");
    port_ = ntohs(address.sin_port);
    acceptor_ = std::thread([this] { accept(); });
}

LocalServer::~LocalServer() {
    // Shutting down wakes the blocked accept. Once that thread is joined no connection is added,
    // so the lists need no lock. Descriptors are closed only after the threads that use them have
    // ended.
    shutdown(listener_, SHUT_RDWR);
    acceptor_.join();
    for (int connection : connections_) shutdown(connection, SHUT_RDWR);
    for (std::thread& thread : threads_) thread.join();
    for (int connection : connections_) close(connection);
    close(listener_);
}

std::vector<std::string> LocalServer::requests() const {
    std::lock_guard lock(mutex_);
    return requests_;
}

size_t LocalServer::connections() const {
    std::lock_guard lock(mutex_);
    return connections_.size();
}

void LocalServer::accept() {
    for (int connection; (connection = ::accept(listener_, nullptr, nullptr)) >= 0;) {
        std::lock_guard lock(mutex_);
        connections_.push_back(connection);
        threads_.emplace_back([this, connection] { serve(connection); });
    }
}

void LocalServer::serve(int connection) {
    std::string request;
    char buffer[65536];
    for (ssize_t count; (count = recv(connection, buffer, sizeof buffer, 0)) > 0;) {
        request.append(buffer, static_cast<size_t>(count));
        size_t head = request.find("\r\n\r\n");
        if (head == std::string::npos) continue;
        size_t length = request.find("Content-Length: ");
        // Without the header find gives npos, which is not below head, so the body counts as
        // empty. 16 is the length of "Content-Length: ".
        size_t body = length < head ? std::stoul(request.substr(length + 16)) : 0;
        if (request.size() < head + 4 + body) continue;
        {
            std::lock_guard lock(mutex_);
            requests_.push_back(request);
        }
        // Called without the lock, so a slow answer does not hold up other connections.
        std::string answer = answer_(request);
        for (size_t sent = 0; sent < answer.size();) {
            // MSG_NOSIGNAL turns a vanished client into an error, where a signal would end the
            // process.
            ssize_t done = send(connection, answer.data() + sent, answer.size() - sent, MSG_NOSIGNAL);
            if (done <= 0) return;
            sent += static_cast<size_t>(done);
        }
        if (answer.find("Connection: close") != std::string::npos) shutdown(connection, SHUT_RDWR);
        request.clear();
    }
}

std::string httpAnswer(int status, const std::string& body, const std::string& headers) {
    return "HTTP/1.1 " + std::to_string(status) + " Text\r\nContent-Length: " + std::to_string(body.size()) + "\r\n" +
           headers + "\r\n" + body;
}

}
