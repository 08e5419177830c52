#pragma once

#include "engine/scene/Component.h"
#include "game/referee/Evidence.h"
#include "game/rules/DamageMessage.h"
#include "game/rules/RoundRecord.h"

#include <set>

namespace tess {

class AudioClip;
class AudioSource;
class Pawn;
class PlayerScript;
struct Attack;
struct CallInfo;

// The hits that an avatar takes and deals, and what they lead to: lost health, death, and the credit for it. The shooter's
// client finds a hit, the victim's client decides what it costs, and all clients show both.
class Wounds : public Component {
    COMPONENT(Wounds, Component)

public:
    void ApplyDamage(const Asset<DamageMessage>& hit);    // on the client that has found the hit
    void Die(int killer, int points, bool headshot, int16_t weaponType, int16_t damage);
    Death lastDeath;         // of an avatar that runs here
    void tellLastDeath();    // repeats the last death after a reconnect, because the other members may have missed it

    void hasHit();    // shows a hit mark to the local player
    void YouKilledMonster(const Ref<Pawn>& monster, int points);

    void forget();        // at the end and the beginning of a life
    void toldHealth();    // by the properties of a copy's player
    void seeHealing(int health) { evidence_.seeHealing(health); }
    void toldAlive(Vector3 place);    // by the stream of an avatar that is dead on this client

    float painAlpha = 0;              // how red pain makes the player's view, 0 to 1
    float invulnerabilityTime = 0;    // game time until which the avatar's own client ignores hits
    void AddInvulnerabilityTime();
    bool isProtected() const;    // nobody can hurt the avatar now, as far as this client knows

protected:
    void created() override;
    void update() override;

private:
    // Calls from other clients
    void _ApplyDamage(int16_t damage, int killer, int16_t weaponType, int16_t from, int16_t at, int16_t height,
                      const CallInfo& info);
    void _Die(int killer, int points, bool headshot, int16_t weaponType, int16_t damage, const CallInfo& info);
    void _SendHealth(int health, const CallInfo& info);
    void _GiveDamageRPC(int16_t damage, const CallInfo& info);

    bool isNewborn() const;               // spawned so recently that the battle protects the avatar
    bool isSparedBy(int killer) const;    // as in Attack
    bool isOnHead(float height) const;
    int16_t damageOf(const Attack& attack, const Ref<PlayerScript>& killer, bool headshot) const;
    void stagger(int damage);
    void suffer(const Attack& attack, int16_t taken, bool headshot);
    void useLastChance();
    void regenerate();
    bool passesVote(const CallInfo& info);
    bool mustBeDead() const;
    bool mayBeDead() const;
    bool hasTakenTooMuch() const;
    void voteForDeath();
    Ref<PlayerScript> takeKiller(int id);
    void endOwnLife(const Ref<PlayerScript>& killer, bool wasArmed);
    void endInvulnerability();
    void GiveDamagem(int damage);
    void YouKilledPlayerFull(PlayerScript& victim, int16_t weaponType, bool headshot);
    void playToItself(const Asset<AudioClip>& sound);

    Ref<PlayerScript> avatar_;
    Ref<AudioSource> damageSource_;
    Evidence evidence_;               // of this life
    Death lastHit_;                   // that a copy has taken
    std::set<int> hurtBy_;            // network ids of the avatars that have hit this one in its present life
    bool hasSeenLife_ = true;         // this client has seen all these hits
    std::set<int> TakenDamageList;    // numbers of the members who have reported its death
    int dealt_ = 0;                   // damage that it has dealt and no victim has confirmed yet
    int oldcell = -1;                 // health in percent when the properties were last published for it
    float nextTimeRegen = 0;
    float overdueSince_ = 0;       // game time since which a copy must be dead, or of the last vote
    bool wasProtected_ = false;    // in the last frame
};

}
