#include "services/gameserver/GameServer.h"

#include "engine/base/Log.h"
#include "engine/base/WallClock.h"
#include "services/gameserver/tables.h"

#include <algorithm>

namespace tess {

namespace {

bool isKey(std::string_view key) {
    constexpr size_t shortest = 16, longest = 64;
    auto fits = [](char sign) { return std::isalnum(static_cast<unsigned char>(sign)) || sign == '-'; };
    return key.size() >= shortest && key.size() <= longest && std::ranges::all_of(key, fits);
}

// For the log: the request's code and, as far as they are known, its account.
std::string nameOf(const GameServer::Request& request, Database& database) {
    try {
        const Parameters sent(request.form);
        const std::string name = "request " + std::to_string(sent.number("requestCode"));
        if (const auto account = Account::ofToken(database, request.token))
            return name + " of account " + std::to_string(account->id());
        const auto claimed =
            sent.has("uid") ? database.number("SELECT id FROM accounts WHERE uid = ?1", sent.text("uid")) : std::nullopt;
        return claimed ? name + " for account " + std::to_string(*claimed) : name;
    } catch (const std::exception&) {
        return "a request";
    }
}

constexpr int listCodes[] = {requests::tellBest.number, requests::listClans.number};

// The code of the request. isList() reads only its usual form, so a code like "0201" would get into the wrong queue.
int64_t codeOf(const Parameters& sent, bool isList) {
    const int64_t code = sent.number("requestCode");
    if ((std::ranges::find(listCodes, code) != std::end(listCodes)) != isList) throw BadRequest("an unusual code");
    return code;
}

}

GameServer::GameServer(const std::filesystem::path& file, Catalogue catalogue)
    : database_(file), catalogue_(std::move(catalogue)) {
    prepareTables(database_);
    forLists_.emplace(file);
}

bool GameServer::isList(const Request& request) {
    for (const int number : listCodes) {
        const std::string field = "requestCode=" + std::to_string(number);
        const size_t at = request.form.find(field), end = at + field.size();
        if (at != request.form.npos && (end == request.form.size() || request.form[end] == '&')) return true;
    }
    return false;
}

GameServer::Answer GameServer::answer(const Request& request) {
    const bool reads = isList(request);
    std::lock_guard turn(reads ? listMutex_ : mutex_);
    Database& database = reads ? *forLists_ : database_;
    Answer answer;
    try {
        answer.text = reads ? list(request) : process(request);
    } catch (const BadRequest& error) {
        logWarning("game server: refused " + nameOf(request, database) + " with " + error.what());
        answer.text = protocol::refused;
    } catch (const JsonError& error) {
        constexpr size_t longest = 200;    // the text can repeat what the client has sent
        logWarning("game server: refused " + nameOf(request, database) +
                   " with broken data: " + std::string(error.what()).substr(0, longest));
        answer.text = protocol::refused;
    }
    if (reads) return answer;
    answer.isLost = answersToLose_ > 0;
    answersToLose_ -= answer.isLost;
    return answer;
}

int64_t GameServer::now() const { return static_cast<int64_t>(utcSeconds()) + passed_; }

std::string GameServer::list(const Request& request) {
    const Parameters sent(request.form);
    sent.checkSignature(signingKey_);
    Database::Reading reading(*forLists_);
    auto account = Account::ofToken(*forLists_, request.token);
    if (!account) throw BadRequest("no valid login");
    if (account->isBanned()) return std::string(protocol::banned);
    std::vector<Dismissal> none;
    Call call{*account, sent, catalogue_, now(), signingKey_, nullptr, none, meetings};
    const Operation* operation = findOperation(codeOf(sent, true), request.method, sent);
    return operation ? operation->run(call) : "0";
}

std::string GameServer::process(const Request& request) {
    const Parameters sent(request.form);
    sent.checkSignature(signingKey_);
    if (!isKey(request.key)) throw BadRequest("no key of its own");
    const int64_t code = codeOf(sent, false);
    const int64_t time = now();

    std::vector<Dismissal> dismissals;
    Database::Transaction transaction(database_);
    std::string answer;
    if (code == requests::login.number) {
        answer = login(request, sent, time);
    } else {
        auto account = Account::ofToken(database_, request.token);
        // A game tells that it is there before its player has signed in, too.
        if (!account && request.token.empty() && code == requests::notePresence.number) return "1";
        if (!account) throw BadRequest("no valid login");
        if (account->isBanned()) return std::string(protocol::banned);
        if (auto earlier = earlierAnswer(*account, request, sent)) return *earlier;
        if (code == requests::notePresence.number) account->keepToken(request.token);
        const Operation* operation = findOperation(code, request.method, sent);
        const int64_t changes = database_.changes();
        Call call{*account,   sent,    catalogue_, time, signingKey_, trialPayments_ ? &*trialPayments_ : nullptr,
                  dismissals, meetings};
        answer = operation ? operation->run(call) : "0";
        if (database_.changes() != changes) keepAnswer(*account, request, sent, answer);
    }
    transaction.commit();
    for (const Dismissal& who : dismissals) {
        if (onDismissal) onDismissal(who);
    }
    return answer;
}

std::optional<std::string> GameServer::earlierAnswer(const Account& account, const Request& request,
                                                     const Parameters& sent) {
    auto earlier =
        database_.query("SELECT signature, answer FROM answers WHERE account = ?1 AND key = ?2", account.id(), request.key);
    if (!earlier.next()) return std::nullopt;
    if (earlier.text(0) != sent.signature()) throw BadRequest("the key of another request");
    return earlier.text(1);
}

void GameServer::keepAnswer(const Account& account, const Request& request, const Parameters& sent,
                            const std::string& answer) {
    constexpr int64_t most = 100;    // the game repeats only its latest requests
    database_.run("INSERT INTO answers (account, key, signature, answer) VALUES (?1, ?2, ?3, ?4)", account.id(), request.key,
                  sent.signature(), answer);
    database_.run("DELETE FROM answers WHERE account = ?1 AND id <= "
                  "(SELECT id FROM answers WHERE account = ?1 ORDER BY id DESC LIMIT 1 OFFSET ?2)",
                  account.id(), most);
}

}
