#pragma once

#include "engine/base/List.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Renderer.h"

#include <map>

namespace tess {

class AttachedDangerZone;
class Template;

// Where clothes hang. The inventory knows the bones.
enum class ClothesPlace {
    head,
    rhand,
    lhand,
    rshoulder,
    lshouder,
    rfoot,
    lfoot,
    spine,
    body,
    rknees,
    lknees,
    face,
    eyes,
    chest,
    lforearm,
    rforearm,
    lthigh,
    rthigh
};
EnumNames enumNames(ClothesPlace);

// On the template of a piece of clothing: what hangs where.
class DressItemsScript : public Component {
    COMPONENT(DressItemsScript, Component)

public:
    struct Piece {
        Asset<Mesh> mesh;
        ClothesPlace at = ClothesPlace::head;
        bool people = true, zombies = true;    // who wears it
        static void describe(Describe<Piece>& piece);
    };
    List<Piece> piece;
};

// Gives a figure its skin and its clothes.
class DressScript : public Component {
    COMPONENT(DressScript, Component)

public:
    Ref<Renderer> body;    // none: the one on the own object

    // "3;1;5;-1;7": skin, who wears it (`wearer`) and clothes, −1 for none.
    void DressSkin(const std::string& look);
    void ApplyDress(int character, int look, int team);    // one of a character's looks; −1: nobody's
    void Wear(int skin, int team, const std::string& clothes);    // in a menu; "3;-1;…" by place
    void SetView(bool isThirdPerson);                      // the own eyes see no clothes
    void SetHead(bool show);                               // takes off what hangs on the head

    // Poison around it, as long as there is none yet. It belongs to the avatar with this network id.
    Ref<AttachedDangerZone> zone;
    bool SetGas(const Asset<Template>& gas, float delay, bool slowMo, int killer);
    void DestroyZone();

private:
    Ref<Object> hang(const Asset<Mesh>& mesh, ClothesPlace place) const;
    std::map<ClothesPlace, Ref<Object>> worn_;
};

}
