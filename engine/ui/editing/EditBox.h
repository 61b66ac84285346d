#pragma once

#include "engine/events/IMEDelegate.h"
#include "engine/ui/Widget.h"
#include "engine/ui/controls/StateImages.h"
#include "engine/ui/editing/EditBoxDelegate.h"
#include "engine/window/TextAlignment.h"

#include <memory>
#include <string>

namespace engine::ui {

class EditBoxImpl;

/// A box to type text into. At rest it shows its text, or a placeholder, on a stretched image; a click opens
/// a text field of the platform over it.
class EditBox : public Widget, public IMEDelegate {
public:
    /// ANY takes several lines, all others one.
    enum class InputMode { ANY, EMAIL_ADDRESS, NUMERIC, PHONE_NUMBER, URL, DECIMAL, SINGLE_LINE };
    /// PASSWORD masks the text; the others are hints for an on-screen keyboard.
    enum class InputFlag {
        PASSWORD,
        SENSITIVE,
        INITIAL_CAPS_WORD,
        INITIAL_CAPS_SENTENCE,
        INITIAL_CAPS_ALL_CHARACTERS,
        LOWERCASE_ALL_CHARACTERS,
    };
    /// What an on-screen keyboard writes on its return key.
    enum class KeyboardReturnType : int { DEFAULT };

    /// An empty name leaves that look without an image.
    static EditBox* create(const Size& size, const std::string& normalImage, TextureResType texType);
    static EditBox* create(const Size& size, const std::string& normalImage, const std::string& pressedImage,
                           const std::string& disabledImage, TextureResType texType);
    /// Loads the images that the sprites were made from. Only the first must be given.
    static EditBox* create(const Size& size, Scale9Sprite* normal, Scale9Sprite* pressed,
                           Scale9Sprite* disabled);
    bool initWithSizeAndTexture(const Size& size, const std::string& normalImage,
                                const std::string& pressedImage, const std::string& disabledImage,
                                TextureResType texType);
    bool initWithSizeAndBackgroundSprite(const Size& size, Scale9Sprite* normal,
                                         Scale9Sprite* pressed = nullptr, Scale9Sprite* disabled = nullptr);
    bool initWithSizeAndBackgroundSprite(const Size& size, const std::string& normalImage,
                                         TextureResType texType);
    ~EditBox() override;

    std::string getDescription() const override { return "EditBox"; }

    /// @name Background
    /// @{
    void loadTextures(const std::string& normal, const std::string& pressed, const std::string& disabled,
                      TextureResType texType);
    void loadTextureNormal(const std::string& file, TextureResType texType);
    void loadTexturePressed(const std::string& file, TextureResType texType) {
        loadTexture(StateImages::PRESSED, file, texType);
    }
    void loadTextureDisabled(const std::string& file, TextureResType texType) {
        loadTexture(StateImages::DISABLED, file, texType);
    }
    void loadTextureNormal(SpriteFrame* frame) { loadTexture(StateImages::NORMAL, frame); }
    void loadTexturePressed(SpriteFrame* frame) { loadTexture(StateImages::PRESSED, frame); }
    void loadTextureDisabled(SpriteFrame* frame) { loadTexture(StateImages::DISABLED, frame); }

    void setCapInsets(const Rect& capInsets);
    void setCapInsetsNormalRenderer(const Rect& capInsets) {
        _images.setCapInsets(StateImages::NORMAL, capInsets);
    }
    void setCapInsetsPressedRenderer(const Rect& capInsets) {
        _images.setCapInsets(StateImages::PRESSED, capInsets);
    }
    void setCapInsetsDisabledRenderer(const Rect& capInsets) {
        _images.setCapInsets(StateImages::DISABLED, capInsets);
    }
    const Rect& getCapInsetsNormalRenderer() const { return _images.getCapInsets(StateImages::NORMAL); }
    const Rect& getCapInsetsPressedRenderer() const { return _images.getCapInsets(StateImages::PRESSED); }
    const Rect& getCapInsetsDisabledRenderer() const { return _images.getCapInsets(StateImages::DISABLED); }
    /// @}

    void setDelegate(EditBoxDelegate* delegate) { _delegate = delegate; }
    EditBoxDelegate* getDelegate() const { return _delegate; }
    /// Begins the editing, as a click does.
    void openKeyboard() const;

    /// @name Text
    /// Texts are UTF-8; null is ignored. What a getter returns lasts until the next change.
    /// @{
    void setText(const char* text);
    const char* getText() const;
    /// A font is a family or a font file.
    void setFont(const char* name, int size);
    void setFontName(const char* name);
    const char* getFontName() const;
    void setFontSize(int size);
    int getFontSize() const;
    void setFontColor(const Color4B& color);
    void setFontColor(const Color3B& color) { setFontColor(Color4B(color)); }
    const Color4B& getFontColor() const;
    void setTextHorizontalAlignment(TextHAlignment alignment);
    TextHAlignment getTextHorizontalAlignment() const;

    void setPlaceHolder(const char* text);
    const char* getPlaceHolder() const;
    void setPlaceholderFont(const char* name, int size);
    void setPlaceholderFontName(const char* name);
    const char* getPlaceholderFontName() const;
    void setPlaceholderFontSize(int size);
    int getPlaceholderFontSize() const;
    void setPlaceholderFontColor(const Color4B& color);
    void setPlaceholderFontColor(const Color3B& color) { setPlaceholderFontColor(Color4B(color)); }
    const Color4B& getPlaceholderFontColor() const;
    /// @}

    /// @name Input
    /// @{
    void setInputMode(InputMode mode);
    InputMode getInputMode() const;
    /// The longest text that the user can make, in UTF-16 units; negative for no limit.
    void setMaxLength(int maxLength);
    int getMaxLength() const;
    void setInputFlag(InputFlag flag);
    InputFlag getInputFlag() const;
    void setReturnType(KeyboardReturnType type);
    KeyboardReturnType getReturnType() const;
    /// @}

    /// 0 is no handler.
    void registerScriptEditBoxHandler(int handler);
    void unregisterScriptEditBoxHandler();
    int getScriptEditBoxHandler() const { return _scriptEditBoxHandler; }

    using Widget::setPosition;
    void setPosition(const Vec2& position) override;
    void setAnchorPoint(const Vec2& anchorPoint) override;
    void setContentSize(const Size& size) override;
    void setVisible(bool visible) override;
    using Widget::draw;
    void draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) override;
    bool onTouchBegan(Touch* touch, Event* event) override;
    void onEnter() override;
    void onExit() override;
    void updatePosition(float dt);

    void keyboardWillShow(IMEKeyboardNotificationInfo& info) override;
    void keyboardWillHide(IMEKeyboardNotificationInfo& info) override;

protected:
    EditBox();

    void initRenderer() override;
    void adaptRenderers() override { _images.fit(_contentSize); }
    void onPressStateChangedToNormal() override { _images.showNormal(); }
    void onPressStateChangedToPressed() override { _images.showPressed(); }
    void onPressStateChangedToDisabled() override { _images.showDisabled(); }
    void releaseUpEvent() override;

private:
    template <class LoadImages>
    bool initWithImages(const Size& size, LoadImages loadImages);
    void loadTexture(StateImages::State state, const std::string& file, TextureResType texType);
    void loadTexture(StateImages::State state, SpriteFrame* frame);

    StateImages _images;
    std::unique_ptr<EditBoxImpl> _editBoxImpl; // null while the widget itself is initialised
    EditBoxDelegate* _delegate = nullptr;
    float _adjustHeight = 0; // of the box that an on-screen keyboard would cover
    int _scriptEditBoxHandler = 0;
};

} // namespace engine::ui
