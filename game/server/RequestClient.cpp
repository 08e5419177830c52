#include "game/server/RequestClient.h"

#include "engine/base/Log.h"
#include "game/core/AuxFunc.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"

#include <algorithm>
#include <chrono>

namespace tess {

namespace {

constexpr size_t shortestReply = 16;    // whatever is shorter may be one of the server's words

int accountId() { return Tess::GPS ? Tess::GPS->playerId : 0; }

void deliver(int number, const ServerCallback& done, const std::string& answer) {
    if (!done) return;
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

ServerCallback answerTo(const Ref<Object>& go, Name method) {
    return [go, method](const std::string& answer) {
        if (go) go->sendRequired(method, answer);
    };
}

void RequestClient::Request(ServerRequest request, ServerCallback done) {
    const bool isAtOnce = request.manner & atOnce;
    payments_ += (request.manner & sells) != 0;
    Routine routine = carryOut(std::move(request), std::move(done));
    if (isAtOnce)
        owner_.startRoutine(std::move(routine));
    else
        queue_.push_back(std::move(routine));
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
        queue_.front().step();    // up to its first wait, which is for the answer
        queue_.pop_front();
    }
}

RequestClient::Letter RequestClient::write(const ServerRequest& request) const {
    const std::string token = secret_token.value_or(""), account = std::to_string(accountId());
    // The key is this request's own. Its resends share it, and the server carries them out once.
    Letter letter{phpServer + mainPhpScript, {}, {.headers = {{std::string(protocol::keyHeader), protocol::newKey()}}}};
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

Routine RequestClient::carryOut(ServerRequest request, ServerCallback done) {
    const bool isSeen = !(request.manner & unseen);
    if (isSeen) waitingForAnswer = true;
    const Letter letter = write(request);
    Transfer transfer = send(request, letter);
    co_await transfer;
    for (int resends = 0; transfer.failure() == Transfer::Failure::noAnswer && resends < maxRetransmitCount; ++resends) {
        logError("Retransmit - isNetworkError ");
        transfer = send(request, letter);
        co_await transfer;
    }
    const Outcome outcome = judge(transfer, request.manner);
    if (outcome == Outcome::endOfRun) co_return;
    payments_ -= (request.manner & sells) != 0;
    if (outcome == Outcome::answered) deliver(request.number, done, transfer.text());
    if (isSeen) waitingForAnswer = false;
}

// Shows why a run ends.
RequestClient::Outcome RequestClient::judge(const Transfer& transfer, unsigned manner) {
    const std::string word = transfer.ok() && transfer.data().size() < shortestReply ? transfer.text() : "";
    if (word == protocol::banned) {
        if (Tess::OH) Tess::OH->Banned();
        return Outcome::endOfRun;
    }
    if (transfer.ok() && !word.starts_with(protocol::refused)) return Outcome::answered;
    if (manner & mayFail) {
        logWarning("the game server: " + (transfer.ok() ? word : transfer.error()));
        return Outcome::failed;
    }
    if (!Tess::OH) return Outcome::endOfRun;
    const List<std::string_view> pieces = StringExtensions::Pieces(word, ':');
    const bool isSilent = transfer.failure() == Transfer::Failure::noAnswer;
    if (pieces.size() > 1 && pieces[1] == "v")
        Tess::OH->UpdateApp();
    else
        Tess::OH->ServerError(isSilent ? Localize::server_silent : Localize::server_error,
                              transfer.error() + " " + transfer.address());
    return Outcome::endOfRun;
}

}
