#pragma once

#include "engine/base/Allowance.h"
#include "services/gameserver/operations.h"

#include <atomic>
#include <functional>
#include <mutex>

namespace tess {

// Accounts, shop and progress. Every request is one transaction, and a repeated request gets the first answer again. All
// operations can be called from any thread; they run one after the other. Lists of players and clans have a queue of their
// own, because they take long on a large server, and no purchase should wait for them.
class GameServer {
public:
    struct Request {
        HttpMethod method = HttpMethod::post;
        std::string form;    // the body of a POST, or the query of the address
        std::string key;     // the request's own key, see protocol.h
        std::string token;
        Allowance* newcomers = nullptr;    // the number of accounts that this address may still create; null: no limit
    };

    struct Answer {
        std::string text;
        bool isLost = false;    // a test lets the answer get lost
    };

    GameServer(const std::filesystem::path& file, Catalogue catalogue);

    Answer answer(const Request& request);
    static bool isList(const Request& request);               // true for a slow request that should run on its own thread
    std::function<void(const Dismissal& who)> onDismissal;    // called from any thread
    MeetingsOf meetings;                                      // called from any thread; without it no clan war counts

    // Players of social networks are named by the network and their id there, "ok@5", those of VK by the id alone. The
    // network's service confirms who they are, and tells what they have paid.
    std::function<bool(const std::string& uid, const std::string& secret)> vouches;
    std::vector<std::pair<std::string, std::string>> playersOf(const std::string& network);    // uids and names
    // Books an order of the thing `what`, see productOf(). False for an unknown thing. Each order is booked once.
    bool sell(const std::string& uid, const std::string& order, const std::string& what);

    // For tests. `account` is an account's number or the id with which its player signs in. `field` is the name of an entry,
    // the code of a thing, or "pack" for a pack that then counts as paid. They throw std::invalid_argument.
    void set(const std::string& account, const std::string& field, const std::string& value);
    void ban(const std::string& account);
    void setLeastBuild(int64_t build);    // games with an older build are refused
    void loseAnswers(int64_t count);      // the next `count` answers get lost after their requests were carried out
    void passTime(int64_t seconds);       // advances the server's clock

    // Lets players pay without being charged, after `delay` seconds or never. Without a trial shop payments are refused.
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
