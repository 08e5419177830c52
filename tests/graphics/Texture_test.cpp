#include "engine/graphics/Texture.h"

#include <gtest/gtest.h>

namespace tess {

TEST(Texture, PicturesKeepTheirBytesAndBeginWithTheBottomRow) {
    Picture picture(2, 2);
    picture.pixels = {1, 2, 3, 0, 250, 251, 252, 1, 9, 8, 7, 255, 128, 127, 126, 77};
    Bytes file = encodePng(picture);
    EXPECT_EQ(decodePicture(file).pixels, picture.pixels);
    EXPECT_EQ(picture.at(0, 1), (Color32{9, 8, 7, 255}));

    Texture texture(file);
    EXPECT_EQ(texture.height(), 2);
    EXPECT_EQ(texture.picture().pixels, picture.pixels);
    EXPECT_THROW(texture.load({1, 2, 3}), std::runtime_error);
    EXPECT_EQ(texture.picture().pixels, picture.pixels);
}

}
