#include "engine/base/Log.h"
#include "engine/base/WallClock.h"
#include "services/drive.h"
#include "services/front/Front.h"
#include "services/front/ServerLog.h"
#include "services/networks/TrialNetworks.h"

#include <sys/resource.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <thread>

using namespace tess;

namespace {

constexpr const char* help = R"(tessora-server: accounts, asset files and rooms for the game, on one port.

  --address ADDRESS      to listen on; 127.0.0.1, which only this machine can reach
  --port PORT            4774; 0 takes any free one
  --data FOLDER          of the accounts; ~/.local/share/tessora-server
  --assets FOLDER        of the asset files; "content" beside this program
  --page FOLDER          of the game for browsers, which find it at /page/; "page" beside this program
  --prices FILE          as the content builder has written it; "content/server.json" beside this program
  --certificate FILE     PEM files, for connections that nobody on the way can read or change
  --key FILE
  --let-everyone-listen  serves other machines without a certificate: whoever is on the way can take over accounts
  --end-after SECONDS    ends when no game has used it for so long
  --trial-shop           lets players buy for real money without charging them; other servers refuse payments
  --trial-networks       plays the social networks whose pages hold the game: /page/network.html?sn=ok&user=5 lets anybody in as
                         player 5 there. Other servers refuse the players of networks
  --drive                takes commands on standard input and answers each with a line, "ok …" or "error …":
                           set ACCOUNT FIELD VALUE   money, name, level, …; i3: how many of item 3 he
                                                     has; pack: one that he has paid for
                           ban ACCOUNT
                           version BUILD             refuses the login of older games
                           lose N                    carries out the next N requests and loses the answers
                           payments SECONDS          after how long the trial shop's orders are paid; or "never"

TESSORA_PHRASE in the environment replaces the phrase that signs requests and answers; the games need the same.
)";

struct Options {
    FrontOptions front;
    std::filesystem::path data, prices;
    bool drive = false, trialShop = false, trialNetworks = false;
};

std::filesystem::path dataFolder() {
    if (const char* folder = std::getenv("XDG_DATA_HOME")) return std::filesystem::path(folder) / "tessora-server";
    if (const char* home = std::getenv("HOME")) return std::filesystem::path(home) / ".local/share/tessora-server";
    return "tessora-server-data";
}

Options readOptions(int count, char** arguments) {
    Options options;
    options.front.assets = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content";
    options.prices = options.front.assets / protocol::catalogueFile;
    options.front.page = options.front.assets.parent_path() / "page";
    options.data = dataFolder();
    for (int i = 1; i < count; ++i) {
        const std::string name = arguments[i];
        auto value = [&]() -> std::string {
            if (i + 1 == count) throw std::invalid_argument(name + " needs a value");
            return arguments[++i];
        };
        auto number = [&](int64_t most) {
            auto number = wholeNumber(value());
            if (!number || *number < 0 || *number > most) throw std::invalid_argument(name + " needs a number");
            return *number;
        };
        if (name == "--address")
            options.front.address = value();
        else if (name == "--port")
            options.front.port = static_cast<uint16_t>(number(UINT16_MAX));
        else if (name == "--data")
            options.data = value();
        else if (name == "--assets")
            options.front.assets = value();
        else if (name == "--page")
            options.front.page = value();
        else if (name == "--prices")
            options.prices = value();
        else if (name == "--certificate")
            options.front.certificate = value();
        else if (name == "--key")
            options.front.key = value();
        else if (name == "--let-everyone-listen")
            options.front.unencrypted = true;
        else if (name == "--end-after")
            options.front.endAfter = static_cast<double>(number(INT32_MAX));
        else if (name == "--trial-shop")
            options.trialShop = true;
        else if (name == "--trial-networks")
            options.trialNetworks = true;
        else if (name == "--drive")
            options.drive = true;
        else if (name == "--help") {
            std::fputs(help, stdout);
            std::exit(0);
        } else
            throw std::invalid_argument("there is no option " + name + "; --help lists them");
    }
    if (options.front.certificate.empty() != options.front.key.empty())
        throw std::invalid_argument("--certificate and --key belong together");
    return options;
}

// A player has up to three connections, and a session's usual limit is 1024.
void allowManyConnections() {
    rlimit limit{};
    getrlimit(RLIMIT_NOFILE, &limit);
    limit.rlim_cur = limit.rlim_max;
    setrlimit(RLIMIT_NOFILE, &limit);
}

// A network answers a question that it doesn't understand with "refused" and no more.
NetworkAnswer answerAs(TrialNetworks& networks, const NetworkQuestion& question) {
    try {
        TrialNetworks::Answer answer = networks.answer({question.path, question.query, question.body, question.origin});
        return {std::move(answer.text), answer.kind};
    } catch (const std::exception& error) {
        logWarning(std::string("the trial networks refused ") + error.what());
        return {R"({"error": "refused"})", "application/json", true};
    }
}

void run(Options options) {
    ServerLog log;
    std::signal(SIGPIPE, SIG_IGN);    // the program that reads the log may end first
    allowManyConnections();
    if (std::filesystem::create_directories(options.data))
        std::filesystem::permissions(options.data, std::filesystem::perms::owner_all);
    const std::filesystem::path accounts = options.data / "accounts.db";
    GameServer game(accounts, Catalogue::ofFile(options.prices));
    if (options.trialShop) game.openTrialShop();
    std::optional<TrialNetworks> networks;
    if (options.trialNetworks) {
        networks.emplace(game);
        options.front.networks = [&](const NetworkQuestion& question) { return answerAs(*networks, question); };
    }
    Database forRelay(accounts);    // the relay asks on another thread than the game server
    Relay relay(
        [&](const std::string& id, const std::string& token, const std::string& name) -> std::optional<int64_t> {
            auto account = Account::ofToken(forRelay, token);
            bool isHe = account && std::to_string(account->id()) == id && !account->isBanned() &&
                        (name.empty() || account->isCalled(name));
            return isHe ? std::optional(account->id()) : std::nullopt;
        },
        [] { return static_cast<double>(milliseconds()) / 1000; });
    relay.mayFind = [&](const std::string& user, const std::string& wanted) {
        const auto account = wholeNumber(user), other = wholeNumber(wanted);
        return account && other && Account(forRelay, *account).isFriendOf(*other);
    };
    relay.areFriends = [&](const std::string& user, const std::string& other) {
        return forRelay
            .number(
                "SELECT 1 FROM friendships WHERE accepted AND ((asker = ?1 AND asked = ?2) OR (asker = ?2 AND asked = ?1))",
                wholeNumber(user).value_or(0), wholeNumber(other).value_or(0))
            .has_value();
    };
    relay.nameOf = [&](int64_t account) { return Account(forRelay, account).shownName(); };
    game.meetings = [&](int64_t account) {
        std::vector<Meeting> meetings;
        for (const Attendance::Visit& visit : relay.attendance().of(account)) {
            Meeting& meeting = meetings.emplace_back(visit.room);
            for (const Attendance::Stay& stay : visit.stays)
                meeting.stays.push_back({stay.account, static_cast<int64_t>(stay.seconds), static_cast<int64_t>(stay.gone)});
        }
        return meetings;
    };
    Front front(options.front, game, relay);
    logInfo("tessora-server answers on " + options.front.address + ", port " + std::to_string(front.port()));
    if (!options.drive) return front.run();

    std::printf("ok port=%d\n", front.port());
    std::fflush(stdout);
    std::thread([&] {
        drive(game);
        front.stop();
    }).detach();
    front.run();
    std::_Exit(0);    // the other thread may still be reading commands
}

}

int main(int count, char** arguments) {
    try {
        run(readOptions(count, arguments));
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "tessora-server: %s\n", error.what());
        return 1;
    }
}
