#pragma once

#include "engine/sprites/Sprite.h"

namespace engine::ui {

/// A picture that stretches to any size while its borders keep theirs. Cap insets are the part that
/// stretches, in points from the upper left corner of the untrimmed picture; a zero rectangle means the
/// middle third.
class Scale9Sprite : public Sprite {
public:
    enum class State { NORMAL, GRAY };
    enum class RenderingType { SIMPLE, SLICE };

    /// Null when the picture cannot be loaded. A zero rect means the whole picture.
    static Scale9Sprite* create();
    static Scale9Sprite* create(const std::string& file);
    static Scale9Sprite* create(const Rect& capInsets, const std::string& file);
    static Scale9Sprite* create(const std::string& file, const Rect& rect,
                                const Rect& capInsets = Rect::ZERO);
    static Scale9Sprite* createWithSpriteFrame(SpriteFrame* spriteFrame, const Rect& capInsets = Rect::ZERO);
    static Scale9Sprite* createWithSpriteFrameName(const std::string& name);
    static Scale9Sprite* createWithSpriteFrameName(const std::string& name, const Rect& capInsets);
    Scale9Sprite* resizableSpriteWithCapInsets(const Rect& capInsets) const;

    /// These may be called again to show another picture; one that fails leaves the picture before.
    bool init() override;
    virtual bool initWithFile(const std::string& file, const Rect& rect, const Rect& capInsets);
    virtual bool initWithFile(const Rect& capInsets, const std::string& file);
    using Sprite::initWithSpriteFrame;
    virtual bool initWithSpriteFrame(SpriteFrame* spriteFrame, const Rect& capInsets);
    virtual bool initWithSpriteFrameName(const std::string& name, const Rect& capInsets);
    /// Shows a part of the sprite's texture. Everything is in points.
    virtual bool init(const Sprite* sprite, const Rect& rect, const Rect& capInsets);
    virtual bool init(const Sprite* sprite, const Rect& rect, bool rotated, const Rect& capInsets);
    virtual bool init(const Sprite* sprite, const Rect& rect, bool rotated, const Vec2& offset,
                      const Size& originalSize, const Rect& capInsets);
    /// These keep the cap insets that are in force.
    bool initWithFile(const std::string& file) override;
    bool initWithFile(const std::string& file, const Rect& rect) override;
    bool initWithSpriteFrameName(const std::string& name) override;

    virtual bool updateWithSprite(const Sprite* sprite, const Rect& rect, bool rotated,
                                  const Rect& capInsets);
    virtual bool updateWithSprite(const Sprite* sprite, const Rect& rect, bool rotated, const Vec2& offset,
                                  const Size& originalSize, const Rect& capInsets);
    using Sprite::setSpriteFrame;
    virtual void setSpriteFrame(SpriteFrame* spriteFrame, const Rect& capInsets);
    using Sprite::setTexture;
    void setTexture(Texture2D* texture) override;

    void setCapInsets(const Rect& capInsets);
    Rect getCapInsets() const;
    /// The widths of the borders.
    void setInsetLeft(float inset);
    float getInsetLeft() const { return _insetLeft; }
    void setInsetTop(float inset);
    float getInsetTop() const { return _insetTop; }
    void setInsetRight(float inset);
    float getInsetRight() const { return _insetRight; }
    void setInsetBottom(float inset);
    float getInsetBottom() const { return _insetBottom; }
    void updateCapInset();

    void setPreferredSize(const Size& size) { setContentSize(size); }
    const Size& getPreferredSize() const { return getContentSize(); }
    /// Of the picture, before it was trimmed.
    const Size& getOriginalSize() const { return _originalContentSize; }

    /// SIMPLE stretches the picture as a whole.
    void setRenderingType(RenderingType type);
    RenderingType getRenderingType() const { return _renderingType; }
    /// Without it the picture does not stretch at all.
    void setScale9Enabled(bool enabled);
    bool isScale9Enabled() const { return _renderingType == RenderingType::SLICE; }

    /// Holds for pictures loaded later too.
    void setState(State state);
    State getState() const { return _state; }

    Sprite* getSprite() { return this; }
    /// The picture stays.
    void resetRender() {}
    void copyTo(Scale9Sprite* copy) const;

protected:
    Scale9Sprite() = default;

private:
    bool finishInit(bool loaded, const Rect& capInsets);
    void setupSlice9(Texture2D* texture, const Rect& capInsets);
    bool canChangeRendering(const char* operation) const;
    void applyState();

    bool _isNinePatch = false; // the texture brought its own insets
    float _insetLeft = 0;
    float _insetRight = 0;
    float _insetTop = 0;
    float _insetBottom = 0;
    State _state = State::NORMAL;
    RenderingType _renderingType = RenderingType::SLICE;
};

} // namespace engine::ui
