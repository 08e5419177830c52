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
    PackInfo info;    // set before the view is shown
    Ref<Grid> cont;
    Asset<Template> itemTemplate, onlyTemplate;    // have an ItemDescIcon; the latter is for a single thing
    Ref<Label> price;

    static std::string titleOf(const PackInfo& pack);    // for a look, with the character who wears it
    virtual void PackInit();
    void OnButton();    // buys the pack, and closes the dialog that shows it

protected:
    void enabled() override { PackInit(); }
};

class PackDialog : public PackView {
    COMPONENT(PackDialog, PackView)

public:
    Ref<Label> title, about;
    void PackInit() override;
};

// The tile of a pack on the home page. It disappears when the player owns everything in the pack.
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

private:
    Name picture() const;
};

}
