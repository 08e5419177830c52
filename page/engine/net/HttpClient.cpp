// engine/net's Transfer, HttpClient and address over the browser's own requests. Redirects, proxies, certificates and
// kept connections are the browser's; the page's origin must be allowed by servers elsewhere (CORS).
#include "engine/net/HttpClient.h"
#include "engine/base/WallClock.h"
#include "engine/base/format.h"
#include "engine/net/Patience.h"
#include "engine/net/address.h"

#include <algorithm>
#include <cstring>
#include <emscripten/fetch.h>
#include <stdexcept>

namespace tess {

struct Transfer::State {
    std::string address, method = "GET", body, error;
    std::vector<std::string> headers;
    TransferLimits limits;
    Patience patience;
    Bytes data;
    Failure failure = Failure::none;
    int status = 0;
    bool finished = false, answered = false;
    float total = 0, silent = 0, part = 0, whole = 0;
    emscripten_fetch_t* request = nullptr;    // none in a pause between two tries

    ~State() { stop(); }
    void stop() {
        if (!request) return;
        request->userData = nullptr;
        emscripten_fetch_close(std::exchange(request, nullptr));
    }
    void finish(Failure why, std::string text) {
        stop();
        finished = true;
        failure = why;
        error = std::move(text);
    }
    // No answer has come: begins another try, or finishes.
    void miss(std::string why) {
        if (total > limits.total || !patience.allowsAnother()) return finish(Failure::noAnswer, std::move(why));
        stop();
        data.clear();
        answered = false;
        silent = part = whole = 0;
    }
    static void ended(emscripten_fetch_t* fetch) {
        auto* state = static_cast<State*>(fetch->userData);
        if (!state) return;
        state->status = fetch->status;
        state->data.assign(fetch->data, fetch->data + (fetch->data ? fetch->numBytes : 0));
        state->answered = true;
    }
    static void moved(emscripten_fetch_t* fetch) {
        auto* state = static_cast<State*>(fetch->userData);
        if (!state) return;
        state->silent = 0;
        if (!Patience::isLater(fetch->status)) state->patience.hear();
        if (state->whole == 0) state->whole = sizeIn(fetch);
        if (state->whole > 0) state->part = std::min(float(fetch->dataOffset) / state->whole, 1.f);
    }
    // A packed answer has its real size in a header.
    static float sizeIn(emscripten_fetch_t* fetch) {
        std::string headers(emscripten_fetch_get_response_headers_length(fetch) + 1, '\0');
        emscripten_fetch_get_response_headers(fetch, headers.data(), headers.size());
        std::ranges::transform(headers, headers.begin(), [](unsigned char letter) { return std::tolower(letter); });
        constexpr std::string_view name = "x-whole-size:";
        const size_t at = headers.find(name);
        return at == headers.npos ? float(fetch->totalBytes) : std::strtof(headers.c_str() + at + name.size(), nullptr);
    }
    void run() {
        emscripten_fetch_attr_t attributes;
        emscripten_fetch_attr_init(&attributes);
        std::strcpy(attributes.requestMethod, method.c_str());
        attributes.attributes = EMSCRIPTEN_FETCH_LOAD_TO_MEMORY;
        attributes.userData = this;
        attributes.onsuccess = attributes.onerror = ended;
        attributes.onprogress = moved;
        if (method == "POST") {
            attributes.requestData = body.data();
            attributes.requestDataSize = body.size();
        }
        std::vector<const char*> pairs;
        for (const std::string& text : headers) pairs.push_back(text.c_str());
        pairs.push_back(nullptr);
        attributes.requestHeaders = pairs.data();
        request = emscripten_fetch(&attributes, address.c_str());
    }
};

Transfer::State& Transfer::state() const {
    if (!state_) throw std::logic_error("no transfer was started");
    return *state_;
}
bool Transfer::finished() const { return state().finished; }
Transfer::Failure Transfer::failure() const { return state().failure; }
const std::string& Transfer::error() const { return state().error; }
int Transfer::status() const { return state().status; }
const std::string& Transfer::address() const { return state().address; }
const Bytes& Transfer::data() const { return state().data; }
size_t Transfer::received() const { return state().data.size(); }
float Transfer::progress() const { return finished() ? ok() : state().part; }
void Transfer::release() {
    if (!state_) return;
    if (!finished()) state().finish(Failure::noAnswer, "released");
    state().data = {};
}

HttpClient::HttpClient() : multi_(nullptr) {}
HttpClient::~HttpClient() = default;

Transfer HttpClient::get(std::string address, const TransferOptions& options) {
    auto transfer = std::make_shared<Transfer::State>();
    transfer->address = std::move(address);
    return start(transfer, options);
}
Transfer HttpClient::head(std::string address, const TransferOptions& options) {
    auto transfer = std::make_shared<Transfer::State>();
    transfer->address = std::move(address);
    transfer->method = "HEAD";
    return start(transfer, options);
}
Transfer HttpClient::post(std::string address, const Form& form, const TransferOptions& options) {
    auto transfer = std::make_shared<Transfer::State>();
    transfer->address = std::move(address);
    transfer->method = "POST";
    if (form.files().empty()) {
        transfer->headers = {"Content-Type", "application/x-www-form-urlencoded"};
        transfer->body = form.encoded();
        return start(transfer, options);
    }
    const std::string line = "tessora-part-of-a-form";
    transfer->headers = {"Content-Type", "multipart/form-data; boundary=" + line};
    std::string& body = transfer->body;
    for (const auto& [name, value] : form.fields())
        body += "--" + line + "\r\nContent-Disposition: form-data; name=\"" + name + "\"\r\n\r\n" + value + "\r\n";
    for (const Form::File& file : form.files())
        body += "--" + line + "\r\nContent-Disposition: form-data; name=\"" + file.field + "\"; filename=\"" + file.name +
                "\"\r\nContent-Type: " + file.mediaType + "\r\n\r\n" + std::string(ByteView(file.data).text()) + "\r\n";
    body += "--" + line + "--\r\n";
    return start(transfer, options);
}

Transfer HttpClient::start(const std::shared_ptr<Transfer::State>& transfer, const TransferOptions& options) {
    for (const auto& [name, value] : options.headers) transfer->headers.insert(transfer->headers.end(), {name, value});
    transfer->limits = options.limits;
    transfer->patience = Patience(options);
    transfer->run();
    if (running_.empty()) lastPoll_ = milliseconds();
    running_.push_back(transfer);
    return Transfer(transfer);
}

void HttpClient::poll(float) {
    if (running_.empty()) {
        serverSilence = 0;
        return;
    }
    finishDone();
    checkLimits();
    std::erase_if(running_, [](const auto& transfer) { return transfer->finished; });
}

void HttpClient::finishDone() {
    for (auto& transfer : running_) {
        if (!transfer->answered || transfer->finished) continue;
        const std::string refusal = "HTTP status " + std::to_string(transfer->status);
        if (transfer->status == 0 || Patience::isLater(transfer->status)) {
            const std::string server = transfer->address.substr(0, transfer->address.find('?'));
            transfer->miss(transfer->status == 0 ? "no answer from " + server : refusal);
            continue;
        }
        transfer->patience.hear();
        if (transfer->status >= 400)
            transfer->finish(Transfer::Failure::status, refusal);
        else
            transfer->finish(Transfer::Failure::none, "");
    }
}

void HttpClient::checkLimits() {
    int64_t now = milliseconds();
    float seconds = static_cast<float>(std::min<int64_t>(now - lastPoll_, 1000)) / 1000;
    lastPoll_ = now;
    bool waits = false, hears = false;
    for (auto& transfer : running_) {
        Patience& patience = transfer->patience;
        waits |= patience.isOn();
        hears |= patience.hasHeard();
        patience.pass(seconds);
        if (transfer->finished) continue;
        if (!transfer->request) {
            if (patience.isPauseOver()) transfer->run();
            continue;
        }
        transfer->total += seconds;
        transfer->silent += seconds;
        if (transfer->total > transfer->limits.total || transfer->silent > transfer->limits.silence)
            transfer->miss("silent for " + formatNumber(transfer->silent, "0.#") + " s");
    }
    serverSilence = hears || !waits ? 0 : serverSilence + seconds;
}

HttpClient& http() {
    static HttpClient client;
    return client;
}

std::string hostOf(const std::string& address) {
    size_t begin = address.find("://");
    if (begin == std::string::npos) return "";
    std::string rest = address.substr(begin + 3, address.find_first_of("/?#", begin + 3) - begin - 3);
    rest.erase(0, rest.find('@') + 1);
    return rest.starts_with('[') ? rest.substr(0, rest.find(']') + 1) : rest.substr(0, rest.find(':'));
}
bool isThisMachine(const std::string& host) {
    return host == "localhost" || host == "::1" || host == "[::1]" ||
           (host.starts_with("127.") && host.find_first_not_of("0123456789.") == host.npos);
}

}
