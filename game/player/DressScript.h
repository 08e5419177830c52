#pragma once

#include "engine/base/List.h"
#include "engine/graphics/Renderer.h"
#include "engine/scene/Template.h"

#include <map>

namespace tess {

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

// On the template of a piece of clothing: the parts that people wear and those that zombies wear, and where.
class DressItemsScript : public Component {
    COMPONENT(DressItemsScript, Component)

public:
    List<Asset<Template>> dressItemsTemplates, dressItemsZombieTemplates;
    List<ClothesPlace> transformToBind;
};

// Gives a figure its skin and its clothes.
class DressScript : public Component {
    COMPONENT(DressScript, Component)

public:
    Ref<Renderer> body;    // none: the one on the own object

    // "3;1;5;-1;7": skin, team (1 people, 0 zombies) and clothes, −1 for none.
    void DressSkin(const std::string& look);
    void SetView(bool isThirdPerson);    // the own eyes see no clothes
    void SetHead(bool show);             // takes off what hangs on the head

private:
    void wear(const Asset<Template>& part, ClothesPlace place);
    std::map<ClothesPlace, Ref<Object>> worn_;
};

}
