#include "game/platform/SocialNetBase.h"

#include "engine/app/device.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/graphics/Texture.h"
#include "engine/net/HttpClient.h"
#include "game/core/TessApp.h"

namespace tess {

void SocialNetBase::OpenURL(const std::string& address) { openAddress(address); }
void SocialNetBase::FillFriendsRating(Object& target, Name method) { target.send(method, std::vector<Value>()); }

Routine SocialNetBase::fetchPictures(List<Asset<FriendRecord>> friends, std::function<void()> done) {
    const std::string allowed = TessApp::isWebPlayer() ? "http" : "https://";    // browsers check addresses themselves
    for (const Asset<FriendRecord>& one : friends) {
        if (!one->avatarUrl.starts_with(allowed)) continue;
        Transfer picture = http().get(one->avatarUrl);
        co_await picture;
        try {
            if (picture.ok()) one->tx->load(picture.data());
        } catch (const std::exception& error) {
            logException("the picture " + one->avatarUrl, error);
        }
    }
    if (done) done();
}

MobileBase::MobileBase(IPlatform& owner) : SocialNetBase(owner) {
    if (auto pages = findAsset<SNViral>("SN/base")) public_url = pages->group_url;
}

}
