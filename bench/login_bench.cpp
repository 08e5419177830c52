#include "bench/Bench.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/server/login.h"

using namespace tess;
using namespace tess::bench;

namespace {

std::string repeated(const std::string& text, int times, const char* between) {
    std::string result = text;
    for (int i = 1; i < times; ++i) result += between + text;
    return result;
}

// A price list with as many things as the tables hold, each with all its prices.
Json fullPriceList() {
    std::vector<Json> list(20, "0");
    for (size_t row = 6; row <= 11; ++row) list[row] = "29;300;50";
    list[13] = repeated("h" + repeated(":5;0;1500;0;170", 8, ""), 5, "*");
    list[14] = "100;0;100;100;0";
    list[16] = "0:0";
    list[17] = "10:0;50:0;150:0";
    list.insert(list.end(), 160, "0;1200;0");
    list.insert(list.end(), 100, "0;1200;0;0;0;0;0");
    list.insert(list.end(), 20, "0;10;50;200");
    list.insert(list.end(), 180, "0;150;0;0;health=5;speed=0.5");
    list.push_back(repeated("h:1=0=100=0=10:1=0=250=0=10:1=0=600=0=10", 12, ";"));
    list.push_back(repeated("0;150;0;0;health=5", 32, "*"));
    list.push_back(repeated(repeated("h" + repeated(":1250g", 8, ""), 25, "\n"), 100, ";"));
    list.push_back(repeated("150", 128, ";"));
    list.push_back("0;160;100;20;180");
    return list;
}

const Bench login("login reply of 200 kB", [] {
    setLogEcho(LogEcho::nothing);
    Realtime realtime;
    World world;
    Object& services = world.place(std::make_unique<Object>("services"));
    services.add<ServerScript>();
    services.add<GameParamsScript>();
    services.add<InventoryScript>();

    std::vector<Json> record(protocol::record::size, "0");
    record[protocol::record::cards] = repeated("012", 18'000, "");
    const Json reply = Json::object({{"token", "t"},
                                     {"r", record},
                                     {"id", 7},
                                     {"t", 1600000000},
                                     {"d", 0},
                                     {"price", fullPriceList()},
                                     {"chars", Json::array()},
                                     {"f", 0}});
    const std::string bytes = protocol::loginReply(reply.write(), protocol::signingKey());
    if (bytes.size() < 190'000 || !applyLoginReply(bytes))
        throw std::runtime_error("no such reply: " + std::to_string(bytes.size()));
    const Row row{medianMilliseconds([&] { use(applyLoginReply(bytes)); }), "ms", 10};
    setLogEcho(LogEcho::problems);
    return row;
});

}
