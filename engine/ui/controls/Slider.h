#pragma once

#include "engine/ui/controls/BarImage.h"
#include "engine/ui/controls/SliceableWidget.h"
#include "engine/ui/controls/StateImages.h"

namespace engine::ui {

/// A ball that is dragged along a bar, which fills up to it. Its value runs from 0 to a maximum.
class Slider : public SliceableWidget {
public:
    enum class EventType { PERCENT_CHANGED, BALL_PRESSED, BALL_RELEASED, BALL_CANCELLED };
    using EventCallback = std::function<void(Ref* sender, EventType)>;

    static Slider* create();
    static Slider* create(const std::string& barImage, const std::string& ballImage,
                          TextureResType texType = TextureResType::IMAGE_FILE);
    static Ref* createInstance() { return create(); }

    std::string getDescription() const override { return "Slider"; }

    /// @name Value
    /// @{
    /// Limited to 0 to the maximum. A change is reported like one made by hand.
    void setPercent(int percent);
    int getPercent() const { return _percent; }
    /// Above 0. Leaves the value as it is.
    void setMaxPercent(int percent) { _maxPercent = percent; }
    int getMaxPercent() const { return _maxPercent; }
    /// Replaces the callback before.
    void addEventListener(const EventCallback& callback) { _eventCallback = callback; }
    /// @}

    /// @name Bar and its filling
    /// @{
    void loadBarTexture(const std::string& file, TextureResType texType = TextureResType::IMAGE_FILE);
    void loadBarTexture(SpriteFrame* spriteFrame);
    void loadProgressBarTexture(const std::string& file, TextureResType texType = TextureResType::IMAGE_FILE);
    void loadProgressBarTexture(SpriteFrame* spriteFrame);
    ResourceData getBackFile() const { return _bar.getSource(); }
    ResourceData getProgressBarFile() const { return _progress.getSource(); }

    void setCapInsets(const Rect& capInsets);
    void setCapInsetsBarRenderer(const Rect& capInsets) { _bar.setCapInsets(capInsets); }
    void setCapInsetProgressBarRenderer(const Rect& capInsets) { _progress.setCapInsets(capInsets); }
    const Rect& getCapInsetsBarRenderer() const { return _bar.getCapInsets(); }
    const Rect& getCapInsetsProgressBarRenderer() const { return _progress.getCapInsets(); }
    /// @}

    /// @name Ball
    /// @{
    void loadSlidBallTextures(const std::string& normal, const std::string& pressed,
                              const std::string& disabled,
                              TextureResType texType = TextureResType::IMAGE_FILE);
    void loadSlidBallTextureNormal(const std::string& file,
                                   TextureResType texType = TextureResType::IMAGE_FILE);
    void loadSlidBallTexturePressed(const std::string& file,
                                    TextureResType texType = TextureResType::IMAGE_FILE);
    void loadSlidBallTextureDisabled(const std::string& file,
                                     TextureResType texType = TextureResType::IMAGE_FILE);
    /// These only exchange the picture: a state that had no image is still not shown.
    void loadSlidBallTextureNormal(SpriteFrame* spriteFrame);
    void loadSlidBallTexturePressed(SpriteFrame* spriteFrame);
    void loadSlidBallTextureDisabled(SpriteFrame* spriteFrame);
    ResourceData getBallNormalFile() const { return _ballImages.getSource(StateImages::NORMAL); }
    ResourceData getBallPressedFile() const { return _ballImages.getSource(StateImages::PRESSED); }
    ResourceData getBallDisabledFile() const { return _ballImages.getSource(StateImages::DISABLED); }

    Node* getSlidBallRenderer() const { return _ball; }
    Sprite* getSlidBallNormalRenderer() const { return _ballImages.getRenderer(StateImages::NORMAL); }
    Sprite* getSlidBallPressedRenderer() const { return _ballImages.getRenderer(StateImages::PRESSED); }
    Sprite* getSlidBallDisabledRenderer() const { return _ballImages.getRenderer(StateImages::DISABLED); }

    /// By how much a ball without a pressed image grows while it is pressed: 0.1 is a tenth.
    void setZoomScale(float scale) { _zoomScale = scale; }
    float getZoomScale() const { return _zoomScale; }
    /// @}

    /// The ball and the bar count; hitPoint is left alone.
    bool hitTest(const Vec2& point, const Camera* camera, Vec3* hitPoint) const override;
    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;

    Node* getVirtualRenderer() override { return _bar.getRenderer(); }
    Size getVirtualRendererSize() const override { return _bar.getRenderer()->getContentSize(); }

protected:
    Slider();

    void initRenderer() override;
    void onScale9Changed() override;
    void onSizeChanged() override;
    void adaptRenderers() override;
    void barRendererScaleChangedWithSize();
    void progressBarRendererScaleChangedWithSize();
    void updateVisualSlider();

    float getPercentWithBallPos(const Vec2& position) const;
    void percentChangedEvent(EventType event);

    void onPressStateChangedToNormal() override;
    void onPressStateChangedToPressed() override;
    void onPressStateChangedToDisabled() override;

    Widget* createCloneInstance() override { return create(); }
    void copySpecialProperties(Widget* model) override;

private:
    void setupBar();
    void setupProgressBar();
    void loadBall(StateImages::State state, const std::string& file, TextureResType texType);
    void loadBall(StateImages::State state, SpriteFrame* spriteFrame);
    void moveBallTo(const Vec2& position);

    BarImage _bar;
    BarImage _progress;
    Node* _ball = nullptr; // the parent of its images
    StateImages _ballImages;
    float _barLength = 0; // at the last fit
    int _percent = 0;
    int _maxPercent = 100;
    float _zoomScale = 0.1f;
    EventCallback _eventCallback;
    bool _fitDirty = true;
};

} // namespace engine::ui
