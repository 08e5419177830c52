#include "game/platform/SocialNetBase.h"

#include "engine/app/device.h"
#include "engine/assets/Bundle.h"

namespace tess {

void SocialNetBase::OpenURL(const std::string& address) { openAddress(address); }
void SocialNetBase::FillFriendsRating(Object& target, Name method) { target.send(method, std::vector<Value>()); }

MobileBase::MobileBase(IPlatform& owner) : SocialNetBase(owner) {
    if (auto pages = findAsset<SNViral>("SN/base")) public_url = pages->group_url;
}

}
