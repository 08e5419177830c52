#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/progress/PackInfo.h"

namespace tess {

// Shows the contents of a pack, and sells it.
class PackView : public Component {
    COMPONENT(PackView, Component)

public:
    PackInfo info;    // set before it is shown
    Ref<Grid> cont;
    Asset<Template> itemTemplate, onlyTemplate;    // with an ItemDescIcon; the latter for what is alone in its pack
    Ref<Label> price;

    static std::string titleOf(const PackInfo& pack);    // what kind it is
    virtual void PackInit();
    virtual void OnButton();

protected:
    void enabled() override { PackInit(); }
};

class PackDialog : public PackView {
    COMPONENT(PackDialog, PackView)

public:
    Ref<Label> title, about;
    void PackInit() override;
    void OnButton() override;
};

// The tile of a pack on the home page. It goes once the player has all that the pack holds.
class UIPackItem : public Component {
    COMPONENT(UIPackItem, Component)

public:
    PackInfo info;
    Ref<Sprite> sprite;
    Ref<Label> title, label;

    void OnClick();
    void Validate();

protected:
    void start() override;
    void update() override;
};

}
