#pragma once

#include "engine/base/Value.h"
#include "engine/scene/Component.h"

#include <vector>

namespace tess {

class Battle;
class NetworkPlayer;
class PlayerScript;

// The bots of a room. Each of them is a player without a client: the client that has brought the bot in runs its avatar, and
// tells the others about it by a property of the room with the bot's nickname.
class Bots : public Component {
    COMPONENT(Bots, Component)

public:
    const std::vector<Ref<NetworkPlayer>>& all();    // those of all members
    std::vector<Ref<PlayerScript>> own() const;      // avatars of the bots that this client runs
    std::vector<Ref<NetworkPlayer>> broughtBy(const NetworkPlayer& member) const;

    void begin();                                  // this client brings in its bots, one after the other
    Ref<PlayerScript> spawn(int team);             // empty without a list of names and characters
    bool add(NetworkPlayer& bot, bool isMine);     // true if the bot is new here
    bool remove(const Ref<NetworkPlayer>& bot);    // false if there is no such bot

    // Takes over the news about bots from changed properties of the room, and returns the news of each bot.
    struct News {
        Ref<NetworkPlayer> bot;
        Table changes;
    };
    std::vector<News> read(const Table& changes, const Ref<NetworkPlayer>& writer) const;

protected:
    void created() override;

private:
    int most() const;    // bots that this client may run
    Routine InvokeSpawnBot();
    std::string GetName() const;    // for a new bot

    Ref<Battle> battle_;
    std::vector<Ref<NetworkPlayer>> _bots;
};

}
