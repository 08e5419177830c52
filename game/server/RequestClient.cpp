#include "game/server/RequestClient.h"

#include "engine/base/Log.h"
#include "engine/net/Patience.h"
#include "game/core/AuxFunc.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ServerScript.h"

#include <algorithm>
#include <chrono>

namespace tess {

namespace {

constexpr size_t shortestReply = 16;    // a shorter reply may be one of the protocol's words, such as a ban

int accountId() { return Tess::GPS ? Tess::GPS->playerId : 0; }

void deliver(int number, const ServerReply& done, const std::string& answer) {
    try {
        done(answer);
    } catch (const std::exception& error) {
        logException("the answer to request " + std::to_string(number), error);
    }
}

std::string escaped(std::string_view value) {
    std::string text;
    for (std::string_view piece : StringExtensions::Pieces(value, ';'))
        text += (piece.data() == value.data() ? "" : ";") + escapeForAddress(piece);
    return text;
}

}

ServerReply answerTo(const Ref<Object>& go, Name method) {
    return {*Tess::SS, [go, method](const std::string& answer) {
                if (go) go->sendRequired(method, answer);
            }};
}

void RequestClient::Request(ServerRequest request, ServerReply done) {
    const bool isAtOnce = request.manner & atOnce;
    std::optional<Letter> written;
    if (request.manner & lasting) outbox::keep(written.emplace(write(request)));
    Routine routine = carryOut(std::move(request), std::move(done), std::move(written));
    if (isAtOnce)
        owner_.startRoutine(std::move(routine));
    else
        queue_.push_back(std::move(routine));
}

void RequestClient::ask(Wish wish, ServerReply done) {
    if (awaited_.insert(wish.thing).second) queue_.push_back(carryOutWish(std::move(wish), std::move(done)));
}

Routine RequestClient::ExecuteSheduled() {
    while (true) {
        if (queue_.empty()) {
            co_await realSeconds(0.1f);
            continue;
        }
        Routine request = std::move(queue_.front());
        queue_.pop_front();
        co_await request;
    }
}

void RequestClient::sendRest() {
    const auto latest = std::chrono::steady_clock::now() + std::chrono::seconds(2);
    auto finish = [&] {
        auto isDone = [](const Transfer& transfer) { return transfer.finished(); };
        while (!std::all_of(underWay_.begin(), underWay_.end(), isDone) && std::chrono::steady_clock::now() < latest)
            http().poll(0.02f);
    };
    for (finish(); !queue_.empty(); finish()) {
        queue_.front().step();    // step() sends the request; it suspends waiting for the answer
        queue_.pop_front();
    }
}

Letter RequestClient::write(const ServerRequest& request) const {
    const std::string token = secret_token.value_or(""), account = std::to_string(accountId());
    // Each request has its own key. Repeated sendings have the same key, so the server carries the request out only once.
    constexpr float silence = 10;    // seconds; the server answers at once, so its connection has died with the line
    Letter letter{phpServer + mainPhpScript,
                  {},
                  {.headers = {{std::string(protocol::keyHeader), protocol::newKey()}},
                   .limits = {.connect = Patience::usual, .silence = silence}}};
    if (!token.empty())
        letter.options.headers.emplace_back(protocol::tokenHeader, std::string(protocol::tokenPrefix) + token);

    protocol::Fields fields{{"id", account}, {"requestCode", std::to_string(request.number)}};
    if (request.method == HttpMethod::get) {
        fields.insert(fields.end(), request.fields.begin(), request.fields.end());
        for (const auto& [name, value] : fields) letter.address += (name == "id" ? "?" : "&") + name + "=" + escaped(value);
        letter.address += "&sig=" + protocol::signature(fields, request.proof + phpSecret);
        return letter;
    }
    if (account == "0") fields.erase(fields.begin());
    if (!token.empty()) fields.emplace_back("token", token);
    fields.insert(fields.end(), request.fields.begin(), request.fields.end());
    std::sort(fields.begin(), fields.end());
    for (const auto& [name, value] : fields) letter.form.add(name, value);
    letter.form.add("sig", protocol::signature(fields, phpSecret));
    return letter;
}

Transfer RequestClient::send(const ServerRequest& request, const Letter& letter) {
    std::erase_if(underWay_, [](const Transfer& other) { return other.finished(); });
    return underWay_.emplace_back(request.method == HttpMethod::get
                                      ? http().get(letter.address, letter.options)
                                      : http().post(letter.address, letter.form, letter.options));
}

// The exchange is a separate routine, so that the waiting ends even when the exchange fails.
Routine RequestClient::carryOut(ServerRequest request, ServerReply done, std::optional<Letter> written) {
    const bool isSeen = !(request.manner & unseen);
    if (isSeen) ++seen_, waitingForAnswer = true;
    Letter letter = written ? std::move(*written) : write(request);
    co_await exchange(std::move(request), std::move(letter), std::move(done));
    if (isSeen) --seen_;
    const bool hasEnded = Tess::OH && Tess::OH->hasFailed();
    if (isSeen && !hasEnded) waitingForAnswer = seen_ > 0;
}

// The thing can be asked for again before the answer is passed on, because pages then redraw their buttons.
Routine RequestClient::carryOutWish(Wish wish, ServerReply done) {
    const ServerReply answered{owner_, [this, thing = wish.thing, done = std::move(done)](const std::string& answer) {
                                   awaited_.erase(thing);
                                   done(answer);
                               }};
    std::optional<ServerRequest> request;
    try {
        request = wish.write();
    } catch (const std::exception& error) {
        logException("a wish for " + wish.thing, error);
    }
    if (request)
        co_await carryOut(std::move(*request), answered);
    else
        deliver(0, answered, "");
    awaited_.erase(wish.thing);
}

// Sends the same letter again when the server wasn't reached. All sendings together outlast a minute without a line.
Routine RequestClient::exchange(ServerRequest request, Letter letter, ServerReply done) {
    Transfer transfer = send(request, letter);
    co_await transfer;
    for (int left = maxRetransmitCount; left > 0 && transfer.failure() == Transfer::Failure::noAnswer; --left) {
        logError("Retransmit - isNetworkError ");
        transfer = send(request, letter);
        co_await transfer;
    }
    if (request.manner & lasting && transfer.ok()) outbox::remove(letter);
    if (isAnswer(transfer, request.manner))
        deliver(request.number, done, transfer.text());
    else if (request.manner & mayFail)
        logWarning("the game server has not answered request " + std::to_string(request.number) + ": " +
                   (transfer.ok() ? transfer.text() : transfer.error()));
}

Routine RequestClient::repeatReports() {
    for (const Letter& letter : outbox::letters(phpServer + mainPhpScript)) {
        const Transfer transfer = http().post(letter.address, letter.form, letter.options);
        co_await transfer;
        if (transfer.failure() == Transfer::Failure::noAnswer) co_return;
        if (transfer.ok()) outbox::remove(letter);
    }
}

// The player reads why there is no answer.
static std::string whySilent(const Transfer& transfer) {
    const bool isStranger = transfer.error().find("certificate") != std::string::npos;
    return isStranger ? Localize::T("This device doesn't trust the certificate of the game server")
                      : Localize::server_silent;
}

bool RequestClient::isAnswer(const Transfer& transfer, unsigned manner) {
    const std::string word = transfer.ok() && transfer.data().size() < shortestReply ? transfer.text() : "";
    if (word == protocol::banned) {
        if (Tess::OH) Tess::OH->Banned();
        return false;
    }
    if (transfer.ok() && !word.starts_with(protocol::refused)) return true;
    if (manner & mayFail || !Tess::OH) return false;
    const List<std::string_view> pieces = StringExtensions::Pieces(word, ':');
    if (pieces.size() > 1 && pieces[1] == "v")
        Tess::OH->UpdateApp();
    else
        Tess::OH->ServerError(word == protocol::crowded
                                  ? Localize::T("Too many new players have come from your network. Try again in an hour")
                              : transfer.failure() == Transfer::Failure::noAnswer ? whySilent(transfer)
                              : transfer.ok()                                     ? Localize::server_error
                                              : Localize::T("The game server has failed. Try again in a few minutes"),
                              transfer.error() + " " + transfer.address());
    return false;
}

}
