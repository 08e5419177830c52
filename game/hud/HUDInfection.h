#pragma once

#include "engine/ui/ProgressBar.h"
#include "game/hud/HUDStatus.h"

namespace tess {

class HideController;

// The displays of the infection: the living of both sides, the player's panic, and banners.
class HUDInfection : public BattleListener {
    COMPONENT(HUDInfection, BattleListener)

public:
    List<Ref<HUDTeamScore>> statusTeam;    // the living: zombies, people
    Ref<Label> status;                     // the reason for waiting
    Ref<Object> hideTexture;               // the slits of a locker, over the picture
    Ref<Object> sense;                     // the button that finds people, for zombies
    Ref<Object> panic, panicTween;         // the box; what beats in it while one is found
    Ref<ProgressBar> panicTex;
    Ref<Object> boss;    // an avatar that stands alone against all others
    Ref<Label> bossName, bossHealth;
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
    static const std::string& waitsFor(const HideController& rules);

    Ref<HideController> rules_;
    int shownState_ = -1;
    float nextUpdateHud = 0, bannerUntil_ = 0;
};

// A zombie who was killed may come back once a round, for a second life that he owns.
class RespBannerZombie : public BattleListener {
    COMPONENT(RespBannerZombie, BattleListener)

public:
    Ref<Object> canResp;
    Ref<Label> countLabel;
    void onRespawnToZombie();
    void nextRound() override { notResp = false; }

protected:
    void update() override;

private:
    bool isOffered() const;
    bool notResp = false;    // it was taken in this round
};

}
