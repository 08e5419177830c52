#pragma once

#include "engine/net/RealtimeListener.h"
#include "engine/scene/Component.h"
#include "game/net/RoomsInfo.h"
#include "game/progress/MissionDesc.h"

#include <set>

namespace tess {

class Template;
class TaskDesc;

// Players of different versions never meet.
inline constexpr const char* onlineVersion = "1.0";

// The matchmaker of a menu: the connection to the realtime service, the room list, and every way into a room. The root object
// takes over once the client is in a room.
class OnlineManager : public Component, public RealtimeListener {
    COMPONENT(OnlineManager, Component)

public:
    static Ref<OnlineManager> instance();    // the matchmaker of the current scene

    int newGamePlayersMax = 10;        // in a public room; the map may allow fewer
    Ref<Object> popup;                 // shown while the player waits
    Asset<Template> friendTemplate;    // shows a friend in a row of the room list

    // Connection
    enum class Process { none, connect, play, quickPlay };
    Process _process = Process::none;    // the request that hides the popup when it ends
    void Connect();
    Routine _Connect();
    void stayConnected();       // makes a lost connection again, without the popup
    bool isEntering() const;    // while the player waits for a battle, which connects again itself
    void EndAllActivity();
    static std::string PreferredRegion();
    void ChooseRegion(const std::string& code);    // the client connects again, to that region

    // The room list, in the service's order
    List<RoomsInfo> rooms;
    void CreateRoomList();
    void FindFriends();

    // New rooms
    void createRoom(const RoomsInfo& wanted, bool offline);    // uses the game type, map and password of `wanted`
    void createPrivate(const std::string& playerName, int gameType, int mapId, const std::string& password,
                       bool isSpectator);
    void createSquad(const std::string& playerName);

    // Rooms of others
    void joinRoom(const RoomsInfo& room);
    void joinRoom(const std::string& name, const std::string& password);
    void ShowPasswordRequest(const RoomsInfo& room);

    // Searches: any room that fits, or a new one
    static constexpr int any = -1;
    int _gameType = any, _mapIndex = any;    // the request of _QuickPlay()
    bool _gameOfflineTest = false;           // true: play against bots
    void QuickPlay();
    void QuickPlayType(int gameType, int mapIndex, bool offline);
    void PlayMission(const MissionDesc& mission);
    // `otherClan` is 0 for a war against any clan. A war that waits for the own clan comes first then.
    void PlayClanWar(const RoomsInfo& wanted, int ownClan, int otherClan);
    bool isAtWar(int clan) const;    // true while a war of this clan has free places
    void PlayTask(const TaskDesc& task);
    // False for a room that a search has led into, and that is for another battle or map than the player has asked for.
    static bool looksFor(const NetworkRoom& room);
    // Called when a room is left before its battle has begun. Searches avoid that room from then on. A running search goes on;
    // without one the answer is false.
    static bool giveUp(const std::string& room);
    static bool watches();    // the player has made this room in order to watch

protected:
    void created() override;
    void update() override;
    void destroyed() override;

    void connected() override;
    void authenticationFailed(wire::Reason reason) override;
    void roomListReceived() override { CreateRoomList(); }
    void roomListUpdated() override { CreateRoomList(); }
    void friendsFound() override { CreateRoomList(); }
    void joinFailed(wire::Reason reason) override;
    void createFailed(wire::Reason reason) override;

private:
    struct NewRoom {
        GameType type = GameType::none;
        MapId map = noMapYet;
        bool offline = false;
        std::string password{};    // in a clan war the code of the two clans
        std::string name{};
        int subType = 0;
        int spectators = 0;
        bool isSquad = false;     // tells a squad from a private room on map 1
        std::string purpose{};    // players who would make a room for the same purpose join this one
    };
    using Fits = std::function<bool(const RoomsInfo&)>;

    void begin(Process process);
    void end(const std::string& message);    // ends a request that has failed
    void ConnectUsingSettings();
    std::pair<std::optional<GameType>, std::optional<MapId>> quickWish() const;
    Routine _QuickPlay();
    // A search begins anew when the room that it has chosen can't be entered, or when `accepts` refuses it after all.
    void search(std::function<Routine()> request, Fits accepts);
    std::function<Routine()> search_;    // none when the player has chosen a room himself
    Fits accepts_;
    std::string joining_;              // the room of the last request to join
    std::set<std::string> refused_;    // rooms that refused the present search
    int detours_ = 0;                  // rooms that the present search has given up
    int tries_ = 0;                    // connections that it has lost
    float nextTry_ = 0, callsSince_ = 0;
    void searchAgain();
    void tellSilence();
    static inline std::set<std::string> givenUp_;
    List<RoomsInfo> candidates() const;
    Routine connectFirst();    // connects, then waits for the room list
    Routine _CreateRoom(NewRoom room);
    Routine _JoinRoom(RoomsInfo room);
    void playWithBots(GameType type, std::optional<MapId> map);
    void playWhere(Fits fits, std::function<NewRoom()> otherwise, Fits accepts);
    Routine _playWhere(Fits fits, std::function<NewRoom()> otherwise);
    Routine waitForRoom();
    static NewRoom roomOf(const MissionDesc& mission);

    void CMD_map(const List<std::string>& words);
    void CMD_online();

    static inline Ref<OnlineManager> _instance;
};

}
