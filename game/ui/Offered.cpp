#include "game/ui/Offered.h"

#include "game/core/Tess.h"
#include "game/platform/IPlatform.h"

namespace tess {

void Offered::describe(Describe<Offered>& offered) {
    offered.field("coins", &Offered::coins).field("packs", &Offered::packs).field("videos", &Offered::videos);
}

void Offered::created() {
    const IPlatform* platform = Tess::SN.get();
    if (platform &&
        ((coins && !platform->sellsCoins()) || (packs && !platform->sellsPacks()) || (videos && !platform->showsVideos())))
        object().setActive(false);
}

}
