#include "services/gameserver/operations.h"

#include "services/gameserver/names.h"

namespace tess {

namespace {

constexpr Operation operations[] = {
    {6, HttpMethod::post, changeItems},
    {12, HttpMethod::post, rename},
    {32, HttpMethod::get, notePresence},
};

}

const Operation* findOperation(int64_t code, HttpMethod method) {
    for (const Operation& operation : operations) {
        if (operation.code == code && operation.method == method) return &operation;
    }
    return nullptr;
}

std::string Call::purchase(bool done, std::vector<std::string> fields) const {
    fields.insert(fields.begin(), std::to_string(account.money()));
    return protocol::signedAnswer(done ? "0" : "1", account.id(), fields, time, signingKey);
}

std::string rename(Call& call) {
    const std::string& name = call.sent.text("newname");
    return isCleanName(name) && call.account.rename(name) ? "1;" + name : "0";
}

std::string notePresence(Call& call) {
    call.account.noteSeen(call.time);
    return "1";
}

}
