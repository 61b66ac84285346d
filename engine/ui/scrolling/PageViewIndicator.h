#pragma once

#include "engine/ui/scrolling/ScrollView.h"

namespace engine {
class Sprite;
}

namespace engine::ui {

/// A line of dots, one for each page, centred on this node. A highlight takes the place of the current one.
class PageViewIndicator : public ProtectedNode {
public:
    static PageViewIndicator* create();
    bool init() override;
    ~PageViewIndicator() override;

    /// Left to right when horizontal, otherwise from the top down.
    void setDirection(ScrollView::Direction direction);
    void reset(std::int64_t numberOfPages);
    void clear() { reset(0); }
    /// Does nothing for a page that has no dot.
    void indicate(std::int64_t index);

    /// Between the unscaled dots.
    void setSpaceBetweenIndexNodes(float space);
    float getSpaceBetweenIndexNodes() const { return _space; }
    void setSelectedIndexColor(const Color3B& color);
    const Color3B& getSelectedIndexColor() const;
    void setSelectedIndexOpacity(std::uint8_t opacity);
    std::uint8_t getSelectedIndexOpacity() const;
    void setIndexNodesColor(const Color3B& color);
    const Color3B& getIndexNodesColor() const { return _dotColor; }
    void setIndexNodesOpacity(std::uint8_t opacity);
    std::uint8_t getIndexNodesOpacity() const { return _dotOpacity; }
    /// These two reach the highlight too.
    void setIndexNodesScale(float scale);
    float getIndexNodesScale() const { return _dotScale; }
    void setIndexNodesTexture(const std::string& name,
                              Widget::TextureResType type = Widget::TextureResType::IMAGE_FILE);

protected:
    PageViewIndicator();

private:
    void increaseNumberOfPages();
    void decreaseNumberOfPages();
    void uncoverDot();
    void applyTexture(Sprite* dot) const;
    void rearrange();

    ScrollView::Direction _direction = ScrollView::Direction::HORIZONTAL;
    Vector<Sprite*> _dots;
    Sprite* _highlight = nullptr;
    Sprite* _coveredDot = nullptr;
    float _space = 23;
    float _dotScale = 1;
    Color3B _dotColor = Color3B::WHITE;
    std::uint8_t _dotOpacity = 76;
    std::optional<std::string> _textureName; // none for the built-in disc
    Widget::TextureResType _textureType = Widget::TextureResType::IMAGE_FILE;
};

} // namespace engine::ui
