#pragma once

#include "engine/net/Patience.h"

#include <curl/curl.h>

namespace tess {

// The state that all handles of a transfer share. libcurl writes into it.
struct Transfer::State {
    explicit State(std::string address);
    ~State();
    State(const State&) = delete;

    void setHeaders(const std::vector<std::pair<std::string, std::string>>& headers);
    void setForm(const Form& form);
    void run(CURLM* in);
    void stop();
    void finish(Failure why, std::string text);
    void miss(std::string why);    // no answer has come: begins another try, or finishes
    // Goes on at another address, up to a limit; false when the answer is no redirect.
    bool follow();
    // Why it has to end when `seconds` more have passed; empty while it may go on.
    std::string overdue(float seconds);

    CURL* handle = curl_easy_init();
    CURLM* multi = nullptr;    // while it runs; none in a pause between two tries
    curl_slist* headers = nullptr;
    curl_mime* files = nullptr;
    TransferLimits limits;
    Patience patience;

    std::string address;
    Bytes data;
    std::string error;
    Failure failure = Failure::none;
    int status = 0;
    bool finished = false;

    bool isPost = false;
    int redirects = 0;
    float total = 0, silent = 0;    // seconds of polled time, so that a long frame is no silence
    curl_off_t moved = 0;
    char detail[CURL_ERROR_SIZE] = "";
};

}
