#pragma once

#include "engine/base/Allowance.h"
#include "services/gameserver/operations.h"

#include <atomic>
#include <functional>
#include <mutex>

namespace tess {

// Accounts, shop and progress. Every request is one transaction, and a repeated request gets the first answer again. All
// operations may be called from any thread. They take turns. Lists of players and clans take turns of their own:
// on a large server they take long, and no purchase waits for them.
class GameServer {
public:
    struct Request {
        HttpMethod method = HttpMethod::post;
        std::string form;    // the body of a POST, or the part of the address behind "?"
        std::string key;     // the request's own key, see protocol.h
        std::string token;
        Allowance* newcomers = nullptr;    // how many new accounts the address may still have; none: any number
    };

    struct Answer {
        std::string text;
        bool isLost = false;    // a test lets this answer get lost
    };

    GameServer(const std::filesystem::path& file, Catalogue catalogue);

    Answer answer(const Request& request);
    static bool isList(const Request& request);               // deserves a thread of its own
    std::function<void(const Dismissal& who)> onDismissal;    // from any thread
    MeetingsOf meetings;                                      // called from any thread; without it no clan war counts

    // Who plays in the pages of social networks, by the network's name and its number for him: "ok@5". Their service vouches for them, and
    // tells what they have paid.
    std::function<bool(const std::string& uid, const std::string& secret)> vouches;
    std::vector<std::pair<std::string, std::string>> playersOf(const std::string& network);    // uids and names
    // `what` is a text for productOf(). False for an unknown product. An order counts once.
    bool sell(const std::string& uid, const std::string& order, const std::string& what);

    // For tests. An account is named by its number or by the id that its player signs in with; a field by its name, by the
    // code of what he has, or as "pack", which he then has paid for. They throw std::invalid_argument.
    void set(const std::string& account, const std::string& field, const std::string& value);
    void ban(const std::string& account);
    void setLeastBuild(int64_t build);    // older games are refused
    void loseAnswers(int64_t count);      // the answers to so many requests get lost, after they were carried out
    void passTime(int64_t seconds);       // sets the server's clock forward

    // Lets players pay without charging them, after so many seconds or never. Without it payments are refused.
    void openTrialShop() { trialPayments_.emplace(database_); }
    void setTrialPayments(std::optional<int64_t> delay);

private:
    std::string process(const Request& request);
    std::string list(const Request& request);
    int64_t now() const;
    std::string login(const Request& request, const Parameters& sent, int64_t time);
    std::optional<std::string> earlierAnswer(const Account& account, const Request& request, const Parameters& sent);
    void keepAnswer(const Account& account, const Request& request, const Parameters& sent, const std::string& answer);
    Account find(const std::string& account);

    std::mutex mutex_, listMutex_;
    Database database_;
    std::optional<Database> forLists_;
    const Catalogue catalogue_;
    const std::string signingKey_ = protocol::signingKey();
    std::optional<TrialPayments> trialPayments_;
    int64_t leastBuild_ = 0;
    int64_t answersToLose_ = 0;
    std::atomic<int64_t> passed_ = 0;
};

}
