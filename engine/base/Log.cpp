#include "engine/base/Log.h"

#include "engine/base/Stack.h"
#include "engine/base/demangle.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <thread>
#include <vector>

namespace tess {

namespace {

struct Line {
    std::string text;
    std::string stack;
    LogKind kind;
};

struct Log {
    std::mutex mutex;
    std::vector<Line> waiting;
    std::thread::id mainThread;    // the receiver's thread; empty without a receiver
    LogReceiver receiver;
    std::atomic<LogEcho> echo{LogEcho::everything};
};

// Never destroyed, because static objects log, too.
Log& log() {
    static Log& log = *new Log;
    return log;
}

void echo(const Line& line) {
    static constexpr const char* kinds[] = {"error: ", "assertion: ", "warning: ", "", "exception: "};
    LogEcho wanted = log().echo;
    if (wanted == LogEcho::nothing || (wanted == LogEcho::problems && line.kind == LogKind::info)) return;
    std::string text = kinds[static_cast<int>(line.kind)] + line.text + "\n";
    for (size_t begin = 0, end; (end = line.stack.find('\n', begin)) != std::string::npos; begin = end + 1)
        text += "    " + line.stack.substr(begin, end + 1 - begin);
    std::fwrite(text.data(), 1, text.size(), stderr);
}

void add(Line line) {
    echo(line);
    std::unique_lock lock(log().mutex);
    if (!log().receiver) return;
    log().waiting.push_back(std::move(line));
    if (log().mainThread != std::this_thread::get_id()) return;
    lock.unlock();
    deliverLog();
}

}

void logError(std::string_view text) { add({std::string(text), "", LogKind::error}); }
void logWarning(std::string_view text) { add({std::string(text), "", LogKind::warning}); }
void logInfo(std::string_view text) { add({std::string(text), "", LogKind::info}); }

void logException(std::string_view where, const std::exception& error) {
    add({std::string(where) + ": " + demangle(typeid(error).name()) + ": " + error.what(), stackOf(error),
         LogKind::exception});
}

void setLogReceiver(LogReceiver receiver) {
    std::lock_guard lock(log().mutex);
    log().mainThread = std::this_thread::get_id();
    log().receiver = std::move(receiver);
    log().waiting.clear();
}

void deliverLog() {
    static bool delivering = false;    // true while the receiver runs; lines that it logs wait for the next call
    if (delivering) return;
    std::vector<Line> lines;
    LogReceiver receiver;
    {
        std::lock_guard lock(log().mutex);
        lines.swap(log().waiting);
        receiver = log().receiver;
    }
    delivering = true;
    for (const Line& line : lines) {
        try {
            if (receiver) receiver(line.text, line.stack, line.kind);
        } catch (const std::exception& error) {
            echo({std::string("log receiver: ") + error.what(), stackOf(error), LogKind::exception});
        }
    }
    delivering = false;
}

void setLogEcho(LogEcho echo) { log().echo = echo; }

}
