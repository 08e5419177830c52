/*
 * Runs HttpClient against servers in the same process that give prepared answers and keep the
 * requests they got, so both the client's report and the bytes on the wire can be checked. A
 * transfer moves on through poll, which done calls until the transfer has finished. Two kinds of
 * failure are kept apart throughout: status for a complete answer with an error status, and
 * noAnswer where no complete answer came. The last test lets a routine of a component wait for a
 * transfer instead.
 */
#include "engine/base/files.h"
#include "engine/net/Patience.h"
#include "engine/scene/Component.h"
#include "tests/net/LocalServer.h"
#include "tests/scene/SceneTest.h"

#include <gmock/gmock.h>

#include <chrono>

using namespace tess;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

// Has no time limit of its own, so a transfer that never ends would hang the test. The copy
// follows the same transfer as the caller's.
Transfer done(HttpClient& client, Transfer transfer) {
    while (!transfer.finished()) client.poll(0.05f);
    return transfer;
}

// The answer is captured by value, since the server calls the function long after this one has
// returned.
LocalServer::Answer always(std::string answer) {
    return [answer](const std::string&) { return answer; };
}

}

TEST(HttpClient, AnErrorStatusIsAnAnswerAndADeadLinkIsNone) {
    // The last server promises 10 bytes, sends 4 and closes, so the client has a status and part
    // of a body but no complete answer.
    LocalServer good(always(httpAnswer(200, "да"))), broken(always(httpAnswer(500, "why"))),
        cut(always("HTTP/1.1 200 OK\r\nContent-Length: 10\r\nConnection: close\r\n\r\nhalf"));
    // This server is gone at the end of the statement, so its port refuses connections from then
    // on.
    std::string refused = LocalServer({}).address();
    struct Case {
        std::string address;
        Transfer::Failure failure;
        int status;
        std::string body;
    };
    HttpClient client;
    // The status stays 200 for the cut answer because its head arrived, and is 0 where no head
    // came at all.
    for (const Case& one : {Case{good.address(), Transfer::Failure::none, 200, "да"},
                            {broken.address(), Transfer::Failure::status, 500, "why"},
                            {cut.address(), Transfer::Failure::noAnswer, 200, "half"},
                            {refused, Transfer::Failure::noAnswer, 0, ""},
                            {"nonsense:/", Transfer::Failure::noAnswer, 0, ""}}) {
        Transfer transfer = done(client, client.get(one.address));
        EXPECT_EQ(transfer.failure(), one.failure) << one.address;
        EXPECT_EQ(transfer.error().empty(), one.failure == Transfer::Failure::none);
        EXPECT_EQ(transfer.status(), one.status);
        EXPECT_EQ(transfer.text(), one.body);
    }
}

TEST(HttpClient, ASilentServerEndsTheTransferAndASlowOneDoesNot) {
    LocalServer silent(always("")), slow([](const std::string&) {
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        return httpAnswer(200, "late");
    });
    HttpClient client;
    // The first limits the time without any data, the second the whole transfer. A server that
    // says nothing runs into either, and the error must name the 0.1 s.
    const TransferOptions impatient{.limits = {.silence = 0.1f}}, brief{.limits = {.total = 0.1f}};
    // Starts before the limited transfers and must still be waiting when they have failed; only
    // release ends it, and then as not ok.
    Transfer unlimited = client.get(silent.address(), {.limits = noLimits});
    for (const TransferOptions& options : {impatient, brief}) {
        Transfer transfer = done(client, client.get(silent.address(), options));
        EXPECT_EQ(transfer.failure(), Transfer::Failure::noAnswer);
        EXPECT_THAT(transfer.error(), HasSubstr("0.1 s"));
    }
    // The usual limits must bear the 0.3 s this server takes.
    EXPECT_EQ(done(client, client.get(slow.address())).text(), "late");
    EXPECT_FALSE(unlimited.finished());
    unlimited.release();
    EXPECT_TRUE(unlimited.finished() && !unlimited.ok());
}

TEST(HttpClient, APatientRequestGoesOnUntilTheServerIsBack) {
    const std::string cut = "HTTP/1.1 200 OK\r\nContent-Length: 10\r\nConnection: close\r\n\r\nhalf";
    // The first three each count as a server that is away, the cut answer too, so a patient client
    // needs four requests to get "back".
    const std::vector<std::string> answers = {httpAnswer(503, "away"), httpAnswer(429, "busy"), cut,
                                              httpAnswer(200, "back")};
    // No patience means a single try, 0.1 s runs out before the server is back, and 10 s is enough
    // for all the answers.
    for (const float patience : {0.f, 0.1f, 10.f}) {
        size_t asked = 0;
        // Further requests, if there were any, would get the last answer again.
        LocalServer server([&](const std::string&) { return answers[std::min(asked++, answers.size() - 1)]; });
        HttpClient client;
        Transfer transfer = client.post(server.address(), Form().add("a", "1"),
                                        {.headers = {{"Idempotency-Key", "1"}}, .limits = {.connect = patience}});
        float silence = 0;
        while (!transfer.finished()) {
            client.poll(0.05f);
            // serverSilence is shared state that rises while a request is being tried again, so
            // its highest value is kept. It stays 0 without patience.
            silence = std::max(silence, serverSilence);
        }
        const bool isBack = patience > 1;
        EXPECT_EQ(transfer.failure(), isBack ? Transfer::Failure::none : Transfer::Failure::noAnswer) << patience;
        EXPECT_EQ(transfer.text() == "back", isBack);
        EXPECT_EQ(silence > 0, patience > 0);
        const auto requests = server.requests();
        if (isBack)
            EXPECT_EQ(requests.size(), 4u);
        else    // a busy machine may need the short patience for the first request
            EXPECT_LE(requests.size(), patience == 0 ? 1u : 2u);
        // A repeated request must be the same to the byte, with its Idempotency-Key, so that a
        // server can tell it is one and the same.
        EXPECT_EQ(requests.front(), requests.back());
        // One more poll after the end brings serverSilence back to 0.
        client.poll();
        EXPECT_EQ(serverSilence, 0);
    }
}

TEST(HttpClient, AConnectionThatDiedWhileItWasKeptCostsAMoment) {
    int asked = 0;
    // Only the second request gets no answer. It comes over the connection kept from the first,
    // and its repetition, the third, is answered.
    LocalServer server([&](const std::string&) { return ++asked == 2 ? "" : httpAnswer(200, "here"); });
    HttpClient client;
    const TransferOptions patient{.headers = {{"Idempotency-Key", "1"}}, .limits = {.connect = 10, .silence = 10}};
    // Static, so the usual value is put back at the end for other tests.
    const float usual = std::exchange(Patience::onKeptConnection, 0.1f);
    const auto begin = std::chrono::steady_clock::now();
    for (int i = 0; i < 2; ++i) EXPECT_EQ(done(client, client.get(server.address(), patient)).text(), "here");
    // The limits allow 10 s of silence. Ending within 5 shows that a kept connection is given up
    // after onKeptConnection instead.
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(5));
    // One connection for the first two requests and a new one for the repetition.
    EXPECT_EQ(server.connections(), 2u);
    Patience::onKeptConnection = usual;
}

TEST(HttpClient, OneFormIsPostedSeveralTimesOverOneConnection) {
    LocalServer server(always(httpAnswer(200, "")));
    Form form;
    form.add("z", "a b&=").add("name", "Ж+").add("empty", "");
    HttpClient client;
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(done(client, client.post(server.address("/x?q=1"), form)).ok());
    auto requests = server.requests();
    EXPECT_THAT(requests[0], StartsWith("POST /x?q=1 "));
    EXPECT_THAT(requests[0], HasSubstr("Content-Type: application/x-www-form-urlencoded"));
    // A space becomes +, so a real + has to be written as %2B. Ж is sent as its two UTF-8 bytes,
    // and an empty value keeps its name.
    EXPECT_THAT(requests[0], EndsWith("\r\n\r\nz=a+b%26%3D&name=%D0%96%2B&empty="));
    // Posting must not use up the form: the second request has the same head and body.
    EXPECT_EQ(requests[0], requests[1]);
    EXPECT_EQ(server.connections(), 1u);
}

TEST(HttpClient, AFileMakesTheFormMultipart) {
    LocalServer server(always(httpAnswer(200, "")));
    // The file holds a zero byte and a line break, so it must be sent by its length and not as
    // text.
    const Form form = Form().add("message", "hello").add({"photo", "shot.png", "image/png", Bytes{0x89, 0, '\r', '\n'}});
    HttpClient client;
    done(client, client.post(server.address(), form));
    std::string request = server.requests()[0];
    EXPECT_THAT(request, HasSubstr("Content-Type: multipart/form-data; boundary="));
    EXPECT_THAT(request, HasSubstr("name=\"message\"\r\n\r\nhello\r\n"));
    // The length of 6 is given because the literal contains a zero byte: four bytes of the file
    // and the line break that follows the part.
    EXPECT_THAT(request, HasSubstr("name=\"photo\"; filename=\"shot.png\"\r\nContent-Type: image/png\r\n\r\n" +
                                   std::string("\x89\0\r\n\r\n", 6)));
}

TEST(HttpClient, ARedirectTakesHeadersOnlyToTheSameServer) {
    LocalServer other(always(httpAnswer(200, "there")));
    // A 302 turns the POST into a GET, while a 307 keeps the method and the body. The default
    // address leads to /here with a 307, and /round leads to itself.
    LocalServer first([&](const std::string& request) {
        if (request.find(" /away ") != request.npos)
            return httpAnswer(302, "-", "Location: " + other.address("/x") + "\r\n");
        if (request.find(" /file ") != request.npos) return httpAnswer(302, "-", "Location: file:///etc/hostname\r\n");
        if (request.find(" /round ") != request.npos) return httpAnswer(302, "-", "Location: /round\r\n");
        return request.find(" /here ") == request.npos ? httpAnswer(307, "-", "Location: /here\r\n")
                                                       : httpAnswer(200, "here");
    });
    HttpClient client;
    const TransferOptions login{.headers = {{"Authorization", "Bearer 1"}, {"Idempotency-Key", "2"}}};

    EXPECT_EQ(done(client, client.post(first.address(), Form().add("a", "1"), login)).text(), "here");
    // The second request is the one to /here, on the same server, so it still has the headers and
    // the form.
    EXPECT_THAT(first.requests()[1], HasSubstr("Idempotency-Key: 2\r\n"));
    EXPECT_THAT(first.requests()[1], EndsWith("a=1"));

    EXPECT_EQ(done(client, client.post(first.address("/away"), Form().add("a", "1"), login)).text(), "there");
    EXPECT_THAT(other.requests()[0], StartsWith("GET /x "));
    // Another port is another server, so neither the login nor the key goes along.
    EXPECT_THAT(other.requests()[0], Not(testing::ContainsRegex("Authorization|Idempotency")));

    // A file address is read when asked for directly, but a redirect must not lead to one.
    EXPECT_EQ(done(client, client.get(first.address("/file"))).failure(), Transfer::Failure::noAnswer);
    // The circle has to be given up by the client, as the server would go on for ever.
    EXPECT_FALSE(done(client, client.get(first.address("/round"))).ok());
    // A line break in a value would begin a header of its own, so the call throws before anything
    // is sent.
    EXPECT_THROW(client.get(first.address(), {.headers = {{"A", "b\r\nC: d"}}}), std::invalid_argument);
}

TEST(HttpClient, HeadAsksForTheStatusOnly) {
    // The 5000 bytes never come and the connection stays open, so a client that waited for a body
    // would not finish in time.
    LocalServer server(always("HTTP/1.1 404 No\r\nContent-Length: 5000\r\n\r\n"));
    HttpClient client;
    Transfer transfer = done(client, client.head(server.address()));
    EXPECT_EQ(transfer.status(), 404);
    EXPECT_THAT(server.requests()[0], StartsWith("HEAD / "));
}

TEST(HttpClient, FilesAreReadToo) {
    // The name has letters beyond ASCII and a space, and the process number keeps runs at the same
    // time apart.
    auto file = std::filesystem::temp_directory_path() / ("карта " + std::to_string(getpid()) + ".bytes");
    writeFile(file, "map");
    HttpClient client;
    EXPECT_EQ(done(client, client.get("file://" + file.string())).text(), "map");
    std::filesystem::remove(file);
    EXPECT_FALSE(done(client, client.get("file://" + file.string())).ok());
}

TEST(HttpClient, ProgressFollowsTheBody) {
    // Five of ten bytes come and the connection stays open, so the transfer rests at exactly half.
    LocalServer server(always("HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\nhalf!"));
    HttpClient client;
    Transfer transfer = client.get(server.address());
    EXPECT_EQ(transfer.progress(), 0);
    while (transfer.received() < 5) client.poll(0.05f);
    EXPECT_EQ(transfer.progress(), 0.5f);
    transfer.release();
    // Releasing also drops what had been received.
    EXPECT_EQ(transfer.received(), 0u);
}

namespace {

class Loader : public Component {
    COMPONENT(Loader, Component)

public:
    std::string text;
    Routine load(Transfer transfer) {
        co_await transfer;
        text = transfer.text();
    }
};
void Loader::describe(Describe<Loader>&) {}

}

TEST_F(SceneTest, ARoutineWaitsForATransfer) {
    LocalServer server(always(httpAnswer(200, "ready")));
    auto& loader = object("a").add<Loader>();
    Transfer transfer = http().get(server.address());
    loader.startRoutine(loader.load(transfer));
    // The transfer is finished here, but the routine goes on only in the next frame, so the text
    // is still empty.
    done(http(), transfer);
    EXPECT_EQ(loader.text, "");
    frame();
    EXPECT_EQ(loader.text, "ready");
}
