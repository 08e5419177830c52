#include "game/platform/IPlatform.h"

#include "engine/app/device.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"

namespace tess {

void FriendRecord::describe(Describe<FriendRecord>& record) {
    record.field("id", &FriendRecord::id)
        .field("uid", &FriendRecord::uid)
        .field("name", &FriendRecord::name)
        .field("type", &FriendRecord::relation);
}

void IPlatform::describe(Describe<IPlatform>& platform) {
    platform.field("playerUID", &IPlatform::playerUID)
        .field("locale", &IPlatform::locale)
        .field("moneyIcon", &IPlatform::moneyIcon)
        .method("Logout", &IPlatform::Logout);
}

void IPlatform::created() {
    Tess::SN = *this;
    world().keep(object());
}

void IPlatform::destroyed() { Tess::release(Tess::SN, *this); }

std::string IPlatform::platformName() const {
    switch (platform()) {
    case platformType::mobile: return "mobile";
    case platformType::web: return "web";
    case platformType::desktopStore: return "desktopStore";
    case platformType::editor: return "editor";
    }
    return {};
}

void IPlatform::FillFriendsRating(Object& target, Name method) { target.send(method, std::vector<Value>()); }
void IPlatform::openURL(const std::string& address) { openAddress(address); }

}
