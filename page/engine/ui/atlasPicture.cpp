// engine/ui's atlasPicture, for atlases whose pictures lighten.py has left out of a bundle.
#include "engine/ui/atlasPicture.h"

#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/graphics/Texture.h"
#include "engine/net/HttpClient.h"

#include <sstream>

namespace tess {

namespace {

// "later 1024 512 3021 files/ui/things.sprites": its size, and where it begins in that file.
class LatePicture : public Texture {
public:
    explicit LatePicture(std::istringstream words) {
        int width = 0, height = 0;
        words >> width >> height >> begin_ >> path_;
        setSize(width, height);
    }

    uint32_t onCard() const override {
        if (!picture_) fetch();
        return picture_ ? picture_->onCard() : clear()->onCard();
    }

private:
    void fetch() const {
        if (!isAsked_) transfer_ = http().get(assetFolder() + "/" + path_);
        isAsked_ = true;
        if (!transfer_ || !transfer_.finished()) return;
        const Bytes& file = transfer_.data();
        try {
            if (file.size() <= begin_) throw std::runtime_error("it has not come");
            picture_ = tess::make<Texture>(Bytes(file.begin() + static_cast<long>(begin_), file.end()));
            picture_->repeats = repeats;
        } catch (const std::exception& error) {
            logError("the picture " + path_ + " stays clear: " + error.what());
        }
        transfer_.release();
        transfer_ = {};
    }

    static const Asset<Texture>& clear() {
        static const Asset<Texture> pixel = plainTexture({0, 0, 0, 0});
        return pixel;
    }

    std::string path_;
    size_t begin_ = 0;
    mutable bool isAsked_ = false;
    mutable Transfer transfer_;
    mutable Asset<Texture> picture_;
};

}

Asset<Texture> atlasPicture(Bytes file) {
    std::istringstream words(std::string(ByteView(file).text().substr(0, 200)));
    std::string word;
    if (words >> word && word == "later") return Asset<Texture>(new LatePicture(std::move(words)));
    return make<Texture>(std::move(file));
}

}
