#pragma once

#include "engine/base/Allowance.h"
#include "engine/net/NetworkView.h"
#include "engine/net/ViewStream.h"
#include "game/net/PMI.h"
#include "game/referee/MissedPoints.h"
#include "game/referee/Recount.h"
#include "game/world/MapHub.h"

#include <map>
#include <optional>

namespace tess {

enum class FlagState { onBase = 0, captured = 1, dropped = 2 };

// The hub of a member: his client sends all calls through it that aren't about one avatar, monster or vehicle. Each client has
// a copy of every hub. An operation X has a receiver _X, which runs on the clients that the call goes to. Receivers check all
// arguments: a number may be out of range, and the thing that it names may not exist on this client.
class NetworkObjectScript : public MapHub, public Streamed {
    COMPONENT(NetworkObjectScript, MapHub)

public:
    // The battle begins once this hub is live.
    int waintingForMap = 0;
    bool worldChangesLoaded = false;
    void LoadMap() { waintingForMap = 2; }

    // The state of the mode is kept in the room's properties.
    void ChangeMissionState(const Table& state);    // by the master
    void GetMissionState() { UpdateState(); }
    void UpdateState();

    // Time, scores and rounds
    void CatchUp();             // asks for the time, the scores and the state of the mode until an answer comes
    void SendMeGameParams();    // asks the master once
    bool isBehind() const;      // an answer is still missing, or the connection stalls
    // Each client tells the score of its end, and all end with the one that most of them tell.
    void tellEnd();
    bool knowsEnd() const;    // the master's battle is over
    bool isEnding() const;    // the master has ended his battle a moment ago
    void AskForSide(int team) { tellRoom(To::allInOrder, "_AskForSide", static_cast<int16_t>(team)); }
    // Asks all members for the kills and deaths, the score and the time that this client may have missed.
    void AskForRecords();
    void SendMissionParams(float goneTime) { tell(To::all, "_SendMissionParams", goneTime); }
    void ChangeTeamScore(int delta, int team) { tell(To::all, "_ChangeTeamScore", delta, team); }    // by the master
    void RoundRestart(int endFlag);
    void SendNetMessage(const std::string& message) { tell(To::all, "_SendNetMessage", message); }    // to the mode
    void SynhronizePlayers() { tell(To::all, "_SynhronizePlayers"); }
    void SetNewSecondaryMaster(int16_t avatar) { tellRoom(To::master, "_SetNewSecondaryMaster", avatar); }
    void SetCountFinishSession(int16_t winner) { tellRoom(To::master, "_SetCountFinishSession", winner); }
    void SendClanWarEnd();

    // Moderation: the game server decides. `user` is an account, or an id on the platform.
    void KickPlayer(const std::string& user);
    void BanPlayer(const std::string& user);

    // Flags and points. Two members may touch one in the same moment, so the master's call changes it. All members hear what he is
    // asked for, and notice when he doesn't answer.
    void AskFlagState(int team, FlagState state, int player) {
        tell(To::all, "_AskFlagState", team, static_cast<int>(state), player);
    }
    void ChangeFlagState(int team, FlagState state, int player, const CallTarget& to = To::all) {
        tell(to, "_ChangeFlagState", team, static_cast<int>(state), player);
    }
    // `lain`: seconds since the flag was dropped.
    void PlaceFlag(int team, Vector3 place, float lain, const CallTarget& to = To::all) {
        tellRoom(to, "_PlaceFlag", team, place, lain);
    }
    void FlagCaptured(int player, int team, int loser) { tell(To::all, "_FlagCaptured", player, team, loser); }
    void AskForPoint(int point, int team, int player) { tell(To::all, "_AskForPoint", point, team, player); }
    void ChangeDominatingPointState(int point, int team, const CallTarget& to = To::all) {
        tell(to, "_ChangeDominatingPointState", point, team);
    }

    // Monsters, bots and vehicles. A `place` is the number of a respawn point. Monsters belong to the room, so only the master
    // creates them, by the name of their template.
    Ref<Object> SpawnMonster(const std::string& name, Vector3 position, float yaw = 0) override;
    void RequestToRespawnMonster(int place) { tell(To::all, "_RequestToRespawnMonster", place); }
    void MonsterDead(int place) override { tell(To::all, "_MonsterDead", place); }
    // By the master. The member's client adds the bot and runs it.
    void MakeBot(const Ref<NetworkPlayer>& member) { tellRoom(member, "_MakeBot"); }
    void RequestToRespawnTransport(int place) { tell(To::all, "_RequestToRespawnTransport", place); }
    void TransportDead(int place) override { tell(To::all, "_TransportDead", place); }

    // Map items. The master keeps their states in the room's properties.
    void ChangeItemState(int item, int state) override { tellRoom(To::all, "_ChangeItemState", item, state); }
    void ResetItems();
    void SetAAParameters(int area, int status) override { tell(To::all, "_SetAAParameters", area, status); }
    void CreateLaser(int16_t point, int16_t lookTarget) override { tellRoom(To::all, "CreateLaser", point, lookTarget); }
    void relearnMap();    // after a lost connection

    void DestroyObject(Object& thing);

    void stream(ViewStream& stream, const CallInfo& info) override;

protected:
    void start() override;
    void update() override;

private:
    NetworkView& view() const { return *get<NetworkView>(); }
    static bool inRoom();
    static bool isMaster();    // true without a room, too
    static bool isOver();

    // Without a room the receiver runs on this client.
    template<class... Arguments>
    void tell(const CallTarget& target, Name receiver, Arguments... arguments) {
        const std::vector<Value> values{Value(arguments)...};
        if (inRoom())
            view().call(receiver, target, arguments...);
        else
            type().remote(receiver)->call(*this, values, PMI::Def());
    }
    // Without a room nothing happens.
    template<class... Arguments>
    void tellRoom(const CallTarget& target, Name receiver, Arguments... arguments) {
        if (inRoom()) view().call(receiver, target, arguments...);
    }
    // Calls the rules of this client. A mode without such a method ignores the call.
    static void tellMode(Name method, std::initializer_list<Value> arguments = {});

    // The time, the score, the kills and the deaths that this client may have missed (NetworkObjectScript_missed.cpp)
    void askForMissed();
    void ask(const CallTarget& member);
    void askAll();
    bool isStalled() const;    // no other member has been heard for a moment
    bool isAnswer(const CallInfo& info) const;
    bool isAwaited(const CallInfo& info) const;
    bool isAnswered(const CallInfo& info) const;
    bool isDecision(const CallInfo& info) const;
    static Recount::Counts countDeeds();
    void takeTime(float secondsLeft);
    void followClocks();     // in what most members say about the time
    void followMembers();    // in what most of them say about the score
    void followMaster(const List<int>& told);
    void correctScore(const List<int>& told);
    void addPoints(const List<int>& added);
    void settleScore();

    // The changes of the map, which the master keeps in the room
    void keepMapChanges();
    void takeMapChanges();
    void checkChange(const Object& thing, int state, const CallInfo& info);

    // Requests to the game server wait in one queue, so a member may cause only a few of them.
    bool mayCauseRequest();

    void _SendMeGameParams(const CallInfo& info);
    void _AskForSide(int16_t team, const CallInfo& info);
    void _AskForRecords(const CallInfo& info);
    void _TellRecords(const std::vector<int>& records, bool isSure, const CallInfo& info);
    void _SendGameParams_Teams(int red, int blue, int green, int yellow, float secondsLeft, const CallInfo& info);
    void _SendGameParams(float secondsLeft, const CallInfo& info);
    void _SendMissionParams(float goneTime, const CallInfo& info);
    void _ChangeTeamScore(int delta, int team, const CallInfo& info);
    void _TellFinalScore(const std::vector<int>& score, const CallInfo& info);
    void _RoundRestart(int endFlag, const CallInfo& info);
    void _SendNetMessage(const std::string& message, const CallInfo& info);
    void _SynhronizePlayers(const CallInfo& info);
    void _SetNewSecondaryMaster(int16_t avatar, const CallInfo& info);
    void _SetCountFinishSession(int16_t winner, const CallInfo& info);
    void _SendClanWarEnd(int clan, const CallInfo& info);
    void _BanPlayer(const std::string& user, const CallInfo& info);
    void _AskFlagState(int team, int state, int player, const CallInfo& info);
    void _ChangeFlagState(int team, int state, int player, const CallInfo& info);
    void _PlaceFlag(int team, Vector3 place, float lain, const CallInfo& info);
    void _FlagCaptured(int player, int team, int loser, const CallInfo& info);
    void _AskForPoint(int point, int team, int player, const CallInfo& info);
    void _ChangeDominatingPointState(int point, int team, const CallInfo& info);
    void _RequestToRespawnMonster(int place, const CallInfo& info);
    void _MonsterAlifeYet(int place, const CallInfo& info);
    void _OrderToCreateMonster(int place, const CallInfo& info);
    void _MonsterDead(int place, const CallInfo& info);
    void _MakeBot(const CallInfo& info);
    void _RequestToRespawnTransport(int place, const CallInfo& info);
    void _OrderToCreateTransport(int place, const CallInfo& info);
    void _TransportAlifeYet(int place, const CallInfo& info);
    void _TransportDead(int place, const CallInfo& info);
    void _ChangeItemState(int item, int state, const CallInfo& info);
    void _ResetItems(const CallInfo& info);
    void _SetAAParameters(int area, int status, const CallInfo& info);
    void _CreateLaser(int16_t point, int16_t lookTarget, const CallInfo& info);
    void _NetDestroy(Ref<NetworkView> thing, const CallInfo& info);

    // Of the own hub: the news that this client lacks. Times are realTime().
    bool isBehind_ = false;      // CatchUp() still waits for an answer
    bool isInformed_ = false;    // an answer has come before
    int asked_ = 0;              // how often a master has asked the members who joined before him
    float behindSince_ = 0, nextAsk_ = 0, askedAt_ = -60;
    float heardAt_ = 0;         // the last record of another member's hub
    float stalledAt_ = -60;     // when this client's line was last silent
    float goesOnAt_ = -60;      // when the master last hadn't ended the battle
    float recordsUntil_ = 0;    // answers to AskForRecords() count until then
    MissedPoints missedPoints_;
    std::map<int, int> toldEnds_;    // ends of the battle, by the members who have told them since the last question
    int secondsAdded_ = 0;           // by the master's later answers, to the clock that began at clockStart_
    float clockStart_ = 0;
    float nextKeep_ = 0;    // the next write of the map's changes

    // Of each copy: how much the hub's owner may still cause
    Allowance requests_{0.5, 5};             // to the game server
    Allowance scores_{1, 30};                // points that the master reports, for both sides
    Allowance things_{5, 50};                // map items that he changes
    std::map<int, Allowance> uses_;          // the same for each item, since a door that is shut at once stops others
    std::map<int, bool> delayedAreas_;       // true for those that he may switch from afar
    std::optional<List<int>> finalScore_;    // the score with which his battle has ended
};

}
