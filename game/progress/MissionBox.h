#pragma once

#include "game/progress/MissionDesc.h"
#include "game/server/Reply.h"

#include <optional>

namespace tess {

class EndGameStats;
class Json;

// All missions, as the login reply lists them. Each mission opens when the one before it is done.
class MissionBox {
public:
    static inline List<MissionDesc> missions;
    static inline bool isValid = false;    // true after a list was read
    static void invalidate() { isValid = false; }

    static void parse(const Json& list);    // throws and changes nothing when the list is incomplete or malformed
    static void updateMissions();           // updates which missions are open, and their rewards
    static void updateMission(int id, int score);

    static MissionDesc FindMissionById(int id);                           // the first mission when none has that id
    static std::optional<MissionDesc> RandomMission(MissionType goal);    // one of the open missions with that goal
    static MissionDesc selectMission(int index);                          // an index beyond one end continues at the other
    static int selectMissionId();                                         // the index of the next mission to be done

    // The goal as a text in the player's language.
    static std::string GetMissionDesc(const MissionDesc& mission);

    using Done = Reply<const Json&>;
    // Tells the server of a finished mission. `done` gets null when the answer can't be read.
    static void End(int missionId, const EndGameStats& stats, Done done = {});
};

}
