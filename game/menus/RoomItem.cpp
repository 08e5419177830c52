#include "game/menus/RoomItem.h"

#include "engine/graphics/Texture.h"
#include "engine/scene/World.h"
#include "engine/ui/Image.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/net/OnlineManager.h"
#include "game/platform/records.h"

namespace tess {

void RoomItem::describe(Describe<RoomItem>& row) {
    row.field("title", &RoomItem::title)
        .field("nnplayers", &RoomItem::nnplayers)
        .field("mode", &RoomItem::mode)
        .field("locked", &RoomItem::locked)
        .field("friendsCont", &RoomItem::friendsCont)
        .field("room", &RoomItem::room);
}

void RoomItem::start() {
    locked->setAlpha(room.needsPassword() ? 1 : 0);
    if (room.friendsIds.empty()) return;
    for (const Ref<Object>& old : friendsCont->items()) world().destroy(*old);
    for (int id : room.friendsIds) {
        auto isThere = [id](const Asset<FriendRecord>& one) { return one->id == id; };
        auto found = std::find_if(Tess::OH->friends.begin(), Tess::OH->friends.end(), isThere);
        if (found == Tess::OH->friends.end() || !(*found)->tx) continue;
        Object& avatar = copy(OnlineManager::instance()->friendTemplate, friendsCont->object());
        avatar.getBelow<Image>(true)->setTexture((*found)->tx);
    }
}

}
