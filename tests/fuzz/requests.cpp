#include "engine/base/Log.h"
#include "services/gameserver/GameServer.h"
#include "tests/services/Player.h"
#include "tests/services/smallCatalogue.h"

using namespace tess;

namespace {

std::string signedForm(const std::string& form) {
    return form + "&sig=" + protocol::signature(Parameters(form).fields(), protocol::signingKey());
}

struct TemporaryFolder {
    const std::filesystem::path path = std::filesystem::temp_directory_path() / protocol::newKey();
    TemporaryFolder() { std::filesystem::create_directory(path); }
    ~TemporaryFolder() { std::filesystem::remove_all(path); }
};

struct Session {
    TemporaryFolder folder;
    GameServer server{folder.path / "accounts.db", smallCatalogue()};
    Player player;

    Session() {
        const std::string login = "b=324&requestCode=1&secret=" + player.secret + "&uid=" + player.uid + "&v=0.99.4";
        player.readLogin(send(signedForm(login)));
    }
    std::string send(const std::string& form) {
        std::string answer;
        for (HttpMethod method : {HttpMethod::get, HttpMethod::post})
            answer = server.answer({method, form, protocol::newKey(), player.token}).text;
        return answer;
    }
};

}

// Any form, first as it came and then signed, so that it gets as far as its fields allow.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static std::optional<Session> session;
    static int runs = 0;
    if (runs++ % 20'000 == 0) {
        setLogEcho(LogEcho::nothing);
        session.emplace();    // it remembers every request
    }
    std::string form(reinterpret_cast<const char*>(data), size);
    session->send(form);
    try {
        session->send(signedForm(form));
    } catch (const BadRequest&) {
    }
    return 0;
}
