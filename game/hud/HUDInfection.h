#pragma once

#include "engine/ui/ProgressBar.h"
#include "game/hud/HUDStatus.h"

namespace tess {

class HideController;

// The displays of the infection: numbers of living players, the player's panic, and banners.
class HUDInfection : public BattleListener {
    COMPONENT(HUDInfection, BattleListener)

public:
    List<Ref<HUDTeamScore>> statusTeam;    // numbers of living zombies and humans
    Ref<Label> status;                     // the reason why the player waits
    Ref<Object> hideTexture;               // the door slits of a locker, in front of the scene
    Ref<Object> sense;                     // a zombie's button to find humans
    Ref<Object> panic, panicTween;         // the box with the panic line; the part that beats while a zombie is near
    Ref<ProgressBar> panicTex;
    Ref<Object> boss;    // the event of the round, and the avatar that stands alone against all others
    Ref<tess::Sprite> eventIcon;
    Ref<Label> eventText, bossName, bossHealth;
    Ref<Object> banner;
    Ref<tess::Sprite> bannerGround;
    Ref<Label> bannerText;

    void battleBegan() override { object().setActive(false); }
    void avatarEntered() override;

protected:
    void update() override;

private:
    void showState();
    void showBanner(const std::string& text, Name look, float seconds);
    void showPanic(const PlayerScript& avatar);
    void showBoss();
    static std::string orderOf(const HideController& rules);

    Ref<HideController> rules_;
    int shownState_ = -1;
    float nextUpdateHud = 0, bannerUntil_ = 0;
};

// Offers a killed zombie a second life, once a round, if the player owns one.
class RespBannerZombie : public Component {
    COMPONENT(RespBannerZombie, Component)

public:
    Ref<Object> canResp;
    Ref<Label> countLabel;
    void onRespawnToZombie();

protected:
    void update() override;

private:
    bool isOffered() const;
    bool notResp = false;    // the offer was already used in this round
};

}
