#pragma once

#include "engine/math/Color.h"
#include "engine/ui/table/TableViewCell.h"

#include <string>
#include <vector>

namespace engine {
class Label;
class LayerColor;
} // namespace engine

namespace engine::ui {
class ImageView;
class LoadingBar;
} // namespace engine::ui

/// A row of either access-point table. It owns the elements that a row can show; which of them do, where, and
/// what they say is up to the table.
class SSIDTableViewCell : public engine::extension::TableViewCell {
public:
    static SSIDTableViewCell* create();
    bool init() override;

    /// Two pixels of the window, in points.
    static float getDividerHeight();
    static float getDividerWidth();
    /// A line that is stretched from an image to exactly this size.
    static engine::ui::ImageView* createDivider(const std::string& image, const engine::Size& size);

    /// Builds the ten elements anew; whatever a table gave the old ones is lost. A new font does that too.
    void recreateUI();
    void setFontSize(float size);
    void setFontName(std::string name);
    void hideElements();

    using Node::visit;
    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform,
               std::uint32_t parentFlags) override;

    /// One at the left edge of each column.
    void setVerticalDividers(const std::vector<float>& columnWidths);
    void setBackgroundColor(const engine::Color4B& color);
    void setContentSize(const engine::Size& size) override;

    engine::ui::ImageView* getSecurityImageView() const { return _securityImageView; }
    engine::Label* getSecurityLabel() const { return _securityLabel; }
    engine::Label* getModeLabel() const { return _modeLabel; }
    engine::Label* getSSIDLabel() const { return _ssidLabel; }
    engine::ui::LoadingBar* getRSSIBar() const { return _rssiBar; }
    engine::Label* getRSSILabel() const { return _rssiLabel; }
    engine::Label* getBSSIDLabel() const { return _bssidLabel; }
    engine::Label* getChannelLabel() const { return _channelLabel; }
    engine::Label* getFrequencyLabel() const { return _frequencyLabel; }
    engine::Label* getCountLabel() const { return _countLabel; }

    bool getIsCompact() const { return _isCompact; }
    void setIsCompact(bool compact) { _isCompact = compact; }
    bool getIsExpanded() const { return _isExpanded; }
    void setIsExpanded(bool expanded) { _isExpanded = expanded; }

private:
    SSIDTableViewCell() = default;

    template <class Element>
    Element* addElement(Element* element);
    engine::Label* addLabel(const char* text, bool shown = false);

    bool _isCompact = false;
    bool _isExpanded = false;
    float _fontSize = 10;
    std::string _fontName;

    // Children
    std::vector<engine::Node*> _verticalDividers;
    std::vector<engine::Node*> _elements;
    engine::ui::ImageView* _bottomDivider = nullptr;
    engine::LayerColor* _background = nullptr;

    // The elements by name
    engine::ui::ImageView* _securityImageView = nullptr;
    engine::Label* _securityLabel = nullptr;
    engine::Label* _modeLabel = nullptr;
    engine::Label* _ssidLabel = nullptr;
    engine::ui::LoadingBar* _rssiBar = nullptr;
    engine::Label* _rssiLabel = nullptr;
    engine::Label* _bssidLabel = nullptr;
    engine::Label* _channelLabel = nullptr;
    engine::Label* _frequencyLabel = nullptr;
    engine::Label* _countLabel = nullptr;
};
