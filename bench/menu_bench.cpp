#include "bench/Bench.h"
#include "bench/Guest.h"

#include <stdexcept>

using namespace tess;
using namespace tess::bench;

namespace {

const std::string home = "until home:object.active true 20\n";

const Bench start("start to home menu", [] {
    Guest guest;
    return Row{median([&] { return guest.secondsFor(home); }) * 1000, "ms", 1500};
});

const Bench walking("from the start to walking alone", [] {
    Guest guest;
    const std::string battle =
        "call UI QuickPlayType 2 1 true\nuntil Battle:BattleControllerScript.currentNumPlayers 1 20\n";
    return Row{median([&] { return guest.secondsFor(home + battle); }), "s", 0.6};
});

const Bench frame("a frame of the home menu", [] {
    Guest guest;
    return Row{median([&] {
                   const std::string answer = guest.play(home + "wait 5\nstats\n").at(2);
                   const size_t figure = answer.find("frame_ms=");
                   if (figure == std::string::npos) throw std::runtime_error("no figure in " + answer);
                   return std::stod(answer.substr(figure + 9));
               }),
               "ms", 9};
});

}
