#pragma once

#include "game/progress/MissionDesc.h"
#include "game/server/Reply.h"

namespace tess {

class EndGameStats;
class Json;

// All missions, as the login reply lists them. They open one after the other.
class MissionBox {
public:
    static inline List<MissionDesc> missions;
    static inline bool isValid = false;    // since a list was read
    static void invalidate() { isValid = false; }

    static void parse(const Json& list);    // throws and changes nothing when something is missing or malformed
    static void updateMissions();           // which are open, and what they pay now
    static void updateMission(int id, int score);

    static MissionDesc FindMissionById(int id);     // the first one when none has that id
    static MissionDesc RandomMission(MissionType goal);    // of those that are open, if possible with that goal
    static MissionDesc selectMission(int index);    // round and round, from either end
    static int selectMissionId();                   // the index of the next one to be done

    // What is to be done, in the player's language.
    static std::string GetMissionDesc(const MissionDesc& mission);

    using Done = Reply<const Json&>;
    // An answer that can't be read is null.
    static void End(int missionId, const EndGameStats& stats, Done done = {});
};

}
