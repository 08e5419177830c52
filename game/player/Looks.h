#pragma once

#include "engine/scene/Template.h"

namespace tess {

class DressScript;
class PlayerScript;
class Renderer;

// The looks of an avatar for all players: skin, clothes, name plate, rank, outline, and its corpse.
class Looks : public Component {
    COMPONENT(Looks, Component)

public:
    Ref<Renderer> skin;
    Ref<Object> bones;            // colliders that hits meet
    Ref<Object> textGO;           // name plate
    Ref<Renderer> rankPlane;      // badge of the rank, on the name plate
    Asset<Template> ragdoll;      // template of the corpse
    std::string playerClothes;    // ids by place: "5;-1;7"
    int person = 0;               // account number; decides the colours of the standard skin

    void PlayerDressSkin(int skin, const std::string& clothes, bool always);
    void dressAgain();    // after a change of team; nothing before the avatar was dressed for the first time
    bool isDressed() const { return isDressed_; }
    std::string dress() const;    // for DressScript::DressSkin
    int wearer() const;

    void SetView(bool isThirdPerson);
    void BecomeDead();    // hides the figure
    void leaveCorpse(const PlayerScript* killer, bool headshot);
    void removeCorpse();
    void keepOutOfView(Vector3 eyes);    // shrinks the head of the corpse while the camera is in it

    void ShowName(bool show);    // of a copy; team mates see the name plate always
    void showNameAndRank();
    void showOutline();    // by the boss flags

protected:
    void created() override;
    void lateUpdate() override;
    void destroyed() override { removeCorpse(); }

private:
    void onAssetsLoaded(int pack);

    Ref<PlayerScript> avatar_;
    Ref<DressScript> dressScript_;
    Ref<Object> corpse_, corpseHead_;    // no head after a headshot
    bool isDressed_ = false;
};

}
