#pragma once

#include "engine/net/HttpClient.h"
#include "engine/scene/Component.h"
#include "game/core/BundleLibrary.h"
#include "services/gameserver/requests.h"

#include <deque>
#include <optional>
#include <string>
#include <vector>

namespace tess {

// The answer as a message to an object, which may be gone by then.
ServerCallback answerTo(const Ref<Object>& go, Name method);

// Requests to the game server, signed and with the account's number. Callbacks only hear ordinary answers: a ban, an
// outdated client and a broken connection end the run on the screens of the root object.
class RequestClient {
public:
    explicit RequestClient(Component& owner) : owner_(owner) {}

    std::string phpServer;    // ends with a slash; empty until the platform has set it
    std::string mainPhpScript = "mainScript.php";
    const std::string phpSecret = protocol::signingKey();
    std::optional<std::string> secret_token;    // of the login reply
    int maxRetransmitCount = 3;
    // Somebody waits for an answer: nothing else is bought meanwhile. One flag for all requests.
    bool waitingForAnswer = false;

    void Request(ServerRequest request, ServerCallback done = {});
    bool isPaying() const { return payments_ > 0; }    // the server hasn't answered to a purchase yet

protected:
    Routine ExecuteSheduled();    // runs for ever
    void sendRest();              // before the client goes: what the player did last counts, too

private:
    // A request as it goes out, however often.
    struct Letter {
        std::string address;
        Form form;
        TransferOptions options;
    };
    Letter write(const ServerRequest& request) const;
    Transfer send(const ServerRequest& request, const Letter& letter);
    Routine carryOut(ServerRequest request, ServerCallback done);

    enum class Outcome { answered, failed, endOfRun };
    static Outcome judge(const Transfer& transfer, unsigned manner);

    Component& owner_;
    int payments_ = 0;
    std::deque<Routine> queue_;
    std::vector<Transfer> underWay_;
};

}
