#include "engine/ui/controls/Slider.h"

namespace engine::ui {

// The bar and its filling

void Slider::loadBarTexture(const std::string& file, TextureResType texType) {
    _bar.load(file, texType);
    adoptAsCustomSize(_bar.getTextureSize());
    setupBar();
}

void Slider::loadBarTexture(SpriteFrame* spriteFrame) {
    _bar.load(spriteFrame);
    setupBar();
}

void Slider::setupBar() {
    updateChildrenDisplayedRGBA();
    updateContentSizeWithTextureSize(_bar.getTextureSize());
    _fitDirty = true;
}

void Slider::loadProgressBarTexture(const std::string& file, TextureResType texType) {
    _progress.load(file, texType);
    setupProgressBar();
}

void Slider::loadProgressBarTexture(SpriteFrame* spriteFrame) {
    _progress.load(spriteFrame);
    setupProgressBar();
}

void Slider::setupProgressBar() {
    updateChildrenDisplayedRGBA();
    _progress.getRenderer()->setAnchorPoint({0, 0.5f});
    _fitDirty = true;
}

void Slider::setCapInsets(const Rect& capInsets) {
    setCapInsetsBarRenderer(capInsets);
    setCapInsetProgressBarRenderer(capInsets);
}

void Slider::onScale9Changed() {
    _bar.setSliced(isScale9Enabled());
    _progress.setSliced(isScale9Enabled());
    _fitDirty = true;
}

// The ball

void Slider::loadSlidBallTextures(const std::string& normal, const std::string& pressed,
                                  const std::string& disabled, TextureResType texType) {
    loadSlidBallTextureNormal(normal, texType);
    loadSlidBallTexturePressed(pressed, texType);
    loadSlidBallTextureDisabled(disabled, texType);
}

void Slider::loadSlidBallTextureNormal(const std::string& file, TextureResType texType) {
    loadBall(StateImages::NORMAL, file, texType);
}

void Slider::loadSlidBallTexturePressed(const std::string& file, TextureResType texType) {
    loadBall(StateImages::PRESSED, file, texType);
}

void Slider::loadSlidBallTextureDisabled(const std::string& file, TextureResType texType) {
    loadBall(StateImages::DISABLED, file, texType);
}

void Slider::loadSlidBallTextureNormal(SpriteFrame* spriteFrame) {
    loadBall(StateImages::NORMAL, spriteFrame);
}

void Slider::loadSlidBallTexturePressed(SpriteFrame* spriteFrame) {
    loadBall(StateImages::PRESSED, spriteFrame);
}

void Slider::loadSlidBallTextureDisabled(SpriteFrame* spriteFrame) {
    loadBall(StateImages::DISABLED, spriteFrame);
}

void Slider::loadBall(StateImages::State state, const std::string& file, TextureResType texType) {
    _ballImages.load(state, file, texType);
    if (!_ballImages.isLoaded(state))
        _ballImages.getRenderer(state)->init(); // empty
    updateChildrenDisplayedRGBA();
}

void Slider::loadBall(StateImages::State state, SpriteFrame* spriteFrame) {
    if (!spriteFrame)
        return;
    _ballImages.getRenderer(state)->setSpriteFrame(spriteFrame);
    updateChildrenDisplayedRGBA();
}

} // namespace engine::ui
