#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace tess {

// Log receivers rely on these numbers.
enum class LogKind { error = 0, assertion = 1, warning = 2, info = 3, exception = 4 };

void logError(std::string_view text);
void logWarning(std::string_view text);
void logInfo(std::string_view text);
// Logs an exception that ended a handler: its text, the place where it was caught and, if known, where it was thrown.
void logException(std::string_view where, const std::exception& error);

// Receives every line, on the thread that set the receiver (the main one). Lines of other threads wait for deliverLog().
using LogReceiver = std::function<void(const std::string& text, const std::string& stack, LogKind kind)>;
void setLogReceiver(LogReceiver receiver);
void deliverLog();
// Which lines also go to standard error. Quiet tests choose `nothing`.
enum class LogEcho { everything, problems, nothing };
void setLogEcho(LogEcho echo);

}
