#include "bench/Bench.h"
#include "game/net/RoomsInfo.h"

using namespace tess;
using namespace tess::bench;

namespace {

// The cost of each change of the lobby and of each answer about friends in a menu.
const Bench roomList("room list of 1,000 rooms with friends rebuilt", [] {
    std::vector<ListedRoom> listed;
    std::vector<FriendPlace> friends;
    std::vector<int> friendIds;
    for (int i = 0; i < 1000; ++i) {
        listed.push_back({roomName(GameType::teams, 0, i % 30), i % 10, 10, {{"m", MapId(i % 6)}, {"pw", "*"}}});
        friendIds.push_back(100'000 + i);
        if (i % 2) friends.push_back({std::to_string(friendIds.back()), listed[i * 7 % (i + 1)].name});
    }
    List<RoomsInfo> rooms;
    double time = medianMilliseconds([&] {
        readRooms(listed, friends, friendIds, rooms);
        use(rooms);
    });
    return Row{time, "ms", 2};
});

}
