#include "engine/net/HttpClient.h"

#include "engine/base/WallClock.h"
#include "engine/net/TransferState.h"

#include <algorithm>

namespace tess {

HttpClient::HttpClient() {
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (ready != CURLE_OK) throw std::runtime_error(curl_easy_strerror(ready));
    multi_ = curl_multi_init();
}

HttpClient::~HttpClient() {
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
    transfer->run(multi_);
    if (running_.empty()) lastPoll_ = milliseconds();
    running_.push_back(transfer);
    return Transfer(transfer);
}

void HttpClient::poll(float waitSeconds) {
    if (running_.empty()) return;
    int active = 0;
    curl_multi_perform(multi_, &active);
    if (waitSeconds > 0 && active == static_cast<int>(running_.size())) {
        curl_multi_poll(multi_, nullptr, 0, static_cast<int>(waitSeconds * 1000), nullptr);
        curl_multi_perform(multi_, &active);
    }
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
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        curl_easy_getinfo(message->easy_handle, CURLINFO_RESPONSE_CODE, &status);
        transfer->status = static_cast<int>(status);
        if (result != CURLE_OK)
            transfer->finish(Transfer::Failure::noAnswer, *transfer->detail ? transfer->detail : curl_easy_strerror(result));
        else if (status >= 400)
            transfer->finish(Transfer::Failure::status, "HTTP status " + std::to_string(status));
        else if (!transfer->follow())
            transfer->finish(Transfer::Failure::none, "");
    }
}

void HttpClient::checkLimits() {
    int64_t now = milliseconds();
    // A frame that took long says nothing about the other side.
    float seconds = static_cast<float>(std::min<int64_t>(now - lastPoll_, 1000)) / 1000;
    lastPoll_ = now;
    for (auto& transfer : running_) {
        if (transfer->finished) continue;
        if (std::string why = transfer->overdue(seconds); !why.empty()) transfer->finish(Transfer::Failure::noAnswer, why);
    }
}

HttpClient& http() {
    static HttpClient client;
    return client;
}

}
