#include "engine/net/TransferState.h"

#include "engine/base/format.h"
#include "engine/net/address.h"

#include <algorithm>
#include <stdexcept>

namespace tess {

namespace {

constexpr int mostRedirects = 10;
constexpr size_t mostRoomAhead = 256 << 20;    // the most memory that is reserved for the length that a server announces

size_t take(char* bytes, size_t, size_t count, void* into) {
    auto& state = *static_cast<Transfer::State*>(into);
    Bytes& data = state.data;
    if (data.empty()) {
        curl_off_t expected = 0;
        curl_easy_getinfo(state.handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &expected);
        data.reserve(std::clamp<curl_off_t>(expected, count, mostRoomAhead));
    }
    data.insert(data.end(), bytes, bytes + count);
    long status = 0;
    curl_easy_getinfo(state.handle, CURLINFO_RESPONSE_CODE, &status);
    if (!Patience::isLater(static_cast<int>(status))) state.patience.hear();
    return count;
}

// Blanks and letters of other scripts may stand in an address as they are.
std::string asciiAddress(std::string_view address) {
    std::string result;
    for (size_t i = 0; i < address.size(); ++i) {
        bool plain = address[i] > ' ' && address[i] < 127;
        result += plain ? std::string(1, address[i]) : escapeForAddress(address.substr(i, 1));
    }
    return result;
}

std::string partOf(const std::string& address, CURLUPart part) {
    CURLU* parts = curl_url();
    char* text = nullptr;
    if (curl_url_set(parts, CURLUPART_URL, address.c_str(), 0) == CURLUE_OK)
        curl_url_get(parts, part, &text, CURLU_DEFAULT_PORT);
    std::string result = text ? text : "";
    curl_free(text);
    curl_url_cleanup(parts);
    return result;
}

bool sameServer(const std::string& a, const std::string& b) {
    auto same = [&](CURLUPart part) { return partOf(a, part) == partOf(b, part); };
    return same(CURLUPART_SCHEME) && same(CURLUPART_HOST) && same(CURLUPART_PORT);
}

}

Transfer::State::State(std::string to) : address(std::move(to)) {
    std::string ascii = asciiAddress(address);
    auto set = [this](CURLoption option, auto value) { curl_easy_setopt(handle, option, value); };
    set(CURLOPT_URL, ascii.c_str());
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_PROTOCOLS_STR, "http,https,file");
    set(CURLOPT_WRITEFUNCTION, take);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_ERRORBUFFER, detail);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(INT32_MAX));    // ours count instead
    set(CURLOPT_BUFFERSIZE, 64L << 10);                              // a hundred of them at most are read in one frame
    if (isThisMachine(hostOf(ascii))) set(CURLOPT_PROXY, "");
}

Transfer::State::~State() {
    stop();
    curl_easy_cleanup(handle);
    curl_mime_free(files);
    curl_slist_free_all(headers);
}

void Transfer::State::setHeaders(const std::vector<std::pair<std::string, std::string>>& wanted) {
    curl_slist_free_all(headers);
    headers = curl_slist_append(nullptr, "Expect:");    // bodies go at once, without asking first
    for (const auto& [name, value] : wanted) {
        std::string line = name + ": " + value;
        if (std::any_of(line.begin(), line.end(), [](unsigned char sign) { return sign < ' ' && sign != '\t'; }))
            throw std::invalid_argument("a header with line breaks: " + name);
        headers = curl_slist_append(headers, line.c_str());
    }
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, headers);
}

void Transfer::State::setForm(const Form& form) {
    isPost = true;
    if (form.files().empty()) {
        std::string body = form.encoded();
        curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body.size()));
        curl_easy_setopt(handle, CURLOPT_COPYPOSTFIELDS, body.c_str());
        return;
    }
    files = curl_mime_init(handle);
    curl_easy_setopt(handle, CURLOPT_MIMEPOST, files);
    auto add = [this](const std::string& name, ByteView data) {
        curl_mimepart* part = curl_mime_addpart(files);
        curl_mime_name(part, name.c_str());
        curl_mime_data(part, data.text().data(), data.size());
        return part;
    };
    for (const auto& [name, value] : form.fields()) add(name, value);
    for (const Form::File& file : form.files()) {
        curl_mimepart* part = add(file.field, file.data);
        curl_mime_filename(part, file.name.c_str());
        curl_mime_type(part, file.mediaType.c_str());
    }
}

void Transfer::State::stop() {
    if (multi) curl_multi_remove_handle(multi, handle);
    multi = nullptr;
}

void Transfer::State::finish(Failure why, std::string text) {
    stop();
    finished = true;
    failure = why;
    error = std::move(text);
}

void Transfer::State::miss(std::string why) {
    if (total > limits.total || !patience.allowsAnother()) return finish(Failure::noAnswer, std::move(why));
    stop();
    data.clear();
    silent = 0;
    moved = 0;
    curl_easy_setopt(handle, CURLOPT_FRESH_CONNECT, 1L);    // a kept connection may have died with the line
}

bool Transfer::State::follow() {
    char *from = nullptr, *to = nullptr;
    curl_easy_getinfo(handle, CURLINFO_EFFECTIVE_URL, &from);
    curl_easy_getinfo(handle, CURLINFO_REDIRECT_URL, &to);
    if (!to) return false;
    if (++redirects > mostRedirects) {
        finish(Failure::status, "sent on more than " + std::to_string(mostRedirects) + " times");
        return true;
    }
    std::string next = to;
    if (std::string_view(from).starts_with("https:") && !next.starts_with("https:")) {
        finish(Failure::status, "sent on without encryption");
        return true;
    }
    if (!sameServer(from, next)) setHeaders({});    // they hold the player's login
    if (isPost && status < 307) {                   // the older ones mean: fetch the answer there
        isPost = false;
        curl_easy_setopt(handle, CURLOPT_HTTPGET, 1L);
    }
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_URL, next.c_str());
    data.clear();
    CURLM* again = multi;
    stop();
    run(again);
    return true;
}

void Transfer::State::run(CURLM* in) {
    *detail = '\0';
    curl_multi_add_handle(in, handle);
    multi = in;
}

std::string Transfer::State::overdue(float seconds) {
    curl_off_t down = 0, up = 0, prepared = 0;
    long headerBytes = 0;
    curl_easy_getinfo(handle, CURLINFO_SIZE_DOWNLOAD_T, &down);
    curl_easy_getinfo(handle, CURLINFO_SIZE_UPLOAD_T, &up);
    curl_easy_getinfo(handle, CURLINFO_HEADER_SIZE, &headerBytes);
    curl_easy_getinfo(handle, CURLINFO_PRETRANSFER_TIME_T, &prepared);
    curl_off_t now = down + up + headerBytes + (prepared > 0);
    silent = now == moved ? silent + seconds : 0;
    total += seconds;
    moved = now;
    if (total > limits.total) return "not done within " + formatNumber(limits.total, "0.#") + " s";
    if (prepared == 0)
        return silent > limits.connect ? "no connection within " + formatNumber(limits.connect, "0.#") + " s" : "";
    long connectionsMade = 0;
    curl_easy_getinfo(handle, CURLINFO_NUM_CONNECTS, &connectionsMade);
    const bool isKept = patience.hasKey() && connectionsMade == 0;
    const float most = isKept ? std::min(limits.silence, Patience::onKeptConnection) : limits.silence;
    return silent > most ? "silent for " + formatNumber(most, "0.#") + " s" : "";
}

}
