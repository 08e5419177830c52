#include "engine/base/Type.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

using namespace tess;

namespace {

// The names that the given argument of a call can have: several when it chooses one of them.
std::vector<std::string> namesIn(std::string_view arguments, int number) {
    if (arguments.starts_with('[')) return {};    // a function instead of a name
    for (; number > 0; --number) arguments.remove_prefix(std::min(arguments.size(), arguments.find(',') + 1));
    arguments = arguments.substr(0, arguments.find_first_of(",;{"));
    std::vector<std::string> names;
    while (true) {
        const size_t begin = arguments.find('"'), end = arguments.find('"', begin + 1);
        if (end == arguments.npos) return names;
        const std::string_view name = arguments.substr(begin + 1, end - begin - 1);
        arguments.remove_prefix(end + 1);
        if (!arguments.starts_with(" +")) names.emplace_back(name);
    }
}

bool hasReceiver(Name message) {
    return std::ranges::any_of(Type::all(),
                               [=](const Type* type) { return type->method(message) || type->remote(message); });
}

}

// A message that no class has a method for is dropped without a word, so a misspelt name would go unnoticed.
TEST(Messages, EveryNameThatIsSentHasAReceiver) {
    const std::pair<std::string, int> calls[] = {
        // with the place of the name among their arguments
        {"send(", 0},     {"sendUp(", 0},          {"sendDown(", 0},  {"sendTo(", 0},           {"sendRequired(", 0},
        {"invoke(", 0},   {"invokeRepeating(", 0}, {"broadcast(", 0}, {"SendSceneMessage(", 0}, {"->call(", 0},
        {"answerTo(", 1}, {"Delegate(", 1},        {"tell(To::", 1},  {"tellRoom(", 1},         {"tellMode(", 0}};
    size_t checked = 0;
    for (const char* folder : {"engine", "game"}) {
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            if (!file.is_regular_file()) continue;
            std::ifstream stream(file.path());
            const std::string code((std::istreambuf_iterator<char>(stream)), {});
            for (const auto& [call, number] : calls) {
                for (size_t at = code.find(call); at != code.npos; at = code.find(call, at + 1)) {
                    if (at > 0 && std::isalnum(static_cast<unsigned char>(code[at - 1]))) continue;
                    for (const std::string& name : namesIn(std::string_view(code).substr(at + call.size(), 200), number)) {
                        ++checked;
                        EXPECT_TRUE(hasReceiver(name))
                            << file.path() << " sends \"" << name << "\", which no class receives";
                    }
                }
            }
        }
    }
    EXPECT_GT(checked, 150u);
}
