/*
 * Fills the background of an edit box with one image for each state, drawn as sliced sprites. The
 * loaders for files end in loadTexture, which hands the image to the shared set of state images
 * and then renews the displayed colours.
 */
#include "engine/ui/editing/EditBox.h"

namespace engine::ui {

void EditBox::initRenderer() {
    _images.createRenderers(*this, Scale9Sprite::RenderingType::SLICE);
}

void EditBox::loadTextures(const std::string& normal, const std::string& pressed, const std::string& disabled,
                           TextureResType texType) {
    loadTextureNormal(normal, texType);
    loadTexturePressed(pressed, texType);
    loadTextureDisabled(disabled, texType);
}

void EditBox::loadTexture(StateImages::State state, const std::string& file, TextureResType texType) {
    _images.load(state, file, texType);
    // The new image would otherwise lack the box's current colour and opacity.
    updateChildrenDisplayedRGBA();
}

void EditBox::loadTexture(StateImages::State state, SpriteFrame* frame) {
    _images.load(state, frame);
    updateChildrenDisplayedRGBA();
}

void EditBox::loadTextureNormal(const std::string& file, TextureResType texType) {
    loadTexture(StateImages::NORMAL, file, texType);
    // The normal image alone gives the box its size.
    adoptAsCustomSize(_images.getTextureSize(StateImages::NORMAL));
}

void EditBox::setCapInsets(const Rect& capInsets) {
    for (const StateImages::State state : StateImages::STATES)
        _images.setCapInsets(state, capInsets);
}

} // namespace engine::ui
