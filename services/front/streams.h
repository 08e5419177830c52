#pragma once

#include "services/front/State.h"

#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>
#include <boost/beast/ssl/ssl_stream.hpp>

namespace tess {

namespace beast = boost::beast;

using PlainStream = beast::tcp_stream;
using TlsStream = beast::ssl_stream<PlainStream>;
using HttpRequest = beast::http::request<beast::http::string_body>;

// The other side's address, without the part that a household can choose.
std::string householdOf(const asio::ip::tcp::socket& socket);

// Serves a connection that asked to become a WebSocket, as a link of the relay.
template<class Stream>
asio::awaitable<void> serveRealtime(Stream stream, HttpRequest request, Relay& relay);

}
