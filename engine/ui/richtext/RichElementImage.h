/*
 * Describes a picture in a rich text by its file path, texture type, wanted size and link. It only
 * stores these values and loads nothing itself. MyXMLVisitor sets the colour and the URL after
 * creation, from the style in force around the tag.
 */
#pragma once

#include "engine/ui/Widget.h"
#include "engine/ui/richtext/RichElement.h"

#include <string>

namespace engine::ui {

/// A picture within a rich text.
class RichElementImage : public RichElement {
public:
    /// As a width or a height: that of the picture.
    static constexpr int OWN_SIZE = -1;

    static RichElementImage* create(int tag, const Color3B& color, std::uint8_t opacity,
                                    const std::string& filePath, const std::string& url,
                                    Widget::TextureResType textureType) {
        auto* element = new RichElementImage;
        return finishCreate(element, element->init(tag, color, opacity, filePath, url, textureType));
    }
    bool init(int tag, const Color3B& color, std::uint8_t opacity, const std::string& filePath,
              const std::string& url, Widget::TextureResType textureType) {
        _filePath = filePath;
        _url = url;
        _textureType = textureType;
        // Undoes earlier calls of setWidth and setHeight, so those have to come after init.
        _width = _height = OWN_SIZE;
        return RichElement::init(tag, color, opacity);
    }

    const std::string& getFilePath() const { return _filePath; }
    Widget::TextureResType getTextureType() const { return _textureType; }
    int getWidth() const { return _width; }
    // The sides are independent: 50 here with the height left at OWN_SIZE means 50 by the
    // picture's own height, whatever its proportions.
    void setWidth(int width) { _width = width; }
    int getHeight() const { return _height; }
    void setHeight(int height) { _height = height; }
    const std::string& getUrl() const { return _url; }
    void setUrl(const std::string& url) { _url = url; }

protected:
    RichElementImage() : RichElement(Type::IMAGE) {}

private:
    std::string _filePath;
    Widget::TextureResType _textureType{};
    int _width = OWN_SIZE;
    int _height = OWN_SIZE;
    std::string _url;
};

} // namespace engine::ui
