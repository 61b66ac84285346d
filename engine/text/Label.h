#pragma once

#include "engine/scene/BlendProtocol.h"
#include "engine/scene/Node.h"
#include "engine/sprites/AtlasCommand.h"
#include "engine/sprites/Visibility.h"
#include "engine/text/LabelProtocol.h"
#include "engine/text/LabelSettings.h"

#include <memory>
#include <unordered_map>
#include <vector>

namespace engine {

class DrawNode;
class EventListenerCustom;
class LabelLetter;
class Sprite;
class TextureAtlas;
struct V3F_C4B_T2F_Quad;

/// Shows a text: in letters of a TrueType font, a bitmap font or a character map, or as the system draws it.
/// Changes are laid out when the label is next drawn or measured.
class Label : public Node, public LabelProtocol, public BlendProtocol, protected LabelSettings {
public:
    using LabelSettings::LabelType;
    using LabelSettings::Overflow;

    static Label* create();
    static Label* createWithSystemFont(const std::string& text, const std::string& font, float fontSize,
                                       const Size& dimensions = Size::ZERO,
                                       TextHAlignment hAlignment = TextHAlignment::LEFT,
                                       TextVAlignment vAlignment = TextVAlignment::TOP);
    /// Null when there is no such file. A file that is no font gives an empty label.
    static Label* createWithTTF(const std::string& text, const std::string& fontFilePath, float fontSize,
                                const Size& dimensions = Size::ZERO,
                                TextHAlignment hAlignment = TextHAlignment::LEFT,
                                TextVAlignment vAlignment = TextVAlignment::TOP);
    /// These return null whenever the font can't be loaded.
    static Label* createWithTTF(const _ttfConfig& ttfConfig, const std::string& text,
                                TextHAlignment hAlignment = TextHAlignment::LEFT, int maxLineWidth = 0);
    static Label* createWithBMFont(const std::string& bmfontFilePath, const std::string& text,
                                   TextHAlignment hAlignment = TextHAlignment::LEFT, int maxLineWidth = 0,
                                   const Vec2& imageOffset = Vec2::ZERO);
    static Label* createWithCharMap(const std::string& plistFile);
    static Label* createWithCharMap(Texture2D* texture, int itemWidth, int itemHeight, int startCharMap);
    static Label* createWithCharMap(const std::string& charMapFile, int itemWidth, int itemHeight,
                                    int startCharMap);
    /// False when there is no such file. A file that is no font leaves the label empty.
    bool initWithTTF(const std::string& text, const std::string& fontFilePath, float fontSize,
                     const Size& dimensions = Size::ZERO, TextHAlignment hAlignment = TextHAlignment::LEFT,
                     TextVAlignment vAlignment = TextVAlignment::TOP);
    bool initWithTTF(const _ttfConfig& ttfConfig, const std::string& text,
                     TextHAlignment hAlignment = TextHAlignment::LEFT, int maxLineWidth = 0);
    ~Label() override;

    std::string getDescription() const override;

    /// Each malformed part of the UTF-8 text is shown as one replacement character.
    void setString(const std::string& text) override;
    const std::string& getString() const override { return _utf8Text; }
    /// The number of characters.
    int getStringLength() const { return static_cast<int>(_utf32Text.size()); }
    int getStringNumLines();

    /// @name Font
    /// When one can't be loaded, the setter returns false and the label is as good as new.
    /// @{
    LabelType getLabelType() const { return _currentLabelType; }
    /// Null for text that the system draws.
    FontAtlas* getFontAtlas() const { return _fontAtlas; }
    /// Ends a glow.
    virtual bool setTTFConfig(const _ttfConfig& ttfConfig);
    virtual const _ttfConfig& getTTFConfig() const { return _fontConfig; }
    /// The letters are as large as in the font's picture unless a size is given.
    virtual bool setBMFontFilePath(const std::string& bmfontFilePath, const Vec2& imageOffset = Vec2::ZERO,
                                   float fontSize = 0);
    const std::string& getBMFontFilePath() const { return _bmFontPath; }
    void setBMFontSize(float fontSize);
    float getBMFontSize() const { return _bmFontSize; }
    virtual bool setCharMap(const std::string& charMapFile, int itemWidth, int itemHeight, int startCharMap);
    virtual bool setCharMap(Texture2D* texture, int itemWidth, int itemHeight, int startCharMap);
    virtual bool setCharMap(const std::string& plistFile);
    virtual void setSystemFontName(const std::string& font);
    virtual const std::string& getSystemFontName() const { return _systemFont; }
    virtual void setSystemFontSize(float fontSize);
    virtual float getSystemFontSize() const { return _systemFontSize; }
    virtual void requestSystemFontRefresh() { _systemFontDirty = true; }
    /// Smaller than the size asked for when the text had to shrink.
    float getRenderingFontSize() const;
    /// @}

    /// @name Layout
    /// @{
    /// A width or height of 0 follows the text.
    void setDimensions(float width, float height);
    const Size& getDimensions() const { return _dimensions; }
    /// Where lines end in a label whose width follows the text.
    void setMaxLineWidth(float maxLineWidth);
    float getMaxLineWidth() const { return _maxLineWidth; }
    void setOverflow(Overflow overflow);
    Overflow getOverflow() const { return _overflow; }
    void enableWrap(bool enable);
    bool isWrapEnabled() const { return _wrapEnabled; }
    /// Lines may end within words. Between Chinese, Japanese and Korean characters they may end anyway.
    void setLineBreakWithoutSpace(bool breakWithoutSpace);

    void setAlignment(TextHAlignment hAlignment) { setAlignment(hAlignment, _vAlignment); }
    void setAlignment(TextHAlignment hAlignment, TextVAlignment vAlignment);
    void setHorizontalAlignment(TextHAlignment hAlignment) { setAlignment(hAlignment, _vAlignment); }
    TextHAlignment getHorizontalAlignment() const { return _hAlignment; }
    void setVerticalAlignment(TextVAlignment vAlignment) { setAlignment(_hAlignment, vAlignment); }
    TextVAlignment getVerticalAlignment() const { return _vAlignment; }

    /// Line height and kerning are not for text that the system draws.
    void setLineHeight(float height);
    float getLineHeight() const;
    void setLineSpacing(float spacing);
    float getLineSpacing() const { return _lineSpacing; }
    void setAdditionalKerning(float space);
    float getAdditionalKerning() const;

    const Size& getContentSize() const override;
    Rect getBoundingBox() const override;
    /// @}

    /// @name Colours and effects
    /// @{
    /// Of TrueType fonts and of text that the system draws.
    virtual void setTextColor(const Color4B& color);
    const Color4B& getTextColor() const { return _textColor; }

    /// Of TrueType fonts. Sizes below 1 are ignored while there is no outline.
    virtual void enableOutline(const Color4B& outlineColor, int outlineSize);
    float getOutlineSize() const { return _outlineSize; }
    /// The edges are sharp, whatever the blur radius.
    virtual void enableShadow(const Color4B& shadowColor, const Size& offset, int blurRadius);
    bool isShadowEnabled() const { return _shadowEnabled; }
    Size getShadowOffset() const { return _shadowOffset; }
    float getShadowBlurRadius() const { return 0; }
    Color4F getShadowColor() const { return Color4F(_shadowColor.value_or(_textColor)); }
    /// Of TrueType fonts.
    virtual void enableGlow(const Color4B& glowColor);
    void enableItalics();
    void enableBold();
    /// Underlined text that is struck through as well shows only that line.
    void enableUnderline();
    void enableStrikethrough();
    virtual void disableEffect() { disableEffect(LabelEffect::ALL); }
    virtual void disableEffect(LabelEffect effect);
    /// NORMAL, OUTLINE or GLOW, and the colour of the latter two.
    LabelEffect getLabelEffectType() const { return _currentEffect; }
    Color4F getEffectColor() const { return _effectColor; }

    const BlendFunc& getBlendFunc() const override { return _blendFunc; }
    void setBlendFunc(const BlendFunc& blendFunc) override;
    bool isOpacityModifyRGB() const override { return _opacityModifyRGB; }
    void setOpacityModifyRGB(bool isOpacityModifyRGB) override;
    void updateDisplayedColor(const Color3B& parentColor) override;
    void updateDisplayedOpacity(std::uint8_t parentOpacity) override;
    void setProgramState(backend::ProgramState* programState) override;
    /// @}

    /// A sprite that stands for one letter: the letter follows it until the text is laid out again. Null for
    /// letters that show nothing, and for text that the system draws.
    virtual Sprite* getLetter(int letterIndex);

    void setGlobalZOrder(float globalZOrder) override;
    void setCameraMask(unsigned short mask, bool applyChildren = true) override;
    void removeChild(Node* child, bool cleanup) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;

    using Node::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) override;
    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) override;

protected:
    Label();

    /// Brings what is drawn in step with the settings.
    virtual void updateContent();
    virtual void alignText();
    virtual void setFontAtlas(FontAtlas* atlas);
    virtual void updateShaderProgram();
    void updateColor() override;

private:
    struct BatchCommand;

    void reset();
    void updateDirtyContent();

    // Font
    bool useFont(LabelType type, FontAtlas* atlas);
    void renewFontAtlas();
    bool useFontConfig();
    void setRenderingFontSize(float fontSize);
    void restoreFontSize();

    // Letters
    void forgetQuads();
    void updateQuads();
    V3F_C4B_T2F_Quad makeQuad(const TextLayout::Letter& letter) const;
    void updateLabelLetters();
    void updateLetter(LabelLetter* letter, int letterIndex);

    // Text that the system draws
    void updateSystemFontSprites();
    Texture2D* drawSystemText(const Color4B& color) const;
    void addSystemFontSprite(Texture2D* texture, const Vec2& position);

    // Drawing
    Mat4 getShadowTransform() const;
    void drawBitmapShadow(Renderer* renderer, std::uint32_t flags);
    void updateShadowAtlas(TextureAtlas* letters);
    void drawQuads(AtlasCommand& command, Renderer* renderer, TextureAtlas* atlas, const Mat4& transform,
                   std::uint32_t flags);
    void queueCommands(Renderer* renderer, int effectType, const Mat4& transform, const Color4F& textColor,
                       const Color4F& effectColor);
    Color4B vertexColor(const Color3B& color, std::uint8_t opacity) const;
    static void setQuadColor(V3F_C4B_T2F_Quad& quad, const Color4B& color);
    void updateUnderline();

    bool _contentDirty = false;
    bool _systemFontDirty = false;

    FontAtlas* _fontAtlas = nullptr;
    EventListenerCustom* _resetAtlasListener;

    TextLayout _layout;
    std::vector<int> _quadIndices;  // of the letters, on their pages; -1 for those that show nothing
    Vector<Sprite*> _systemSprites; // the shadow and the text, as the system has drawn them
    std::unordered_map<int, LabelLetter*> _letters; // children
    DrawNode* _underlineNode = nullptr;             // a child

    std::vector<std::unique_ptr<BatchCommand>> _batchCommands; // for each page of the atlas
    AtlasCommand _quadCommand;                                 // of bitmap letters
    AtlasCommand _shadowQuadCommand;
    TextureAtlas* _shadowAtlas = nullptr; // the bitmap letters in another colour
    Mat4 _parentTransform;
    Visibility _visibility;
    TextureUniforms _textureUniforms;
    backend::UniformLocation _mvpMatrixLocation;
    backend::UniformLocation _textColorLocation;
    backend::UniformLocation _effectColorLocation;
    backend::UniformLocation _effectTypeLocation;
};

} // namespace engine
