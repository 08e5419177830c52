#include "engine/net/Connection.h"

#include "engine/base/Log.h"
#include "engine/net/address.h"
#include "engine/wire/messages.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/connect.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>

#include <atomic>
#include <deque>
#include <mutex>
#include <thread>

namespace tess {

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using asio::use_awaitable;
using boost::system::error_code;

constexpr double closeWithin = 1;                  // seconds, for what is still to be sent and the other side's answer
constexpr size_t mostUnread = 32 * 1024 * 1024;    // bytes: many minutes of a battle that nobody looks at

struct Url {
    bool encrypted;
    std::string host, port, path;
};

Url parse(const RelayAddress& address) {
    auto fail = [&](const char* what) { throw std::invalid_argument("the relay's address " + address.url + what); };
    std::string_view rest = address.url;
    Url url;
    url.encrypted = rest.starts_with("wss://");
    if (!url.encrypted && !rest.starts_with("ws://")) fail(" begins neither with ws:// nor with wss://");
    rest.remove_prefix(url.encrypted ? 6 : 5);
    size_t slash = std::min(rest.find('/'), rest.size());
    url.path = slash < rest.size() ? rest.substr(slash) : "/";
    rest = rest.substr(0, slash);
    size_t colon = rest.rfind(':');
    if (rest.ends_with(']')) colon = std::string_view::npos;
    url.host = rest.substr(0, colon);
    url.port = colon < rest.size() ? rest.substr(colon + 1) : url.encrypted ? "443" : "80";
    if (url.host.starts_with('[') && url.host.ends_with(']')) url.host = url.host.substr(1, url.host.size() - 2);
    if (url.host.empty()) fail(" names no host");
    if (!url.encrypted && !isThisMachine(url.host) && !address.unencryptedAnywhere)
        fail(" needs wss://, since it is on another machine");
    return url;
}

// The thread that all connections of the program share.
class Background {
public:
    static Background& get() {
        static Background background;
        return background;
    }
    std::atomic<int> sockets = 0;
    asio::io_context context;

private:
    Background() : work_(context.get_executor()), thread_([this] { context.run(); }) {}
    ~Background() {
        // At the program's end, messages that were sent still get time to leave.
        for (double end = steadyTime() + closeWithin; sockets > 0 && steadyTime() < end;)
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        context.stop();
        thread_.join();
    }
    asio::executor_work_guard<asio::io_context::executor_type> work_;
    std::thread thread_;
};

// Events that the main thread has not fetched yet.
class Inbox {
public:
    // Throws when the main thread has left too much here.
    void put(Connection::Event event) {
        std::lock_guard lock(mutex_);
        size_t size = event.message.size();
        if (size > 0 && unread_ + size > mostUnread) throw boost::system::system_error(asio::error::no_buffer_space);
        unread_ += size;
        events_.push_back(std::move(event));
    }
    std::optional<Connection::Event> take() {
        std::lock_guard lock(mutex_);
        if (events_.empty()) return {};
        Connection::Event event = std::move(events_.front());
        events_.pop_front();
        unread_ -= event.message.size();
        return event;
    }

private:
    std::mutex mutex_;
    std::deque<Connection::Event> events_;
    size_t unread_ = 0;
};

asio::ssl::context encryption(const RelayAddress& address) {
    asio::ssl::context context(asio::ssl::context::tls_client);
    context.set_verify_mode(asio::ssl::verify_peer);
    context.set_default_verify_paths();
    if (!address.certificates.empty()) context.load_verify_file(address.certificates);
    return context;
}

// Lives on the background thread, as long as it has something to do there.
class Socket : public std::enable_shared_from_this<Socket> {
public:
    Socket() { ++Background::get().sockets; }
    virtual ~Socket() { --Background::get().sockets; }
    virtual void start() = 0;
    virtual void send(Bytes message) = 0;
    virtual void close() = 0;
    virtual void cut(double seconds) = 0;
};

template<class Stream>
class SocketOver final : public Socket {
public:
    template<class... Arguments>
    SocketOver(Url url, std::shared_ptr<Inbox> inbox, Arguments&... arguments)
        : url_(std::move(url)), inbox_(std::move(inbox)), stream_(Background::get().context, arguments...) {}

    void start() override {
        auto self = shared_from_this();
        asio::co_spawn(stream_.get_executor(), [this, self] { return run(); }, asio::detached);
        asio::co_spawn(stream_.get_executor(), [this, self] { return watch(); }, asio::detached);
    }

    void send(Bytes message) override {
        queue_.push_back(std::move(message));
        write();
    }
    void close() override {
        closeBy_ = steadyTime() + closeWithin;
        write();
    }
    void cut(double seconds) override { silentUntil_ = steadyTime() + seconds; }

private:
    asio::awaitable<void> run() {
        ConnectionEnd end = ConnectionEnd::unreachable;
        try {
            auto& socket = beast::get_lowest_layer(stream_);
            asio::ip::tcp::resolver resolver(stream_.get_executor());
            auto endpoints = co_await resolver.async_resolve(url_.host, url_.port, use_awaitable);
            co_await asio::async_connect(socket, endpoints, use_awaitable);
            socket.set_option(asio::ip::tcp::no_delay(true));
            if constexpr (!std::is_same_v<Stream, asio::ip::tcp::socket>) {
                auto& encrypted = stream_.next_layer();
                encrypted.set_verify_callback(asio::ssl::host_name_verification(url_.host));
                SSL_set_tlsext_host_name(encrypted.native_handle(), url_.host.c_str());
                co_await encrypted.async_handshake(asio::ssl::stream_base::client, use_awaitable);
            }
            stream_.binary(true);
            stream_.read_message_max(wire::longestToClient);
            co_await stream_.async_handshake(url_.host + ":" + url_.port, url_.path, use_awaitable);
            end = ConnectionEnd::lost;
            open_ = true;
            ping();
            while (true) {
                beast::flat_buffer buffer;
                co_await stream_.async_read(buffer, use_awaitable);
                while (steadyTime() < silentUntil_) co_await wait(0.05);
                heardAt_ = steadyTime();
                auto* data = static_cast<const uint8_t*>(buffer.data().data());
                if (buffer.size() > 0) inbox_->put({Bytes(data, data + buffer.size()), {}, heardAt_});
            }
        } catch (const boost::system::system_error&) {
            finish(end);
        } catch (const std::exception& error) {
            logError(std::string("reading from the relay failed: ") + error.what());
            finish(end);
        }
    }

    asio::awaitable<void> watch() {
        while (!ended_) {
            double now = steadyTime();
            if (now - heardAt_ > wire::silenceLimit) finish(ConnectionEnd::silence);
            if (now > closeBy_) finish(ConnectionEnd::lost);
            if (open_ && now >= pingAt_) ping();
            write();
            co_await wait(0.1);
        }
    }

    // The first few come soon after one another, to learn the time.
    void ping() {
        double now = steadyTime();
        pingAt_ = now + (++pings_ < 4 ? 0.2 : wire::pingEvery);
        ByteWriter message;
        wire::write(message, wire::Ping{now});
        send(message.take());
    }

    asio::awaitable<void> wait(double seconds) {
        asio::steady_timer timer(stream_.get_executor(), std::chrono::microseconds(static_cast<int64_t>(seconds * 1e6)));
        co_await timer.async_wait(use_awaitable);
    }

    void write() {
        if (!open_ || writing_ || steadyTime() < silentUntil_) return;
        if (queue_.empty() && closeBy_ == never) return;
        writing_ = true;
        if (queue_.empty())
            return stream_.async_close(websocket::close_code::normal, [self = shared_from_this()](error_code) {});
        stream_.async_write(asio::buffer(queue_.front()), [this, self = shared_from_this()](error_code error, size_t) {
            writing_ = false;
            queue_.pop_front();
            if (!error) write();
        });
    }

    void finish(ConnectionEnd end) {
        if (std::exchange(ended_, true)) return;
        inbox_->put({{}, end, steadyTime()});
        error_code ignored;
        beast::get_lowest_layer(stream_).close(ignored);
    }

    static constexpr double never = std::numeric_limits<double>::infinity();
    Url url_;
    std::shared_ptr<Inbox> inbox_;
    websocket::stream<Stream> stream_;
    std::deque<Bytes> queue_;
    bool open_ = false, writing_ = false, ended_ = false;
    double heardAt_ = steadyTime();
    double pingAt_ = 0;
    int pings_ = 0;
    double closeBy_ = never;
    double silentUntil_ = 0;
};

class SocketConnection final : public Connection {
public:
    explicit SocketConnection(const RelayAddress& address) {
        Url url = parse(address);
        if (url.encrypted) {
            asio::ssl::context context = encryption(address);
            socket_ = std::make_shared<SocketOver<asio::ssl::stream<asio::ip::tcp::socket>>>(url, inbox_, context);
        } else {
            socket_ = std::make_shared<SocketOver<asio::ip::tcp::socket>>(url, inbox_);
        }
        post([socket = socket_] { socket->start(); });
    }
    ~SocketConnection() override {
        post([socket = socket_] { socket->close(); });
    }

    void send(Bytes message) override {
        post([socket = socket_, message = std::move(message)]() mutable { socket->send(std::move(message)); });
    }
    std::optional<Event> next() override { return inbox_->take(); }
    void cut(double seconds) override {
        post([socket = socket_, seconds] { socket->cut(seconds); });
    }

private:
    static void post(auto task) { asio::post(Background::get().context, std::move(task)); }

    std::shared_ptr<Inbox> inbox_ = std::make_shared<Inbox>();
    std::shared_ptr<Socket> socket_;
};

}

double steadyTime() {
    static const auto start = std::chrono::steady_clock::now();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

std::unique_ptr<Connection> connectTo(const RelayAddress& address) { return std::make_unique<SocketConnection>(address); }

}
