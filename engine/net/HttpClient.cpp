/*
 * Runs HTTP transfers side by side on one curl multi handle, without threads of its own. start
 * hands a transfer to curl and keeps it in running_; nothing moves on until poll is called, which
 * lets curl work, settles what is done, checks the limits and drops what has finished. A try that
 * fails goes to the transfer's miss, and one that pauses is run again from checkLimits.
 */
#include "engine/net/HttpClient.h"

#include "engine/base/WallClock.h"
#include "engine/net/TransferState.h"

#include <algorithm>

namespace tess {

HttpClient::HttpClient() {
    // Runs once in the program; if it fails, every later client throws as well.
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (ready != CURLE_OK) throw std::runtime_error(curl_easy_strerror(ready));
    multi_ = curl_multi_init();
}

HttpClient::~HttpClient() {
    // Nobody polls any more, so whoever still waits gets a failure now, before the handle goes.
    for (auto& transfer : running_) transfer->finish(Transfer::Failure::noAnswer, "the program ends");
    curl_multi_cleanup(multi_);
}

Transfer HttpClient::get(std::string address, const TransferOptions& options) {
    return start(std::make_shared<Transfer::State>(std::move(address)), options);
}

Transfer HttpClient::post(std::string address, const Form& form, const TransferOptions& options) {
    auto transfer = std::make_shared<Transfer::State>(std::move(address));
    transfer->setForm(form);
    return start(transfer, options);
}

Transfer HttpClient::head(std::string address, const TransferOptions& options) {
    auto transfer = std::make_shared<Transfer::State>(std::move(address));
    curl_easy_setopt(transfer->handle, CURLOPT_NOBODY, 1L);
    return start(transfer, options);
}

Transfer HttpClient::start(const std::shared_ptr<Transfer::State>& transfer, const TransferOptions& options) {
    transfer->setHeaders(options.headers);
    transfer->limits = options.limits;
    if (transfer->address.starts_with("http")) transfer->patience = Patience(options);       // a missing file stays missing
    if (transfer->patience.hasKey()) transfer->limits.connect = TransferLimits().connect;    // of each try
    transfer->run(multi_);
    // poll leaves the clock alone while nothing runs; without this the idle time would count
    // against the new transfer.
    if (running_.empty()) lastPoll_ = milliseconds();
    running_.push_back(transfer);
    return Transfer(transfer);
}

void HttpClient::poll(float waitSeconds) {
    if (running_.empty()) {
        serverSilence = 0;
        return;
    }
    int active = 0;
    curl_multi_perform(multi_, &active);
    // Transfers that pause between tries have no multi. If curl has fewer active than there are
    // tries, one is already done, and waiting would only delay its result.
    const auto tries = std::ranges::count_if(running_, [](const auto& transfer) { return transfer->multi != nullptr; });
    if (waitSeconds > 0 && active == tries) {
        curl_multi_poll(multi_, nullptr, 0, static_cast<int>(waitSeconds * 1000), nullptr);
        curl_multi_perform(multi_, &active);
    }
    // Results come before limits, so that an answer that has arrived isn't taken for overdue.
    // Finished transfers are erased last, when no loop goes through the list.
    finishDone();
    checkLimits();
    std::erase_if(running_, [](const auto& transfer) { return transfer->finished; });
}

void HttpClient::finishDone() {
    int left = 0;
    while (CURLMsg* message = curl_multi_info_read(multi_, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        CURLcode result = message->data.result;
        Transfer::State* transfer = nullptr;
        long status = 0;
        // curl gives back the state that belongs to the handle; running_ keeps it alive.
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        curl_easy_getinfo(message->easy_handle, CURLINFO_RESPONSE_CODE, &status);
        transfer->status = static_cast<int>(status);
        const std::string refusal = "HTTP status " + std::to_string(status);
        if (transfer->patience.isOn()) serverIsUntrusted = result == CURLE_PEER_FAILED_VERIFICATION;
        // A broken connection and a status that isLater accepts are both misses. The reason is the
        // status, else curl's detailed text, else its general one.
        if (result != CURLE_OK || Patience::isLater(transfer->status)) {
            transfer->miss(result == CURLE_OK ? refusal : *transfer->detail ? transfer->detail : curl_easy_strerror(result));
            continue;
        }
        // Any other status is an answer, even a 404, which still fails the transfer below.
        transfer->patience.hear();
        if (status >= 400)
            transfer->finish(Transfer::Failure::status, refusal);
        else if (!transfer->follow())
            transfer->finish(Transfer::Failure::none, "");
    }
}

void HttpClient::checkLimits() {
    int64_t now = milliseconds();
    // A frame that took long says nothing about the other side.
    float seconds = static_cast<float>(std::min<int64_t>(now - lastPoll_, 1000)) / 1000;
    lastPoll_ = now;
    bool waits = false, hears = false;
    for (auto& transfer : running_) {
        Patience& patience = transfer->patience;
        // Asked before the check for finished, so transfers that ended in this poll count once
        // more.
        waits |= patience.isOn();
        hears |= patience.hasHeard();
        patience.pass(seconds);
        if (transfer->finished) continue;
        if (!transfer->multi) {
            if (patience.isPauseOver()) transfer->run(multi_);
        } else if (std::string why = transfer->overdue(seconds); !why.empty()) {
            transfer->miss(why);
        }
    }
    // Grows only while a patient transfer waits and none has heard from the server. Each poll adds
    // at most a second, so a frame of 5 seconds counts as 1.
    serverSilence = hears || !waits ? 0 : serverSilence + seconds;
}

HttpClient& http() {
    static HttpClient client;
    return client;
}

}
