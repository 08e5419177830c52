#pragma once

#include "bench/Game.h"
#include "engine/net/Connection.h"
#include "game/core/GameType.h"

#include <filesystem>
#include <functional>

namespace tess {
class Bundle;
}

namespace tess::bench {

// A battle of twelve, usually in Yard, as one of its clients runs it: the map, the rules and the own avatar.
class Fight {
public:
    static constexpr int players = 12;
    static constexpr Vector3 middle{33.5f, 8.1f, 32}, ownPlace{24.5f, 8.1f, 32};    // on the road

    // Without a connection it is alone on its machine.
    explicit Fight(std::function<std::unique_ptr<Connection>(const RelayAddress&)> connector,
                   const std::string& map = "Yard", GameType type = GameType::shooter);

    App app;

private:
    void join(std::function<std::unique_ptr<Connection>(const RelayAddress&)> connector);
    void playAlone();

    Asset<Bundle> map_;
    std::vector<Asset<Bundle>> packs_;
};

// Makes the client's root object, which knows what a battle of this type can create.
Object& addRoot(GameType type);

// The file beside this program's source that holds what the twelfth was told.
std::filesystem::path fightFile();
// Lets eleven games and this one fight on a relay of their own, and writes that file.
int recordFight();
int joinFight(int number, int port);    // as one of the eleven, until it is stopped
int printFightMemory();                 // of a process that does nothing else, in megabytes

}
