#include "services/front/streams.h"

#include "engine/base/Log.h"

#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>

#include <deque>
#include <netinet/tcp.h>

namespace tess {

namespace {

using namespace std::chrono_literals;

template<class Stream>
class SocketLink final : public Relay::Link, public std::enable_shared_from_this<SocketLink<Stream>> {
public:
    explicit SocketLink(Stream stream)
        : socket_(std::move(stream)),
          overdue_(socket_.get_executor()),
          address_(householdOf(beast::get_lowest_layer(socket_).socket())) {
        beast::get_lowest_layer(socket_).expires_never();
        // The system gets little at a time: records that it has taken can't be replaced by newer ones.
        asio::detail::socket_option::integer<IPPROTO_TCP, TCP_NOTSENT_LOWAT> heldBySystem(4096);
        beast::get_lowest_layer(socket_).socket().set_option(heldBySystem);
        // A silent client gets a ping. A browser answers it even while its page is busy for seconds.
        constexpr auto silence = std::chrono::milliseconds(static_cast<int>(wire::silenceLimit * 1000));
        socket_.set_option(beast::websocket::stream_base::timeout{10s, silence, true});
        socket_.read_message_max(Relay::maxMessage);
        socket_.auto_fragment(false);
        socket_.binary(true);
    }

    asio::awaitable<void> serve(HttpRequest request, Relay& relay) {
        co_await socket_.async_accept(request, asio::use_awaitable);
        relay.opened(*this);
        socket_.control_callback([this, &relay](beast::websocket::frame_type kind, beast::string_view) {
            if (kind == beast::websocket::frame_type::pong) relay.heard(*this);
        });
        try {
            for (beast::flat_buffer message;; message.clear()) {
                co_await socket_.async_read(message, asio::use_awaitable);
                relay.received(*this, {static_cast<const uint8_t*>(message.data().data()), message.size()});
            }
        } catch (const boost::system::system_error&) {
            // The connection has ended, from either side.
        } catch (const std::exception& error) {
            logException("a link of the relay", error);
        }
        isOpen_ = false;
        overdue_.cancel();
        relay.closed(*this);
    }

    void send(std::vector<uint8_t> message) override {
        if (!isOpen_ || isClosing_) return;
        backlog_ += message.size();
        messages_.push_back(std::move(message));
        if (messages_.size() == 1) write();
    }

    void close() override {
        if (!isOpen_ || isClosing_) return;
        isClosing_ = true;
        // A client that reads nothing can open one connection after the other, and all would hold their messages.
        if (backlog_ > longestFarewell) return beast::get_lowest_layer(socket_).close();
        if (messages_.empty()) sayGoodbye();
        overdue_.expires_after(5s);    // for a client that reads no more messages
        overdue_.async_wait([self = this->shared_from_this()](boost::system::error_code cancelled) {
            if (!cancelled) beast::get_lowest_layer(self->socket_).close();
        });
    }

    size_t backlog() const override { return backlog_; }
    std::string address() const override { return address_; }

private:
    static constexpr size_t longestFarewell = 64 * 1024;    // unsent bytes for which a closing link waits

    void write() {
        socket_.async_write(asio::buffer(messages_.front()),
                            [self = this->shared_from_this()](boost::system::error_code error, size_t) {
                                if (error) return beast::get_lowest_layer(self->socket_).close();
                                self->backlog_ -= self->messages_.front().size();
                                self->messages_.pop_front();
                                if (!self->messages_.empty()) return self->write();
                                if (self->isClosing_) self->sayGoodbye();
                            });
    }

    void sayGoodbye() {
        socket_.async_close(beast::websocket::close_code::normal,
                            [self = this->shared_from_this()](boost::system::error_code) {});
    }

    beast::websocket::stream<Stream> socket_;
    asio::steady_timer overdue_;
    const std::string address_;
    std::deque<std::vector<uint8_t>> messages_;    // the first one is being sent
    size_t backlog_ = 0;
    bool isOpen_ = true, isClosing_ = false;
};

}

template<class Stream>
asio::awaitable<void> serveRealtime(Stream stream, HttpRequest request, Relay& relay) {
    auto link = std::make_shared<SocketLink<Stream>>(std::move(stream));
    co_await link->serve(std::move(request), relay);
}

template asio::awaitable<void> serveRealtime(PlainStream, HttpRequest, Relay&);
template asio::awaitable<void> serveRealtime(TlsStream, HttpRequest, Relay&);

}
