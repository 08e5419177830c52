#include "services/front/ServerLog.h"

#include "engine/base/WallClock.h"

#include <cstdio>
#include <utility>

namespace tess {

ServerLog::ServerLog() {
    setLogEcho(LogEcho::nothing);
    setLogReceiver([this](const std::string& text, const std::string& stack, LogKind kind) {
        const std::string line = write(text, stack, kind, static_cast<double>(milliseconds()) / 1000);
        std::fwrite(line.data(), 1, line.size(), stderr);
    });
}

ServerLog::~ServerLog() {
    deliverLog();
    setLogReceiver({});
    setLogEcho(LogEcho::everything);
}

std::string ServerLog::write(const std::string& text, const std::string& stack, LogKind kind, double now) {
    static constexpr const char* kinds[] = {"error: ", "assertion: ", "warning: ", "", "exception: "};
    const std::string time = DateTime::localNow().text() + " ";
    Budget& budget = budgets_[kind];
    if (kind != LogKind::info && !budget.lines.take(1, now)) {
        ++budget.omitted;
        return "";
    }
    const int omitted = std::exchange(budget.omitted, 0);
    const std::string before =
        omitted > 0 ? time + std::to_string(omitted) + " lines like the next one were left out\n" : "";
    return before + time + kinds[static_cast<size_t>(kind)] + text + "\n" + stack;
}

}
