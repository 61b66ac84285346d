/*
 * Defines the built-in tags as entries of a TagTable. A handler turns the attributes of its tag
 * into a pair: the style tags fill the style and leave the element null, while img and br give an
 * element and an empty style. addBuiltInTags enters them by name, with the style tags marked as
 * font elements.
 */
#include "engine/ui/richtext/RichTextTags.h"

#include "engine/base/ValueLookup.h"

namespace engine::ui {

namespace {

using Keys = RichTextKeys;
using TagResult = std::pair<ValueMap, RichElement*>;

constexpr std::uint8_t OPAQUE = 255;

struct AttributeKey {
    const char* attribute;
    const char* key;
};

/// A tag that gives a fixed style, and adds to it those of the listed attributes that it has.
TagBehavior styleTag(ValueMap fixedStyle, std::vector<AttributeKey> attributeKeys = {}) {
    return {true, [fixedStyle = std::move(fixedStyle),
                   attributeKeys = std::move(attributeKeys)](const ValueMap& attributes) {
                // The handler can run for many tags, so it fills a copy and leaves the captured
                // style as it was.
                ValueMap style = fixedStyle;
                // Values go in as text whatever the setting: a size of 20 is stored as the string
                // "20". A listed attribute that the tag lacks adds no key.
                for (const auto& [attribute, key] : attributeKeys)
                    if (const Value* value = scalarAt(attributes, attribute))
                        style[key] = value->asString();
                return TagResult(std::move(style), nullptr);
            }};
}

TagResult imageTag(const ValueMap& attributes) {
    const std::string source = stringAt(attributes, "src", "");
    // Without a source the pair has an empty style and a null element, so no picture is made.
    if (source.empty())
        return {};
    const auto type = integerAt(attributes, "type", 0) != 0 ? Widget::TextureResType::SPRITE_FRAME
                                                            : Widget::TextureResType::IMAGE_FILE;
    const auto side = [&](const char* name) {
        // A side that is missing or below OWN_SIZE becomes OWN_SIZE, which the layout takes as the
        // picture's own size.
        return std::max(integerAt(attributes, name, RichElementImage::OWN_SIZE), RichElementImage::OWN_SIZE);
    };
    RichElementImage* image = RichElementImage::create(0, Color3B::WHITE, OPAQUE, source, "", type);
    image->setWidth(side("width"));
    image->setHeight(side("height"));
    return {{}, image};
}

TagResult lineBreakTag(const ValueMap&) {
    return {{}, RichElementNewLine::create(0, Color3B::WHITE, OPAQUE)};
}

} // namespace

void addBuiltInTags(TagTable& tags) {
    const Value yes(true);
    tags["font"] = styleTag({}, {{"size", Keys::KEY_FONT_SIZE},
                                 {"color", Keys::KEY_FONT_COLOR_STRING},
                                 {"face", Keys::KEY_FONT_FACE}});
    tags["b"] = styleTag({{Keys::KEY_TEXT_BOLD, yes}});
    tags["i"] = styleTag({{Keys::KEY_TEXT_ITALIC, yes}});
    tags["del"] = styleTag({{Keys::KEY_TEXT_LINE, Value(Keys::VALUE_TEXT_LINE_DEL)}});
    // Shares KEY_TEXT_LINE with del, so a style can hold just one of the two lines.
    tags["u"] = styleTag({{Keys::KEY_TEXT_LINE, Value(Keys::VALUE_TEXT_LINE_UNDER)}});
    tags["small"] = styleTag({{Keys::KEY_FONT_SMALL, yes}});
    tags["big"] = styleTag({{Keys::KEY_FONT_BIG, yes}});
    tags["img"] = {false, imageTag};
    tags["a"] = styleTag({}, {{"href", Keys::KEY_URL}});
    tags["br"] = {false, lineBreakTag};
    // The outline, the shadow and the glow share KEY_TEXT_STYLE in the same way, but keep their
    // details under separate keys.
    tags["outline"] =
        styleTag({{Keys::KEY_TEXT_STYLE, Value(Keys::VALUE_TEXT_STYLE_OUTLINE)}},
                 {{"color", Keys::KEY_TEXT_OUTLINE_COLOR}, {"size", Keys::KEY_TEXT_OUTLINE_SIZE}});
    tags["shadow"] = styleTag({{Keys::KEY_TEXT_STYLE, Value(Keys::VALUE_TEXT_STYLE_SHADOW)}},
                              {{"color", Keys::KEY_TEXT_SHADOW_COLOR},
                               {"offsetWidth", Keys::KEY_TEXT_SHADOW_OFFSET_WIDTH},
                               {"offsetHeight", Keys::KEY_TEXT_SHADOW_OFFSET_HEIGHT},
                               {"blurRadius", Keys::KEY_TEXT_SHADOW_BLUR_RADIUS}});
    tags["glow"] = styleTag({{Keys::KEY_TEXT_STYLE, Value(Keys::VALUE_TEXT_STYLE_GLOW)}},
                            {{"color", Keys::KEY_TEXT_GLOW_COLOR}});
}

} // namespace engine::ui
