#pragma once

#include "engine/base/List.h"
#include "engine/scene/Template.h"
#include "game/rules/DamageMessage.h"

#include <map>
#include <set>

namespace tess {

class AudioSource;
struct CallTarget;
class NetworkPlayer;
class NetworkView;
class PlayerScript;

// A vehicle that players ride. The master assigns the seats. The driver's client moves the vehicle, and the master's does
// while the driver's seat is empty. A destroyed vehicle stays in the room as a wreck, so that late joiners find it, too.
class TransportScript : public Component {
    COMPONENT(TransportScript, Component)

public:
    // Of the template: the lists have an entry for each seat.
    int maxDrivers = 1;
    List<Ref<Object>> driverTransform;          // the ground below the rider's feet
    List<Vector3> driverExitVector;             // from there to the place beside the vehicle
    List<Ref<Object>> driverCameraTransform;    // the rider's camera; none: his own eyes
    int initMaxHealth = 300, pointsForKillMe = 30;
    float defenceRate = 3;      // riders take the vehicle's damage divided by this
    Asset<Template> ragDoll;    // its wreck

    int health = 0, maxHealth = 0;
    bool isDead = false;
    int transportId = -1;    // the respawn place that made it; −1: it came with the map

    void TryToDrive(int playerId);
    void TryChangePlace(int oldPlace, int newPlace);
    void ExitDrive(int playerId);
    Ref<PlayerScript> driverOf(int place) const;    // none in an empty seat
    void SetRespawnNum(int place);
    void ApplyDamage(const Asset<DamageMessage>& hit);
    void ApplyFlash(Vector3 position);

protected:
    // Overridden by each kind of vehicle. `place` is the local player's seat, −1 without one.
    virtual void TransportDrive(int /*place*/) {}    // each frame with the local player in that seat
    virtual void TransportUpdate(int /*place*/) {}
    virtual void NetSender() {}    // sends the vehicle's motion to the other clients
    virtual void TransportLateUpdate(int place);

    void created() override;
    void start() override;
    void update() override;
    void lateUpdate() override;
    void destroyed() override;

    NetworkView& view() const;
    bool isMovedHere() const;    // by this client
    bool isMovedBy(const Ref<NetworkPlayer>& player) const;
    // True for a player who drives now, or has done so in the last `longest` seconds. The delay of his line is added to
    // them.
    bool wasDrivenBy(const Ref<NetworkPlayer>& player, float longest) const;
    Ref<PlayerScript> localDriver() const { return driverOf(0); }

private:
    void tellPlace(float end) const;
    int placeOf(const Ref<PlayerScript>& avatar) const;    // −1 for none
    int freePlace() const;
    bool mayBoard(const PlayerScript& avatar) const;
    bool isAboard(const PlayerScript& rider) const;
    void sit(const Ref<PlayerScript>& avatar, int place);
    void leave(int place);
    void endOldRides();    // of avatars that have died or begun a new life
    void freeSeats();
    void learn();    // asks the master for the vehicle's state
    void repeatParams();
    void tellParams(const CallTarget& target);
    void comeBack();    // after a lost connection
    void ExitAll();
    void listen();    // to the keys of a local player who sits here
    void playEngine();
    void Die(int killer);
    bool canDie() const;
    void becomeWreck();
    void TransportNetSend();
    void SendNoPlaceToDrive(int playerId);

    void _TryToDrive(int playerId, const CallInfo& info);
    void _GetInTransport(int playerId, int place, const CallInfo& info);
    void _SendNoPlaceToDrive(int playerId, const CallInfo& info);
    void _TryChangePlace(int oldPlace, int newPlace, const CallInfo& info);
    void _ChangePlace(int oldPlace, int newPlace, int playerId, const CallInfo& info);
    void _ExitDrive(int playerId, const CallInfo& info);
    void _SendMeParams(const CallInfo& info);
    void _HereAreMyParams(int transportId, int owner, float health, const std::vector<int>& drivers, const CallInfo& info);
    void _ApplyDamage(int16_t damage, int killer, int team, int16_t weaponType, const CallInfo& info);
    void _Die(int killer, int points, const CallInfo& info);

    List<Ref<PlayerScript>> driversGO;    // by seat
    Ref<AudioSource> engine_;
    bool wasAway_ = false;               // this client was reconnecting
    int ownPlace_ = -1;                  // of the own avatar, before the connection was lost
    float askedAt_ = -100;               // game time of this client's last request for a seat
    bool isLearning_ = false;            // the master's answer is still on its way
    std::set<int> movedMeanwhile_;       // network ids of avatars that have got in or out since this client asked
    std::vector<int> toldDrivers_;       // by seat: network ids, as the master has told them last
    List<float> aboardAt_;               // by seat: game time when its rider was last known to be here
    std::map<int, float> droveUntil_;    // by number of the member: game time when he left the driver's seat
    Ref<NetworkPlayer> wreckedBy_;       // a master who has ended it without a reason
    int stray_ = 0;                      // network id of an avatar that has sat here, but was elsewhere
};

}
