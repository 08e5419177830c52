#pragma once

#include "engine/base/List.h"
#include "engine/scene/Component.h"
#include "game/catalogue/EndGameStats.h"
#include "game/core/gameTypes.h"

namespace tess {

class BattleControllerScript;
class PlayerScript;

// The pause between two rounds of the infection. All members stay in the room, choose the best player, and read what the
// round has brought them.
class Intermission : public Component {
    COMPONENT(Intermission, Component)

public:
    Ref<Object> bestPlayerRoom;    // set by the scene; without it, the map is shown

    // The earnings of the last round. They are reported to the game server before the pause.
    void CalculatePlayerStat(int winner);
    EndGameType GetTheResult(int winner) const;
    Asset<tess::EndGameStats> EndGameStats;

    void BeginReloadRound(int winner);
    void EndReloadRound();
    void RespPlayer();    // the avatars that this client runs begin the next round as humans

    List<Ref<PlayerScript>> Players;    // of the last round
    Ref<PlayerScript> BestPlayer;
    int BestPlayerLikes = 0;
    int GetLikes();    // those for this client's avatar

protected:
    void created() override;

private:
    Ref<BattleControllerScript> battle_;
};

}
