#include "services/drive.h"

#include <iostream>
#include <sstream>

namespace tess {

namespace {

int64_t number(const std::string& text) {
    auto number = wholeNumber(text);
    if (!number || *number < 0) throw std::invalid_argument("this is no number: " + text);
    return *number;
}

void obey(GameServer& game, const std::string& line) {
    std::istringstream words(line);
    std::string command, first, field, value;
    words >> command >> first >> field;
    std::getline(words >> std::ws, value);    // names may have blanks
    if (command == "set")
        game.set(first, field, value);
    else if (command == "ban")
        game.ban(first);
    else if (command == "version")
        game.setLeastBuild(number(first));
    else if (command == "lose")
        game.loseAnswers(number(first));
    else if (command == "pass")
        game.passTime(number(first));
    else if (command == "payments")
        game.setTrialPayments(first == "never" ? std::nullopt : std::optional(number(first)));
    else
        throw std::invalid_argument("there is no command " + command);
}

}

void drive(GameServer& game) {
    for (std::string line; std::getline(std::cin, line);) {
        try {
            obey(game, line);
            std::cout << "ok" << std::endl;
        } catch (const std::exception& error) {
            std::cout << "error " << error.what() << std::endl;
        }
    }
}

}
