#pragma once

#include "engine/base/List.h"
#include "engine/scene/Component.h"

#include <string>

namespace tess {

// The console's commands about the running battle. `words` are those of the typed line.
class BattleCommands : public Component {
    COMPONENT(BattleCommands, Component)

private:
    void CMD_mastername();
    void CMD_gametime();
    void CMD_plist();
    void CMD_kick(const List<std::string>& words);
    void CMD_ban(const List<std::string>& words);
};

}
