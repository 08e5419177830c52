#define BOOST_BEAST_FILE_BUFFER_SIZE 65536    // of an asset file, read at once

#include "services/front/streams.h"

#include "engine/base/Log.h"
#include "engine/base/WallClock.h"
#include "engine/base/compress.h"
#include "engine/base/files.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket/rfc6455.hpp>

namespace tess {

namespace {

using namespace std::chrono_literals;
namespace http = beast::http;

// The path of a file below the folder; none for an address that leads anywhere else.
std::filesystem::path findAsset(const std::filesystem::path& folder, std::string_view address) {
    constexpr size_t longest = 255;    // a path of many parts takes milliseconds, and the relay on this thread must not wait
    if (address.size() > longest) return {};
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

constexpr std::string_view pagePath = "/page/", networksPath = "/networks/";
constexpr uint64_t longestPicture = 8 << 20;

const char* kindOf(const std::filesystem::path& file) {
    static const std::map<std::string, const char*> kinds = {{".html", "text/html; charset=utf-8"},
                                                             {".js", "text/javascript; charset=utf-8"},
                                                             {".css", "text/css; charset=utf-8"},
                                                             {".wasm", "application/wasm"}};
    const auto found = kinds.find(file.extension());
    return found == kinds.end() ? "application/octet-stream" : found->second;
}

// The place of a request among those of its address.
struct Turn {
    explicit Turn(Front::State::Peer& peer) : peer(peer), number(++peer.asked) {}
    ~Turn() { ++peer.answered; }
    Turn(const Turn&) = delete;
    int64_t left() const { return number - peer.answered; }    // requests to answer, with this one
    bool hasCome() const { return left() <= Front::State::mostAtOnce; }
    Front::State::Peer& peer;
    const int64_t number;
};

template<class Stream>
class Connection {
public:
    Connection(Stream stream, Front::State& front, Front::State::Peer& peer)
        : stream_(std::move(stream)), front_(front), peer_(peer) {
        mayEnd(Front::State::Rank::silent);
    }
    ~Connection() { protect(); }
    Connection(const Connection&) = delete;

    asio::awaitable<void> serve() {
        if constexpr (std::is_same_v<Stream, TlsStream>) {
            beast::get_lowest_layer(stream_).expires_after(10s);
            co_await stream_.async_handshake(asio::ssl::stream_base::server, asio::use_awaitable);
        }
        for (beast::flat_buffer buffer; isOpen_;) {
            http::request_parser<http::string_body> parser;
            parser.header_limit(16 * 1024);
            parser.body_limit(front_.options.networks ? longestPicture : longestForm);
            beast::get_lowest_layer(stream_).expires_after(120s);
            beast::error_code error;
            co_await http::async_read(stream_, buffer, parser, asio::redirect_error(asio::use_awaitable, error));
            if (error == http::error::body_limit) co_return co_await refuseLongForm();
            if (error) co_return;
            protect();
            request_ = parser.release();
            isOpen_ = request_.keep_alive();
            headOnly_ = request_.method() == http::verb::head;
            front_.usedAt = milliseconds();
            co_await answer();
            if (isOpen_) mayEnd(Front::State::Rank::idle);
        }
    }

private:
    // From now on, the connection may end to make room for others.
    void mayEnd(Front::State::Rank rank) {
        place_ = {rank, number_};
        peer_.replaceable[place_] = &beast::get_lowest_layer(stream_).socket();
    }
    void protect() { peer_.replaceable.erase(place_); }

    asio::awaitable<void> answer() {
        std::string_view path = request_.target(), query;
        if (size_t end = path.find('?'); end != path.npos) {
            query = path.substr(end + 1);
            path = path.substr(0, end);
        }
        const bool isPost = request_.method() == http::verb::post;
        if (path == protocol::scriptPath && (isPost || request_.method() == http::verb::get)) {
            co_await ask(isPost ? HttpMethod::post : HttpMethod::get, isPost ? request_.body() : query);
        } else if (path.starts_with(networksPath) && front_.options.networks) {
            co_await askNetwork(path.substr(networksPath.size()), query);
        } else if (request_.method() != http::verb::get && request_.method() != http::verb::head) {
            co_await send(http::status::method_not_allowed, "Only GET and HEAD");
        } else if (path == "/page" ||
                   (path == "/" && request_[http::field::accept].find("text/html") != std::string::npos)) {
            // Browsers find the game without its whole address.
            http::response<http::empty_body> elsewhere(http::status::found, 11);
            elsewhere.set(http::field::location, std::string(pagePath) + (query.empty() ? "" : "?") + std::string(query));
            co_await send(std::move(elsewhere));
        } else if (path == "/") {
            co_await send(http::status::ok, "tessora-server " + std::string(protocol::version) + "\n");
        } else if (path == protocol::presencePath) {
            co_await attend();
        } else if (path == protocol::realtimePath && beast::websocket::is_upgrade(request_)) {
            if (!co_await mayAsk(peer_.webSockets)) co_return;
            isOpen_ = false;
            Front::State::Count here(front_.games);
            co_await serveRealtime(std::move(stream_), std::move(request_), front_.relay);
        } else if (path.starts_with(protocol::assetsPath)) {
            co_await sendFile(front_.options.assets, path.substr(protocol::assetsPath.size()));
        } else if (path.starts_with(pagePath)) {
            co_await sendFile(front_.options.page, path == pagePath ? "index.html" : path.substr(pagePath.size()));
        } else {
            co_await send(http::status::not_found, "There is nothing here");
        }
    }

    // Refuses a request when its address has asked too much. A refusal takes a second, so a client that asks without a pause
    // leaves something to the others behind its address.
    asio::awaitable<bool> mayAsk(Allowance& allowance) {
        if (allowance.take(1, static_cast<double>(milliseconds()) / 1000)) co_return true;
        mayEnd(Front::State::Rank::idle);
        asio::steady_timer pause(stream_.get_executor(), 1s);
        co_await pause.async_wait(asio::use_awaitable);
        protect();
        co_await send(http::status::too_many_requests, "Too many requests");
        co_return false;
    }

    asio::awaitable<void> ask(HttpMethod method, std::string_view form) {
        std::string_view token = request_[protocol::tokenHeader];
        token.remove_prefix(token.starts_with(protocol::tokenPrefix) ? protocol::tokenPrefix.size() : token.size());
        const GameServer::Request question{method, std::string(form), request_[protocol::keyHeader], std::string(token),
                                           &peer_.newcomers};
        const bool isList = GameServer::isList(question);
        if (!co_await mayAsk(isList ? peer_.lists : peer_.requests)) co_return;
        std::optional<Turn> turn(std::in_place, peer_);
        for (asio::steady_timer pause(stream_.get_executor()); !turn->hasCome();) {
            pause.expires_after(std::chrono::milliseconds(turn->left()));
            co_await pause.async_wait(asio::use_awaitable);
        }
        // The disk may be slow, and the relay on this thread must not wait for it.
        auto work = [&]() -> asio::awaitable<GameServer::Answer> { co_return front_.game.answer(question); };
        std::string failure;
        try {
            auto [text, isLost] = co_await asio::co_spawn(isList ? front_.lister : front_.worker, work, asio::use_awaitable);
            turn.reset();
            if (isLost) {
                headOnly_ = true;    // cut behind it
                isOpen_ = false;
            }
            co_return co_await send(http::status::ok, std::move(text));
        } catch (const DatabaseError& error) {
            failure = error.what();
        }
        logError("game server: " + failure);
        co_await send(http::status::service_unavailable, "The accounts can't be reached");
    }

    // Read the rest of the request first: a client that is still sending wouldn't read the answer.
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
        mayEnd(Front::State::Rank::present);
        char nothing[1];
        co_await stream_.async_read_some(asio::buffer(nothing), asio::use_awaitable);
    }

    asio::awaitable<void> askNetwork(std::string_view path, std::string_view query) {
        if (!co_await mayAsk(peer_.requests)) co_return;
        const NetworkQuestion question{std::string(path), std::string(query), request_.body(),
                                       (front_.tls ? "https://" : "http://") + std::string(request_[http::field::host])};
        auto work = [&]() -> asio::awaitable<NetworkAnswer> { co_return front_.options.networks(question); };
        NetworkAnswer answer = co_await asio::co_spawn(front_.worker, work, asio::use_awaitable);
        http::response<http::string_body> response(answer.isRefused ? http::status::bad_request : http::status::ok, 11,
                                                   std::move(answer.text));
        response.set(http::field::content_type, answer.kind);
        co_await send(std::move(response));
    }

    // A client that has the file already is only told that it hasn't changed.
    asio::awaitable<void> sendFile(const std::filesystem::path& folder, std::string_view address) {
        const std::filesystem::path file = findAsset(folder, address);
        std::error_code gone;
        const uintmax_t size = file.empty() ? 0 : std::filesystem::file_size(file, gone);
        const auto changed = file.empty() ? std::filesystem::file_time_type() : std::filesystem::last_write_time(file, gone);
        if (file.empty() || gone) co_return co_await send(http::status::not_found, "There is no such asset");
        const std::string version =
            "\"" + std::to_string(size) + "-" + std::to_string(changed.time_since_epoch().count()) + "\"";
        auto head = [&](auto response) {
            response.set(http::field::etag, version);
            response.set(http::field::content_type, kindOf(file));
            return response;
        };
        if (request_[http::field::if_none_match] == version) {
            http::response<http::empty_body> same(http::status::not_modified, 11);
            co_return co_await send(head(std::move(same)));
        }
        const std::string_view accepted = request_[http::field::accept_encoding];
        // Large files were packed when the game was built.
        const std::filesystem::path ready = file.string() + ".br";
        if (accepted.find("br") != std::string_view::npos && std::filesystem::last_write_time(ready, gone) >= changed &&
            !gone) {
            http::response<http::file_body> packed(http::status::ok, 11);
            beast::error_code error;
            packed.body().open(ready.c_str(), beast::file_mode::scan, error);
            packed.set(http::field::content_encoding, "br");
            packed.set("X-Whole-Size", std::to_string(size));
            if (!error) co_return co_await send(head(std::move(packed)));
        }
        if (accepted.find("gzip") != std::string_view::npos) {
            http::response<http::span_body<const uint8_t>> packed(http::status::ok, 11);
            const std::shared_ptr<const Bytes> bytes = co_await pack(file, version);
            packed.body() = {bytes->data(), bytes->size()};
            packed.set(http::field::content_encoding, "gzip");
            packed.set("X-Whole-Size", std::to_string(size));    // for clients that show the progress
            co_return co_await send(head(std::move(packed)));
        }
        http::response<http::file_body> whole;
        beast::error_code error;
        whole.body().open(file.c_str(), beast::file_mode::scan, error);
        if (error) co_return co_await send(http::status::not_found, "There is no such asset");
        co_await send(head(std::move(whole)));
    }

    // Clients that want a new file at the same moment wait for one packing. Only the packer's thread uses `packed`.
    asio::awaitable<std::shared_ptr<const Bytes>> pack(std::filesystem::path file, std::string version) {
        auto work = [&]() -> asio::awaitable<std::shared_ptr<const Bytes>> {
            Front::State::Packed& packed = front_.packed[file];
            if (packed.version != version) packed = {version, std::make_shared<const Bytes>(gzip(readFile(file)))};
            co_return packed.bytes;
        };
        co_return co_await asio::co_spawn(front_.packer, work, asio::use_awaitable);
    }

    asio::awaitable<void> send(http::status status, std::string text) {
        http::response<http::string_body> response(status, 11, std::move(text));
        co_await send(std::move(response));
    }

    template<class Body>
    asio::awaitable<void> send(http::response<Body> response) {
        if (response.find(http::field::content_type) == response.end())
            response.set(http::field::content_type, "application/octet-stream");
        response.set(http::field::cache_control, "no-cache");    // the client asks each time whether the file has changed
        response.keep_alive(isOpen_);
        response.prepare_payload();
        http::response_serializer<Body> serializer(response);
        auto& socket = beast::get_lowest_layer(stream_);
        socket.expires_after(30s);
        if (headOnly_) co_return void(co_await http::async_write_header(stream_, serializer, asio::use_awaitable));
        for (bool isLong = false; !serializer.is_done(); isLong = true) {
            socket.expires_after(30s);
            if (isLong) mayEnd(Front::State::Rank::idle);    // its client may read nothing
            co_await http::async_write_some(stream_, serializer, asio::use_awaitable);
            protect();
        }
    }

    Stream stream_;
    Front::State& front_;
    Front::State::Peer& peer_;
    const int64_t number_ = ++front_.lastConnection;
    Front::State::Replaceable::key_type place_;
    HttpRequest request_;
    bool isOpen_ = true;
    bool headOnly_ = false;
};

}

// A household has one address, or a network of the newer ones, whose first 56 bits are its own.
std::string householdOf(const asio::ip::tcp::socket& socket) {
    const asio::ip::address address = socket.remote_endpoint().address();
    if (!address.is_v6() || address.to_v6().is_v4_mapped()) return address.to_string();
    asio::ip::address_v6::bytes_type bytes = address.to_v6().to_bytes();
    std::fill(bytes.begin() + 7, bytes.end(), uint8_t(0));
    return asio::ip::address_v6(bytes).to_string();
}

asio::awaitable<void> serve(asio::ip::tcp::socket socket, Front::State& front) {
    Front::State::Count here(front.connections);
    try {
        Front::State::Peer& peer = front.peer(householdOf(socket));
        Front::State::Count ofPeer(peer.connections);
        if (peer.connections > Front::State::mostOfPeer && !peer.endOldest()) co_return;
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
