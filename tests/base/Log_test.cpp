/*
 * Checks when log lines reach the receiver, and that an exception is logged with its type and the
 * stack of its throw. The fixture records each line as the number of its kind and the text.
 */
#include "engine/base/Log.h"

#include <gmock/gmock.h>

#include <thread>

using namespace tess;
using testing::ElementsAre;
using testing::HasSubstr;

namespace tess {

// Not in a namespace without a name, so that stacks can name it.
[[gnu::noinline]] void breakSomething(int index) { throw std::out_of_range("index " + std::to_string(index)); }

}

class LogTest : public testing::Test {
protected:
    LogTest() {
        setLogEcho(LogEcho::nothing);
        setLogReceiver([this](const std::string& text, const std::string& stack, LogKind kind) {
            lines.push_back(std::to_string(static_cast<int>(kind)) + " " + text);
            lastStack = stack;
            // Only this one text is answered, or the receiver would go on answering itself.
            if (text == "again") logInfo("from the receiver");
        });
    }
    ~LogTest() {
        // The receiver captures this, so it must be gone before the fixture is.
        setLogReceiver(nullptr);
        setLogEcho(LogEcho::everything);
    }
    std::vector<std::string> lines;
    std::string lastStack;
};

TEST_F(LogTest, LinesOfOtherThreadsWaitForTheMainOne) {
    std::thread([] { logWarning("far"); }).join();
    EXPECT_THAT(lines, ElementsAre());
    logError("near");
    // The waiting line is delivered ahead of the new one.
    EXPECT_THAT(lines, ElementsAre("2 far", "0 near"));
}

TEST_F(LogTest, AReceiverMayLog) {
    logInfo("again");
    // The line logged inside the receiver waits for the next delivery.
    EXPECT_THAT(lines, ElementsAre("3 again"));
    deliverLog();
    EXPECT_THAT(lines, ElementsAre("3 again", "3 from the receiver"));
}

TEST_F(LogTest, ExceptionsTellWhereTheyWereThrown) {
    try {
        breakSomething(7);
    } catch (const std::exception& error) {
        logException("Door.update", error);
    }
    EXPECT_THAT(lines, ElementsAre("4 Door.update: std::out_of_range: index 7"));
    EXPECT_THAT(lastStack, HasSubstr("breakSomething(int)"));
}
