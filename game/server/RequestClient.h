#pragma once

#include "engine/net/HttpClient.h"
#include "game/server/Reply.h"
#include "services/gameserver/requests.h"

#include <deque>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace tess {

// The answer as a message to an object.
ServerReply answerTo(const Ref<Object>& go, Name method);

// Something that the player has pressed a button for. It waits its turn behind other requests.
struct Wish {
    std::string thing;    // names it; until its answer has come, the same thing can't be asked for again
    // Called when its turn comes, so that it sees the profile as the requests before have left it. None when the wish no
    // longer fits: the answer is empty then, like that of a server that refuses.
    std::function<std::optional<ServerRequest>()> write;
};

// "weapon 12.0": the name of such a wish.
inline std::string wishFor(const char* kind, int number, int part = 0) {
    return std::string(kind) + ' ' + std::to_string(number) + '.' + std::to_string(part);
}

// Requests to the game server, signed and with the account's number. Replies only get ordinary answers: a ban, an outdated
// client and a broken connection end the run on the screens of the root object.
class RequestClient {
public:
    explicit RequestClient(Component& owner) : owner_(owner) {}

    std::string phpServer;    // ends with a slash; empty until the platform has set it
    std::string mainPhpScript = "mainScript.php";
    const std::string phpSecret = protocol::signingKey();
    std::optional<std::string> secret_token;    // of the login reply
    int maxRetransmitCount = 5;
    bool waitingForAnswer = false;    // a wheel turns

    // What an answer changes in the profile is booked by the profile's own components. Whoever has asked hears of it if he
    // still exists.
    void Request(ServerRequest request, ServerReply done = {});

    void ask(Wish wish, ServerReply done = {});
    bool isAwaited(const std::string& thing) const { return awaited_.contains(thing); }    // its button stays shut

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
    Routine carryOut(ServerRequest request, ServerReply done);
    Routine carryOutWish(Wish wish, ServerReply done);
    Routine exchange(ServerRequest request, ServerReply done);
    static bool isAnswer(const Transfer& transfer, unsigned manner);    // shows why the run ends, when it does

    Component& owner_;
    std::deque<Routine> queue_;
    std::set<std::string> awaited_;
    int seen_ = 0;    // requests under way that players wait for
    std::vector<Transfer> underWay_;
};

}
