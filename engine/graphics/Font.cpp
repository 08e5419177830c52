#include "engine/graphics/Font.h"

namespace tess {

namespace {

bool isBold(FontStyle style) {
    return style == FontStyle::bold || style == FontStyle::boldItalic;
}

} // namespace

void Font::describe(Describe<Font>&) {}

Font::Font(Bytes regular, Bytes bold) : regular_(std::make_unique<FontFace>(std::move(regular))) {
    if (!bold.empty()) bold_ = std::make_unique<FontFace>(std::move(bold));
}

const FontFace& Font::face(FontStyle style) const {
    if (!regular_) throw std::logic_error("font " + path() + " has no letters");
    return isBold(style) && bold_ ? *bold_ : *regular_;
}

} // namespace tess
