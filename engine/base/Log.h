#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace tess {

// The numbers are those that receivers know.
enum class LogKind { error = 0, assertion = 1, warning = 2, info = 3, exception = 4 };

void logError(std::string_view text);
void logWarning(std::string_view text);
void logInfo(std::string_view text);
// An exception that ended a handler: its text, with the place where it was caught and, where known, thrown.
void logException(std::string_view where, const std::exception& error);

// Called for every line on the thread that sets it, the main one; lines of other threads wait for deliverLog().
using LogReceiver = std::function<void(const std::string& text, const std::string& stack, LogKind kind)>;
void setLogReceiver(LogReceiver receiver);
void deliverLog();
// Lines also go to standard error, from this kind on; `nothing` for quiet tests.
enum class LogEcho { everything, problems, nothing };
void setLogEcho(LogEcho echo);

}
