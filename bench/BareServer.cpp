#include "bench/BareServer.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>

#include <deque>
#include <vector>

namespace tess::bench {

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::ip::tcp;
using Message = std::vector<uint8_t>;

class Link : public std::enable_shared_from_this<Link> {
public:
    explicit Link(tcp::socket socket) : socket_(std::move(socket)) {
        socket_.binary(true);
        socket_.auto_fragment(false);
    }

    asio::awaitable<void> serve(std::vector<std::shared_ptr<Link>>& group) {
        try {
            co_await socket_.async_accept(asio::use_awaitable);
            for (beast::flat_buffer buffer;; buffer.clear()) {
                co_await socket_.async_read(buffer, asio::use_awaitable);
                auto* data = static_cast<const uint8_t*>(buffer.data().data());
                for (auto& other : group) {
                    if (other.get() != this) other->send(Message(data, data + buffer.size()));
                }
            }
        } catch (const boost::system::system_error&) {
        }
        std::erase(group, shared_from_this());
    }

private:
    void send(Message message) {
        messages_.push_back(std::move(message));
        if (messages_.size() == 1) write();
    }
    void write() {
        socket_.async_write(asio::buffer(messages_.front()), [self = shared_from_this()](auto error, size_t) {
            self->messages_.pop_front();
            if (!error && !self->messages_.empty()) self->write();
        });
    }

    beast::websocket::stream<tcp::socket> socket_;
    std::deque<Message> messages_;
};

}

struct BareServer::State {
    explicit State(size_t groupSize) : groupSize(groupSize) {}

    asio::awaitable<void> accept() {
        for (size_t count = 0;; ++count) {
            tcp::socket socket = co_await acceptor.async_accept(asio::use_awaitable);
            socket.set_option(tcp::no_delay(true));
            if (count % groupSize == 0) groups.emplace_back();
            auto link = std::make_shared<Link>(std::move(socket));
            groups.back().push_back(link);
            asio::co_spawn(io, [link, &group = groups.back()] { return link->serve(group); }, asio::detached);
        }
    }

    const size_t groupSize;
    asio::io_context io{1};
    std::deque<std::vector<std::shared_ptr<Link>>> groups;
    tcp::acceptor acceptor{io, {asio::ip::address_v4::loopback(), 0}};
};

BareServer::BareServer(size_t groupSize) : state_(std::make_unique<State>(groupSize)) {
    asio::co_spawn(state_->io, state_->accept(), asio::detached);
    thread_ = std::thread([this] { state_->io.run(); });
}

BareServer::~BareServer() {
    state_->io.stop();
    thread_.join();
}

uint16_t BareServer::port() const { return state_->acceptor.local_endpoint().port(); }

}
