#pragma once

#include "engine/base/Bytes.h"
#include "engine/net/Transfer.h"
#include "engine/scene/Component.h"
#include "game/core/BundleLibrary.h"
#include "services/gameserver/protocol.h"

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace tess {

// The fields of a request, by name. One without a value is left out, an empty one is sent.
using RequestData = std::map<std::string, std::optional<std::string>>;
using ServerCallbackBytes = std::function<void(const Bytes& answer)>;

// Numbered requests to the game server, signed and with the account's number. Callbacks only hear ordinary answers: a ban,
// an outdated client and a broken connection end the run on the screens of the root object.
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

    // Requests run one after another, those with isAsync at once and beside the others.
    void Request(int code, RequestData data, ServerCallback done = {}, bool isAsync = false);
    void Request(int code, RequestData data, ServerCallbackBytes done, bool isAsync);

    // The older form, a GET. The fields are signed in their order; `signedOnly` is signed and not sent.
    enum class Waiting { shown, silent };
    Routine query(int code, protocol::Fields fields, Waiting waiting, ServerCallback done, std::string signedOnly = "");
    void enqueue(Routine request) { queue_.push_back(std::move(request)); }

protected:
    Routine ExecuteSheduled();    // runs for ever
    void sendRest();              // before the client goes: what the player did last counts, too

private:
    Routine post(int code, RequestData data, ServerCallbackBytes done);
    Form signedForm(int code, const RequestData& data) const;
    TransferOptions options() const;
    Transfer begun(Transfer transfer);
    bool endsRun(const Transfer& transfer) const;    // and shows why

    Component& owner_;
    std::deque<Routine> queue_;
    std::vector<Transfer> underWay_;
};

}
