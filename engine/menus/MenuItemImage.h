#pragma once

#include "engine/menus/MenuItemSprite.h"

namespace engine {

class SpriteFrame;

/// A sprite item made from picture files. An empty name, or a file that cannot be loaded, gives no image.
class MenuItemImage : public MenuItemSprite {
public:
    static MenuItemImage* create();
    static MenuItemImage* create(const std::string& normal, const std::string& selected,
                                 const MenuCallback& callback = nullptr);
    static MenuItemImage* create(const std::string& normal, const std::string& selected,
                                 const std::string& disabled, const MenuCallback& callback = nullptr);
    bool init() override;
    bool initWithNormalImage(const std::string& normal, const std::string& selected,
                             const std::string& disabled, const MenuCallback& callback);

    void setNormalSpriteFrame(SpriteFrame* frame);
    void setSelectedSpriteFrame(SpriteFrame* frame);
    void setDisabledSpriteFrame(SpriteFrame* frame);

protected:
    MenuItemImage() = default;
};

} // namespace engine
