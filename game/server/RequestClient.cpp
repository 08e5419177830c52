#include "game/server/RequestClient.h"

#include "engine/base/Log.h"
#include "game/client/ObjectsHolderScript.h"
#include "game/core/AuxFunc.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"

#include <algorithm>
#include <chrono>

namespace tess {

namespace {

constexpr size_t shortestReply = 16;    // whatever is shorter may be one of the server's words

int accountId() { return Tess::GPS ? Tess::GPS->playerId : 0; }

template<class Callback, class Answer>
void deliver(int code, const Callback& done, const Answer& answer) {
    if (!done) return;
    try {
        done(answer);
    } catch (const std::exception& error) {
        logException("the answer to request " + std::to_string(code), error);
    }
}

void serverError(const std::string& error, const std::string& address) {
    if (Tess::OH) Tess::OH->ServerError(error, address);
}

std::string escaped(std::string_view value) {
    std::string text;
    for (std::string_view piece : StringExtensions::Pieces(value, ';'))
        text += (piece.data() == value.data() ? "" : ";") + escapeForAddress(piece);
    return text;
}

}

void RequestClient::Request(int code, RequestData data, ServerCallback done, bool isAsync) {
    ServerCallbackBytes asText;
    if (done) asText = [done = std::move(done)](const Bytes& answer) { done(std::string(ByteView(answer).text())); };
    Request(code, std::move(data), std::move(asText), isAsync);
}

void RequestClient::Request(int code, RequestData data, ServerCallbackBytes done, bool isAsync) {
    if (int id = accountId()) data.try_emplace("id", std::to_string(id));
    Routine request = post(code, std::move(data), std::move(done));
    if (isAsync)
        owner_.startRoutine(std::move(request));
    else
        enqueue(std::move(request));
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

Transfer RequestClient::begun(Transfer transfer) {
    std::erase_if(underWay_, [](const Transfer& other) { return other.finished(); });
    underWay_.push_back(transfer);
    return transfer;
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

// Every request has a key of its own, which its resends share: the server carries them out once.
TransferOptions RequestClient::options() const {
    TransferOptions options{.headers = {{std::string(protocol::keyHeader), protocol::newKey()}}};
    if (secret_token && !secret_token->empty())
        options.headers.emplace_back(protocol::tokenHeader, std::string(protocol::tokenPrefix) + *secret_token);
    return options;
}

Form RequestClient::signedForm(int code, const RequestData& data) const {
    RequestData all = data;
    all["requestCode"] = std::to_string(code);
    if (secret_token && !secret_token->empty()) all["token"] = secret_token;
    protocol::Fields fields;
    for (const auto& [name, value] : all) {
        if (value) fields.emplace_back(name, *value);
    }
    Form form;
    for (const auto& [name, value] : fields) form.add(name, value);
    return form.add("sig", protocol::signature(fields, phpSecret));
}

Routine RequestClient::post(int code, RequestData data, ServerCallbackBytes done) {
    waitingForAnswer = true;
    const Form form = signedForm(code, data);
    const TransferOptions sameForResends = options();
    Transfer transfer = begun(http().post(phpServer + mainPhpScript, form, sameForResends));
    co_await transfer;
    for (int resends = 0; transfer.failure() == Transfer::Failure::noAnswer && resends < maxRetransmitCount; ++resends) {
        logError("Retransmit - isNetworkError ");
        transfer = begun(http().post(phpServer + mainPhpScript, form, sameForResends));
        co_await transfer;
    }
    if (endsRun(transfer)) co_return;
    deliver(code, done, transfer.data());
    waitingForAnswer = false;
}

bool RequestClient::endsRun(const Transfer& transfer) const {
    if (!transfer.ok()) {
        serverError(transfer.error(), transfer.address());
        return true;
    }
    const std::string answer = transfer.data().size() < shortestReply ? transfer.text() : "";
    if (answer == protocol::banned) {
        if (Tess::OH) Tess::OH->Banned();
        return true;
    }
    if (!answer.starts_with(protocol::refused)) return false;
    List<std::string_view> pieces = StringExtensions::Pieces(answer, ':');
    if (pieces.size() > 1 && pieces[1] == "v") {
        if (Tess::OH) Tess::OH->UpdateApp();
    } else {
        serverError(Localize::server_error, transfer.address());
    }
    return true;
}

Routine RequestClient::query(int code, protocol::Fields fields, Waiting waiting, ServerCallback done,
                             std::string signedOnly) {
    if (waiting == Waiting::shown) waitingForAnswer = true;
    fields.insert(fields.begin(), {{"id", std::to_string(accountId())}, {"requestCode", std::to_string(code)}});
    std::string address = phpServer + mainPhpScript, proven;
    for (const auto& [name, value] : fields) {
        address += (proven.empty() ? "?" : "&") + name + "=" + escaped(value);
        proven += name + "=" + value;
    }
    address += "&sig=" + md5(proven + signedOnly + phpSecret);

    Transfer transfer = begun(http().get(address, options()));
    co_await transfer;
    if (!transfer.ok()) {
        serverError(transfer.error(), address);
        co_return;
    }
    deliver(code, done, transfer.text());
    if (waiting == Waiting::shown) waitingForAnswer = false;
}

}
