#pragma once

#include "engine/menus/MenuItem.h"

namespace engine {

/// An item that shows one of three nodes: at rest, pressed or disabled. The normal one gives the item its
/// size and stands in for the others where they are null.
class MenuItemSprite : public MenuItem {
public:
    static MenuItemSprite* create(Node* normal, Node* selected, Node* disabled,
                                  const MenuCallback& callback = nullptr);
    static MenuItemSprite* create(Node* normal, Node* selected, const MenuCallback& callback);
    bool initWithNormalSprite(Node* normal, Node* selected, Node* disabled, const MenuCallback& callback);

    void setNormalImage(Node* image);
    Node* getNormalImage() const { return _normalImage; }
    /// These two change nothing when they are given the normal image.
    void setSelectedImage(Node* image) { replaceImage(_selectedImage, image); }
    void setDisabledImage(Node* image) { replaceImage(_disabledImage, image); }
    Node* getSelectedImage() const { return _selectedImage; }
    Node* getDisabledImage() const { return _disabledImage; }

    void selected() override;
    void unselected() override;
    void setEnabled(bool enabled) override;

protected:
    MenuItemSprite() = default;

    virtual void updateImagesVisibility();

    Node* _normalImage = nullptr;
    Node* _selectedImage = nullptr;
    Node* _disabledImage = nullptr;

private:
    /// False when nothing was changed.
    bool replaceImage(Node*& slot, Node* image);
    void showOnly(const Node* shown);
};

} // namespace engine
