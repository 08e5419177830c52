#pragma once

#include "game/server/Reply.h"
#include "game/server/outbox.h"
#include "services/gameserver/requests.h"

#include <deque>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace tess {

// Passes the answer on as a message to the object.
ServerReply answerTo(const Ref<Object>& go, Name method);

// A request for which the player has pressed a button. It waits until earlier wishes are answered.
struct Wish {
    std::string thing;    // name of the wish; a second wish with this name is ignored until the answer has come
    // Writes the request when the wish's turn comes, after the answers to earlier wishes have changed the profile. Returns
    // nothing when the wish no longer fits; then `done` gets an empty answer, as if the server had refused.
    std::function<std::optional<ServerRequest>()> write;
};

// The name of a wish, for example "weapon 12.0".
inline std::string wishFor(const char* kind, int number, int part = 0) {
    return std::string(kind) + ' ' + std::to_string(number) + '.' + std::to_string(part);
}

// Sends requests to the game server, signed and with the account's number. Replies get ordinary answers only: a ban, an
// outdated client or a broken connection ends the run and shows a screen of the root object.
class RequestClient {
public:
    explicit RequestClient(Component& owner) : owner_(owner) {}

    std::string phpServer;    // ends with a slash; empty until the platform has set it
    std::string mainPhpScript = "mainScript.php";
    const std::string phpSecret = protocol::signingKey();
    std::optional<std::string> secret_token;    // from the login reply
    int maxRetransmitCount = 3;
    bool waitingForAnswer = false;    // the screen shows a turning wheel

    // The profile's own components book the changes that an answer brings. The reply is called afterwards, if its component
    // still exists.
    void Request(ServerRequest request, ServerReply done = {});

    void ask(Wish wish, ServerReply done = {});
    bool isAwaited(const std::string& thing) const { return awaited_.contains(thing); }    // until the server's answer

protected:
    Routine ExecuteSheduled();    // runs until the client ends
    void sendRest();              // sends the waiting requests before the client ends
    Routine repeatReports();      // sends those that an earlier run has left without an answer

private:
    Letter write(const ServerRequest& request) const;
    Transfer send(const ServerRequest& request, const Letter& letter);
    Routine carryOut(ServerRequest request, ServerReply done, std::optional<Letter> written = {});
    Routine carryOutWish(Wish wish, ServerReply done);
    Routine exchange(ServerRequest request, Letter letter, ServerReply done);
    static bool isAnswer(const Transfer& transfer, unsigned manner);    // if false, shows why the run ends

    Component& owner_;
    std::deque<Routine> queue_;
    std::set<std::string> awaited_;
    int seen_ = 0;    // running requests that show the wheel
    std::vector<Transfer> underWay_;
};

}
