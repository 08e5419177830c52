#include "samples/account.h"

#include "engine/base/Json.h"
#include "services/gameserver/protocol.h"

namespace tess::samples {

std::string newGuest() { return "mob@" + toHex(randomBytes(16)); }

Transfer signIn(const std::string& guest) {
    protocol::Fields fields{{"b", std::to_string(protocol::build)},
                            {"requestCode", "1"},
                            {"secret", toHex(randomBytes(16))},
                            {"uid", guest},
                            {"v", std::string(protocol::version)}};
    Form form;
    for (const auto& [name, text] : fields) form.add(name, text);
    form.add("sig", protocol::signature(fields, protocol::signingKey()));
    std::string server = "http" + realtime().address.url.substr(2);
    server.resize(server.size() - protocol::realtimePath.size());
    return http().post(server + std::string(protocol::scriptPath), form,
                       {.headers = {{std::string(protocol::keyHeader), protocol::newKey()}}});
}

decltype(Realtime::credentials) credentialsIn(const Transfer& reply) {
    constexpr size_t framing = 36;    // around the text: a mark before it and its signature
    if (!reply.ok() || reply.data().size() < framing) return {};
    const std::string text = reply.text();
    const Json account = Json::parse(std::string_view(text).substr(4, text.size() - framing));
    return {{"id", account["id"].text()}, {"token", account["token"].text()}};
}

}
