/*
 * Makes the platform reachable as Tess::SN from its creation until its destruction, and gives the
 * default answers for services that a platform doesn't override. The describe functions tie names
 * to the members.
 */
#include "game/platform/IPlatform.h"

#include "engine/app/device.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/World.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"

namespace tess {

// The member relation goes by the name "type" here.
void FriendRecord::describe(Describe<FriendRecord>& record) {
    record.field("id", &FriendRecord::id)
        .field("uid", &FriendRecord::uid)
        .field("name", &FriendRecord::name)
        .field("type", &FriendRecord::relation);
}

void SNViral::describe(Describe<SNViral>& pages) {
    pages.field("group_url", &SNViral::group_url)
        .field("inviteImage", &SNViral::inviteImage)
        .field("mission_passed", &SNViral::mission_passed)
        .field("rank", &SNViral::rank)
        .field("weapon", &SNViral::weapon)
        .field("item", &SNViral::item)
        .field("spec", &SNViral::spec);
}

void IPlatform::describe(Describe<IPlatform>& platform) {
    platform.field("playerUID", &IPlatform::playerUID)
        .field("locale", &IPlatform::locale)
        .field("moneyIcon", &IPlatform::moneyIcon)
        .method("OnMissionDone", &IPlatform::OnMissionDone)
        .method("Logout", &IPlatform::Logout);
}

void IPlatform::created() {
    // Code such as ViralDialog::enabled tests Tess::SN for null, which covers the time before this
    // line.
    Tess::SN = *this;
    world().keep(object());
}

void IPlatform::destroyed() { Tess::release(Tess::SN, *this); }

std::string IPlatform::platformName() const {
    return fields::printEnum(static_cast<int>(platform()), enumNames(platform()));
}
std::string IPlatform::GetLocale(const std::string& key) const { return Localize::T(key); }
// The target still gets its message, with an empty array, so it needn't wait for friends that
// never come.
void IPlatform::FillFriendsRating(Object& target, Name method) { target.send(method, std::vector<Value>()); }
void IPlatform::openURL(const std::string& address) { openAddress(address); }

}
