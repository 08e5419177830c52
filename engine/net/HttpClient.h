#pragma once

#include "engine/net/Form.h"
#include "engine/net/Transfer.h"

#include <limits>
#include <list>
#include <memory>
#include <vector>

namespace tess {

// Limits in seconds. A dead link ends a transfer, while a healthy one may take any time.
struct TransferLimits {
    static constexpr float none = std::numeric_limits<float>::infinity();
    float connect = 10;
    float silence = 30;
    float total = none;
};
inline constexpr TransferLimits noLimits{TransferLimits::none, TransferLimits::none, TransferLimits::none};

struct TransferOptions {
    std::vector<std::pair<std::string, std::string>> headers = {};    // a redirect doesn't carry them to another host
    TransferLimits limits = {};
};

// Requests to http, https and file addresses, any number at once. All work is done in poll(), on the thread of the game.
// Connections are kept and used again.
class HttpClient {
public:
    HttpClient();
    ~HttpClient();
    HttpClient(const HttpClient&) = delete;

    Transfer get(std::string address, const TransferOptions& options = {});
    Transfer post(std::string address, const Form& form, const TransferOptions& options = {});
    Transfer head(std::string address, const TransferOptions& options = {.limits = {.total = 60}});

    // Once a frame. Tools and tests may wait here until something happens, at most that long.
    void poll(float waitSeconds = 0);

private:
    Transfer start(const std::shared_ptr<Transfer::State>& transfer, const TransferOptions& options);
    void finishDone();
    void checkLimits();

    void* multi_;
    std::list<std::shared_ptr<Transfer::State>> running_;
    int64_t lastPoll_ = 0;
};

// The running game's.
HttpClient& http();

}
