#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/TextInput.h"
#include "game/ui/Rank.h"

namespace tess {

// The first page of the menu: who the player is, how far he has come, and the way into a battle.
class HomeMenu : public Component {
    COMPONENT(HomeMenu, Component)

public:
    static inline Ref<HomeMenu> homeMenu;
    Ref<TextInput> nickname;
    Ref<Label> nickName, curentGlory, version;
    Ref<Rank> rank;
    Ref<Sprite> filedTexture;    // how full the glory bar is
    Ref<Object> reward;          // a glory reward is ready

    void onQuickPlay();
    void onNicknameChange();
    void onNicknameSubmit();
    void FillSlider();
    void UpdateName(const std::string& answer);
    void CMD_ofmap(const List<std::string>& words);

    // How much of the way from the last reward to the next is done; 1 and more when there is one to take.
    static float gloryShare(int glory, int last, int next, bool trackIsDone);

protected:
    void enabled() override;
    void start() override;
    void update() override;

private:
    static constexpr float firstTurn = 33, degreesAPixel = 1.f / 6;
    Ref<Object> roomCharacter_;    // turns after the player's drag
    float newCharRotation_ = firstTurn;
    bool autosaveNickname_ = false;
};

}
