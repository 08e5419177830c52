#define BOOST_BEAST_FILE_BUFFER_SIZE 65536    // of an asset file, read at once

#include "services/front/streams.h"

#include "engine/base/Log.h"
#include "engine/base/WallClock.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket/rfc6455.hpp>

namespace tess {

namespace {

using namespace std::chrono_literals;
namespace http = beast::http;

// A file below the folder; none for anything else that the address may name.
std::filesystem::path findAsset(const std::filesystem::path& folder, std::string_view address) {
    std::filesystem::path path = folder;
    std::string name;
    try {
        name = unescape(address);
    } catch (const BadRequest&) {
        return {};
    }
    for (size_t from = 0, end = 0; end != name.npos; from = end + 1) {
        end = name.find('/', from);
        std::string part = name.substr(from, end - from);
        if (part.empty() || part.starts_with('.')) return {};    // ".." too
        path /= part;
    }
    std::error_code error;
    return std::filesystem::is_regular_file(path, error) ? path : std::filesystem::path();
}

template<class Stream>
class Connection {
public:
    Connection(Stream stream, Front::State& front, Front::State::Peer& peer)
        : stream_(std::move(stream)), front_(front), peer_(peer) {}

    asio::awaitable<void> serve() {
        if constexpr (std::is_same_v<Stream, TlsStream>) {
            beast::get_lowest_layer(stream_).expires_after(10s);
            co_await stream_.async_handshake(asio::ssl::stream_base::server, asio::use_awaitable);
        }
        for (beast::flat_buffer buffer; isOpen_;) {
            http::request_parser<http::string_body> parser;
            parser.header_limit(16 * 1024);
            parser.body_limit(longestForm);
            beast::get_lowest_layer(stream_).expires_after(120s);
            beast::error_code error;
            co_await http::async_read(stream_, buffer, parser, asio::redirect_error(asio::use_awaitable, error));
            if (error == http::error::body_limit) co_return co_await refuseLongForm();
            if (error) co_return;
            request_ = parser.release();
            isOpen_ = request_.keep_alive();
            headOnly_ = request_.method() == http::verb::head;
            front_.usedAt = milliseconds();
            co_await answer();
        }
    }

private:
    asio::awaitable<void> answer() {
        std::string_view path = request_.target(), query;
        if (size_t end = path.find('?'); end != path.npos) {
            query = path.substr(end + 1);
            path = path.substr(0, end);
        }
        const bool isPost = request_.method() == http::verb::post;
        if (path == protocol::scriptPath && (isPost || request_.method() == http::verb::get)) {
            co_await ask(isPost ? HttpMethod::post : HttpMethod::get, isPost ? request_.body() : query);
        } else if (request_.method() != http::verb::get && request_.method() != http::verb::head) {
            co_await send(http::status::method_not_allowed, "Only GET and HEAD");
        } else if (path == "/") {
            co_await send(http::status::ok, "tessora-server " + std::string(protocol::version) + "\n");
        } else if (path == protocol::presencePath) {
            co_await attend();
        } else if (path == protocol::realtimePath && beast::websocket::is_upgrade(request_)) {
            if (!peer_.mayAsk()) co_return co_await send(http::status::too_many_requests, "Too many requests");
            isOpen_ = false;
            Front::State::Count here(front_.games);
            co_await serveRealtime(std::move(stream_), std::move(request_), front_.relay);
        } else if (path.starts_with(protocol::assetsPath)) {
            co_await sendAsset(path.substr(protocol::assetsPath.size()));
        } else {
            co_await send(http::status::not_found, "There is nothing here");
        }
    }

    asio::awaitable<void> ask(HttpMethod method, std::string_view form) {
        if (!peer_.mayAsk()) co_return co_await send(http::status::too_many_requests, "Too many requests");
        std::string_view token = request_[protocol::tokenHeader];
        token.remove_prefix(token.starts_with(protocol::tokenPrefix) ? protocol::tokenPrefix.size() : token.size());
        const GameServer::Request question{method, std::string(form), request_[protocol::keyHeader], std::string(token)};
        // The disk may take its time, and the relay has none.
        auto work = [&]() -> asio::awaitable<GameServer::Answer> { co_return front_.game.answer(question); };
        std::string failure;
        try {
            auto [text, isLost] = co_await asio::co_spawn(front_.worker, work, asio::use_awaitable);
            if (isLost) {
                headOnly_ = true;    // cut behind it
                isOpen_ = false;
            }
            co_return co_await send(http::status::ok, std::move(text));
        } catch (const DatabaseError& error) {
            failure = error.what();
        }
        logError("game server: " + failure);
        co_await send(http::status::internal_server_error, "The accounts can't be reached");
    }

    // Who is still sending hears the answer only if all that he sends is read.
    asio::awaitable<void> refuseLongForm() {
        isOpen_ = false;
        co_await send(http::status::payload_too_large, "The form is too long");
        beast::get_lowest_layer(stream_).expires_after(5s);
        for (char rest[4096];;) co_await stream_.async_read_some(asio::buffer(rest), asio::use_awaitable);
    }

    // An answer without an end.
    asio::awaitable<void> attend() {
        static constexpr std::string_view head = "HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n";
        isOpen_ = false;
        Front::State::Count here(front_.games);
        auto& socket = beast::get_lowest_layer(stream_);
        socket.expires_never();
        socket.socket().set_option(asio::socket_base::keep_alive(true));
        co_await asio::async_write(stream_, asio::buffer(head), asio::use_awaitable);
        char nothing[1];
        co_await stream_.async_read_some(asio::buffer(nothing), asio::use_awaitable);
    }

    asio::awaitable<void> sendAsset(std::string_view address) {
        http::response<http::file_body> response;
        beast::error_code error = http::error::bad_target;
        if (std::filesystem::path file = findAsset(front_.options.assets, address); !file.empty())
            response.body().open(file.c_str(), beast::file_mode::scan, error);
        if (error) co_return co_await send(http::status::not_found, "There is no such asset");
        co_await send(std::move(response));
    }

    asio::awaitable<void> send(http::status status, std::string text) {
        http::response<http::string_body> response(status, 11, std::move(text));
        co_await send(std::move(response));
    }

    template<class Body>
    asio::awaitable<void> send(http::response<Body> response) {
        response.set(http::field::content_type, "application/octet-stream");
        response.set(http::field::cache_control, "no-cache");
        response.keep_alive(isOpen_);
        response.prepare_payload();
        http::response_serializer<Body> serializer(response);
        auto& socket = beast::get_lowest_layer(stream_);
        socket.expires_after(30s);
        if (headOnly_) co_return void(co_await http::async_write_header(stream_, serializer, asio::use_awaitable));
        while (!serializer.is_done()) {
            socket.expires_after(30s);
            co_await http::async_write_some(stream_, serializer, asio::use_awaitable);
        }
    }

    Stream stream_;
    Front::State& front_;
    Front::State::Peer& peer_;
    HttpRequest request_;
    bool isOpen_ = true;
    bool headOnly_ = false;
};

}

asio::awaitable<void> serve(asio::ip::tcp::socket socket, Front::State& front) {
    Front::State::Count here(front.connections);
    try {
        Front::State::Peer& peer = front.peer(socket.remote_endpoint().address().to_string());
        Front::State::Count ofPeer(peer.connections);
        if (peer.connections > Front::State::mostOfPeer) co_return;
        if (front.tls) {
            Connection connection(TlsStream(std::move(socket), *front.tls), front, peer);
            co_await connection.serve();
        } else {
            Connection connection(PlainStream(std::move(socket)), front, peer);
            co_await connection.serve();
        }
    } catch (const boost::system::system_error&) {
        // The other side is gone, was silent for too long or doesn't speak HTTP.
    } catch (const std::exception& error) {
        logException("a connection of the front", error);
    }
}

}
