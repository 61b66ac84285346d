#pragma once

#include "engine/base/Value.h"
#include "engine/ui/Widget.h"
#include "engine/ui/richtext/RichElementCustomNode.h"
#include "engine/ui/richtext/RichElementImage.h"
#include "engine/ui/richtext/RichElementNewLine.h"
#include "engine/ui/richtext/RichElementText.h"
#include "engine/ui/richtext/RichTextKeys.h"

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace engine {
class Label;
class Sprite;
} // namespace engine

namespace engine::ui {

/// Shows runs of text, pictures and other nodes in rows. At first a row ends only where an element says so;
/// after ignoreContentAdaptWithSize(false) the rows wrap at the width that the widget was given. They are
/// laid out at the next visit, so that the size is known only then.
class RichText : public Widget, public RichTextKeys {
public:
    enum class WrapMode { WRAP_PER_WORD, WRAP_PER_CHAR };
    enum class HorizontalAlignment { LEFT, CENTER, RIGHT };

    using OpenUrlHandler = std::function<void(const std::string& url)>;
    /// Turns the attributes of a tag into a style for what it encloses, and into an element or null.
    using TagHandler = std::function<std::pair<ValueMap, RichElement*>(const ValueMap& attributes)>;

    static RichText* create();
    /// From text with the tags font, b, i, u, del, small, big, a, outline, shadow, glow, img and br. Null
    /// when it is malformed.
    static RichText* createWithXML(const std::string& xml, const ValueMap& defaults = {},
                                   const OpenUrlHandler& handleOpenUrl = nullptr);
    bool initWithXML(const std::string& xml, const ValueMap& defaults, const OpenUrlHandler& handleOpenUrl);

    /// Teaches all rich texts another tag. The style of a font element holds until its end tag.
    static void setTagDescription(const std::string& tag, bool isFontElement, TagHandler handler);
    static void removeTagDescription(const std::string& tag);

    std::string getDescription() const override { return "RichText"; }

    void pushBackElement(RichElement* element);
    void insertElement(RichElement* element, int index);
    void removeElement(int index);
    void removeElement(RichElement* element);
    const Vector<RichElement*>& getElements() const { return _elements; }

    /// @name Layout
    /// @{
    void ignoreContentAdaptWithSize(bool ignore) override;
    void setWrapMode(WrapMode mode);
    WrapMode getWrapMode() const;
    void setHorizontalAlignment(HorizontalAlignment alignment);
    HorizontalAlignment getHorizontalAlignment() const;
    /// Between wrapped rows. Like a new width, it waits for another reason to lay them out.
    void setVerticalSpace(float space);
    /// Lays out the rows now, if anything calls for it.
    void formatText();
    /// @}

    /// @name Defaults for marked-up text
    /// @{
    /// Takes the keys that it knows.
    void setDefaults(const ValueMap& defaults);
    /// Empty: each default has its own getter.
    ValueMap getDefaults() const { return {}; }

    void setFontColor(const std::string& color);
    std::string getFontColor() const;
    Color3B getFontColor3B() const;
    void setFontSize(float size);
    float getFontSize() const;
    void setFontFace(const std::string& face);
    std::string getFontFace() const;

    void setAnchorFontColor(const std::string& color);
    std::string getAnchorFontColor() const;
    Color3B getAnchorFontColor3B() const;
    void setAnchorTextBold(bool enable);
    bool isAnchorTextBoldEnabled() const;
    void setAnchorTextItalic(bool enable);
    bool isAnchorTextItalicEnabled() const;

    /// A link has one of the two lines at most.
    void setAnchorTextUnderline(bool enable);
    bool isAnchorTextUnderlineEnabled() const;
    void setAnchorTextDel(bool enable);
    bool isAnchorTextDelEnabled() const;

    /// And one of the three effects at most.
    void setAnchorTextOutline(bool enable, const Color3B& color, int size);
    bool isAnchorTextOutlineEnabled() const;
    Color3B getAnchorTextOutlineColor3B() const;
    int getAnchorTextOutlineSize() const;
    void setAnchorTextShadow(bool enable, const Color3B& color, const Size& offset, int blurRadius);
    bool isAnchorTextShadowEnabled() const;
    Color3B getAnchorTextShadowColor3B() const;
    Size getAnchorTextShadowOffset() const;
    int getAnchorTextShadowBlurRadius() const;
    void setAnchorTextGlow(bool enable, const Color3B& color);
    bool isAnchorTextGlowEnabled() const;
    Color3B getAnchorTextGlowColor3B() const;
    /// @}

    /// From "#rgb", "#rrggbb" or "#rrggbbaa". Any other length is white.
    static Color3B color3BWithString(const std::string& color);
    static std::string stringWithColor3B(const Color3B& color);
    static std::string stringWithColor4B(const Color4B& color);

    /// Without a handler, links are opened by the system.
    void setOpenUrlHandler(const OpenUrlHandler& handleOpenUrl) { _handleOpenUrl = handleOpenUrl; }
    void openUrl(const std::string& url);

protected:
    RichText();

    void adaptRenderers() override { formatText(); }

private:
    struct Row {
        Vector<Node*> renderers;
        float emptyHeight = 0; ///< the font size of the text that began it, if one did
    };

    static ValueMap initialDefaults();
    void setLayoutDefault(const char* key, int value);
    void switchChoice(const char* key, const char* choice, const char* none, bool enable);
    bool isChosen(const char* key, const char* choice) const;
    Color3B colorAt(const char* key) const;

    Label* createLabel(const RichElementText& element, const std::string& text);
    void makeLink(Node* renderer, const std::string& url);

    void addNewLine(float emptyHeight = 0);
    void pushToContainer(Node* renderer);
    void addUnwrapped(const RichElement& element);
    Sprite* createUnwrappedImage(const RichElementImage& element);
    void addWrapped(const RichElement& element);
    void handleTextRenderer(const RichElementText& element);
    /// False when its label cannot be made.
    bool wrapLine(const RichElementText& element, std::string line);
    void handleImageRenderer(const RichElementImage& element);
    void handleCustomRenderer(Node* renderer);

    void formatRenderers();
    void placeUnwrappedRows();
    void placeWrappedRows();
    /// Returns its width.
    float placeRow(const Row& row, float y);
    void doHorizontalAlignment(const Row& row, float rowWidth);
    /// Returns by how much the width has changed.
    static float stripTrailingWhitespace(const Row& row);

    bool _formatPending = true;
    Vector<RichElement*> _elements;
    ValueMap _defaults;
    OpenUrlHandler _handleOpenUrl;

    // While the rows are laid out
    std::vector<Row> _rows;
    float _remainingWidth = 0; // of the last row
};

} // namespace engine::ui
