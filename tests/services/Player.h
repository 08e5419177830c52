/*
 * Builds the signed forms a test guest sends and takes token and id out of the login reply, so
 * forms made after readLogin also carry the id.
 */
#pragma once

#include "engine/base/Json.h"
#include "engine/net/Form.h"
#include "services/gameserver/protocol.h"

#include <algorithm>

namespace tess {

// The game's side of the requests: a guest, and how he signs.
struct Player {
    std::string uid = "mob@" + toHex(randomBytes(16)), secret = toHex(randomBytes(16));
    std::string token;
    int64_t id = 0;

    Form form(int code, protocol::Fields fields = {}) const {
        fields.emplace_back("requestCode", std::to_string(code));
        if (id != 0) fields.emplace_back("id", std::to_string(id));
        // The signature is taken over the fields in this order, and sig is added only afterwards,
        // so it does not sign itself.
        std::sort(fields.begin(), fields.end());
        Form form;
        for (const auto& [name, value] : fields) form.add(name, value);
        return form.add("sig", protocol::signature(fields, protocol::signingKey()));
    }
    Form loginForm() const { return form(1, {{"v", "0.99.4"}, {"b", "324"}, {"uid", uid}, {"secret", secret}}); }

    Json readLogin(const std::string& reply) {
        if (reply.size() < 36) throw std::runtime_error("refused: " + reply);
        // Cuts 4 characters in front and 32 behind, so a reply of 100 leaves 64 of JSON. The check
        // above keeps the subtraction from wrapping around.
        Json json = Json::parse(std::string_view(reply).substr(4, reply.size() - 36));
        token = json["token"].text();
        id = json["id"].as<int64_t>();
        return json;
    }
};

}
