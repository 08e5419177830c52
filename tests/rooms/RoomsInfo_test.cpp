#include "game/net/RoomsInfo.h"

#include "game/core/shownName.h"
#include "game/net/matchmaking.h"
#include "game/net/playerProperties.h"
#include "game/rules/PlayersTable.h"

#include <gtest/gtest.h>

#include <set>

using namespace tess;

namespace {

RoomsInfo room(GameType type, MapId map, int players, int level = 0, std::string password = "") {
    RoomsInfo room;
    room.name = std::to_string(players);
    room.gameType = static_cast<uint16_t>(type);
    room.roomMapNumber = map;
    room.players = players;
    room.maxPlayers = 10;
    room.roomLevel = level;
    room.roomPassword = password;
    return room;
}

// Which rooms quick play takes, by their numbers of players, when it is asked often.
std::set<int> chosen(const List<RoomsInfo>& rooms, std::optional<GameType> type, std::optional<MapId> map, int level = 0) {
    std::set<int> players;
    for (int i = 0; i < 200; ++i) {
        QuickChoice choice = chooseRoom(rooms, type, map, level);
        players.insert(choice.room ? choice.room->players : -1);
    }
    return players;
}

}

TEST(RoomsInfo, ANameSaysWhatIsPlayed) {
    std::string name = roomName(GameType::escape, 5, 130, "Дом");
    EXPECT_EQ(name.size(), 6 + std::string("Дом").size());
    RoomsInfo info = readRoom({name, 3, 10, {{"m", MapId(-7)}, {"pw", "*"}}});
    EXPECT_EQ(info.type(), GameType::escape);
    EXPECT_EQ(info.roomType, 5);
    EXPECT_EQ(info.roomLevel, 130);
    EXPECT_EQ(info.roomMapNumber, -7);
    EXPECT_EQ(info.roomPassword, "*");
    EXPECT_EQ(info.freePlaces(), 7);
}

TEST(RoomsInfo, ForeignRoomsCanHaveAnything) {
    for (const char* name : {"", "4", "4!", "\xff\xfe\xfd\xfc\xfb"}) {
        RoomsInfo info = readRoom({name, 1, 2, {{"m", "Yard"}, {"pw", 5}}});
        EXPECT_EQ(info.roomMapNumber, noMapYet);
        EXPECT_EQ(info.roomPassword, "");
        EXPECT_EQ(info.roomLevel, 0);
    }
}

TEST(RoomsInfo, FriendsAreMarkedInTheirRooms) {
    List<RoomsInfo> rooms(7);
    readRooms({{"a", 1, 2, {}}, {"b", 1, 2, {}}, {"c", 1, 2, {}}}, {{"12", "b"}, {"99", "c"}, {"13", "b"}, {"14", "gone"}},
              {12, 13, 14}, rooms);
    ASSERT_EQ(rooms.size(), 3u);
    EXPECT_FALSE(rooms[0].gameWithFriends);
    EXPECT_EQ(rooms[1].friendsIds, (List<int>{12, 13}));
    EXPECT_TRUE(rooms[2].gameWithFriends) << "by somebody who isn't known here";
    EXPECT_TRUE(rooms[2].friendsIds.empty());
}

TEST(RoomsInfo, HowManyMayPlay) {
    MapTable maps;
    maps.maps.resize(3);
    maps.maps[1].playersMax = 8;
    maps.maps[1].playersTotalMax = 16;
    maps.number();
    constexpr int squad = 1, mission1 = -1;
    EXPECT_EQ(roomLimit(maps, 2, 0, false, 10), 10);
    EXPECT_EQ(roomLimit(maps, 1, 0, false, 10), 8);
    EXPECT_EQ(roomLimit(maps, noMapYet, squad, false, 10), 8);
    EXPECT_EQ(roomLimit(maps, noMapYet, 1, true, 11), 16) << "a private room";
    EXPECT_EQ(roomLimit(maps, mission1, 1, false, 10), 10) << "mission 1 is no room without a map";
}

TEST(Matchmaking, QuickPlayTakesRoomsThatAnybodyMayEnter) {
    const List<RoomsInfo> rooms{room(GameType::hide, 2, 10),    room(GameType::hide, 2, 9, 0, "*"),
                                room(GameType::mission, -3, 8), room(GameType::hide, noMapYet, 7),
                                room(GameType::hide, 2, 6),     room(GameType::hide, 3, 5),
                                room(GameType::teams, 1, 4, 9), room(GameType::teams, 1, 3, 10)};
    EXPECT_EQ(chosen(rooms, GameType::hide, {}), (std::set{5, 6}));
    EXPECT_EQ(chosen(rooms, GameType::hide, 3), (std::set{5}));
    EXPECT_EQ(chosen(rooms, GameType::bomb, {}), (std::set{-1}));
    EXPECT_EQ(chosen(rooms, GameType::teams, {}, 13), (std::set{4})) << "four levels apart: at once";
    EXPECT_EQ(chosen(rooms, GameType::teams, {}, 15), (std::set{3, 4})) << "five or more: by chance";
    EXPECT_EQ(chooseRoom(rooms, GameType::bomb, {}, 0).type, GameType::bomb);
    EXPECT_EQ(chooseRoom({}, {}, {}, 0).type, GameType::teams);
}

TEST(Matchmaking, AClanWarIsOpenToItsOpponentOrToAll) {
    struct Case {
        int first, second, own, other;
        bool isOpen;
    };
    for (auto [first, second, own, other, isOpen] : {Case{5, 700, 5, 700, true},
                                                     {5, 700, 700, 5, true},
                                                     {5, 700, 700, 0, true},
                                                     {5, 700, 5, 7, false},
                                                     {5, 700, 9, 700, false},
                                                     {5, 7, 9, 0, false},
                                                     {5, 0, 9, 7, true},
                                                     {5, 4097, 4097, 5, true},
                                                     {5, 4097, 1, 5, false},
                                                     {5, 0, 5, 0, true}})
        EXPECT_EQ(isOpenTo(clanWarCode(first, second), own, other), isOpen)
            << first << " against " << second << " for " << own;
    EXPECT_FALSE(isOpenTo("*", 5, 0));
}

TEST(Matchmaking, NamesOfOthersAreNeverEndless) {
    EXPECT_EQ(shownName({{"@name", "[ABC]Аня"}}), "[ABC]Аня");
    EXPECT_EQ(shownName({{"@name", 5}}, "Bob"), "Bob");
    std::string name = "x";
    for (int i = 0; i < 1000; ++i) name += "я";
    EXPECT_EQ(shownName({{"@name", name}}).size(), 63u) << "whole characters";
}

TEST(Matchmaking, ClanTagsAreWrittenLarge) {
    EXPECT_EQ(nameWithClan("Ann", "tsr"), "[TSR]Ann");
    EXPECT_EQ(nameWithClan("Яна", "тёзка"), "[ТЁЗКА]Яна");
    EXPECT_EQ(BuildOnlineSig("Ann1.0").size(), 6u);
}
