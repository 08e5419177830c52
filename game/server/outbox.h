#pragma once

#include "engine/net/HttpClient.h"

#include <string>
#include <vector>

namespace tess {

// A request in the form in which it is sent, once or several times.
struct Letter {
    std::string address;
    Form form;
    TransferOptions options;
};

// The reports of battles that the game server hasn't answered. They stay on the device, so they count although the player
// closes the game while the line is gone. A report keeps its signature and its key: the server refuses a changed one, and
// books a repeated one only once.
namespace outbox {

void keep(const Letter& letter);
void remove(const Letter& letter);
std::vector<Letter> letters(const std::string& address);    // for this server, the oldest first

}

}
