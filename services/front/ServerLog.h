#pragma once

#include "engine/base/Allowance.h"
#include "engine/base/Log.h"

#include <map>

namespace tess {

// Writes the log of a server, which runs for months: each line begins with its time, and strangers who cause one problem after
// the other can't fill the disk. It lives as long as the services, on their main thread.
class ServerLog {
public:
    ServerLog();
    ~ServerLog();
    ServerLog(const ServerLog&) = delete;

    // The text to write for a line; empty when too many of its kind have come. `now` is a running count of seconds.
    std::string write(const std::string& text, const std::string& stack, LogKind kind, double now);

private:
    struct Budget {
        Allowance lines{0.1, 100};    // a second, and at once
        int omitted = 0;              // since the last line of the kind
    };
    std::map<LogKind, Budget> budgets_;
};

}
