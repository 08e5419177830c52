#pragma once

#include "engine/net/HttpClient.h"

#include <algorithm>
#include <utility>

namespace tess {

// Decides how long a transfer goes on trying to reach its server. Each try sends the same request, so it needs a key of its own,
// the header Idempotency-Key, which says that it may come twice. The limit for connecting then counts from the last sign of the
// server, over all tries.
class Patience {
public:
    static inline float usual = 15;    // seconds, for requests whose answer comes at once

    // Seconds until a request leaves a silent connection that an earlier one has opened. After a change of network, such a
    // connection is dead, and no error tells so.
    static inline float onKeptConnection = 3;

    Patience() = default;
    explicit Patience(const TransferOptions& options) {
        auto isKey = [](const auto& header) { return header.first == "Idempotency-Key"; };
        hasKey_ = std::ranges::any_of(options.headers, isKey);
        if (hasKey_) seconds_ = options.limits.connect;
    }
    bool hasKey() const { return hasKey_; }

    // True for the codes with which a busy server, or a proxy before an absent one, tells clients to come back later.
    static bool isLater(int status) { return status == 429 || (status >= 502 && status <= 504); }

    bool isOn() const { return seconds_ > 0; }
    void pass(float seconds) { silence_ += seconds, untilTry_ -= seconds; }

    // A part of the answer has come.
    void hear() { silence_ = 0, pause_ = shortest, heard_ = true; }
    bool hasHeard() { return std::exchange(heard_, false); }    // since the last call

    // After a try without an answer: begins the pause before the next one, or returns false when the time is up.
    bool allowsAnother() {
        if (silence_ >= seconds_) return false;
        untilTry_ = pause_;
        pause_ = std::min(pause_ * 2, longest);
        return true;
    }
    bool isPauseOver() const { return untilTry_ <= 0; }

private:
    static constexpr float shortest = 0.25f, longest = 2;    // seconds
    float seconds_ = 0, silence_ = 0, pause_ = shortest, untilTry_ = 0;
    bool hasKey_ = false, heard_ = false;
};

// For how many seconds patient requests have waited without a sign of their server; 0 while there are none.
inline float serverSilence = 0;
inline bool serverIsUntrusted = false;    // their last try has met a certificate that this device doesn't trust

}
