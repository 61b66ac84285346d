#pragma once

#include "engine/ui/controls/BarImage.h"
#include "engine/ui/controls/SliceableWidget.h"

namespace engine::ui {

/// A horizontal bar that is filled to a percentage: its image is cut off there, or, sliced, stretched so far.
class LoadingBar : public SliceableWidget {
public:
    /// The edge that it fills from.
    enum class Direction { LEFT, RIGHT };

    static LoadingBar* create();
    static LoadingBar* create(const std::string& textureName, float percentage = 0);
    static LoadingBar* create(const std::string& textureName, TextureResType texType, float percentage = 0);
    static Ref* createInstance() { return create(); }

    std::string getDescription() const override { return "LoadingBar"; }

    /// An empty name changes nothing.
    void loadTexture(const std::string& texture, TextureResType texType = TextureResType::IMAGE_FILE);
    void loadTexture(SpriteFrame* spriteFrame);
    ResourceData getRenderFile() const { return _bar.getSource(); }
    void setCapInsets(const Rect& capInsets) { _bar.setCapInsets(capInsets); }
    const Rect& getCapInsets() const { return _bar.getCapInsets(); }

    /// Limited to 0 to 100.
    void setPercent(float percent);
    float getPercent() const { return _percent; }
    void setDirection(Direction direction);
    Direction getDirection() const { return _direction; }

    Node* getVirtualRenderer() override;
    Size getVirtualRendererSize() const override { return _bar.getTextureSize(); }

protected:
    LoadingBar() = default;

    void initRenderer() override;
    void setupTexture();
    void handleSpriteFlipX();
    void barRendererScaleChangedWithSize();
    void updateProgressBar();
    void onScale9Changed() override;
    void onSizeChanged() override;
    void adaptRenderers() override;
    Widget* createCloneInstance() override { return create(); }
    void copySpecialProperties(Widget* model) override;

private:
    static constexpr float FULL = 100;

    void placeRenderer();

    BarImage _bar;
    Direction _direction = Direction::LEFT;
    float _percent = FULL;
    float _totalLength = 0;
    bool _fitDirty = true;
};

} // namespace engine::ui
