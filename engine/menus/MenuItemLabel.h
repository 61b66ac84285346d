#pragma once

#include "engine/menus/MenuItem.h"

namespace engine {

/// An item that shows a text node, larger while it is pressed and grey while it is disabled.
class MenuItemLabel : public MenuItem {
public:
    static MenuItemLabel* create(Node* label, const MenuCallback& callback = nullptr);
    bool initWithLabel(Node* label, const MenuCallback& callback);

    /// The item takes the size of the label.
    void setLabel(Node* label);
    Node* getLabel() const { return _label; }
    /// The label must be a LabelProtocol.
    void setString(const std::string& text);
    const std::string& getString() const;

    void setDisabledColor(const Color3B& color) { _disabledColor = color; }
    const Color3B& getDisabledColor() const { return _disabledColor; }

    void activate() override;
    void selected() override;
    void unselected() override;
    void setEnabled(bool enabled) override;

protected:
    MenuItemLabel() = default;

    Color3B _savedColor = Color3B::WHITE; // to return to when enabled again
    float _restScale = 1;
    Color3B _disabledColor;
    Node* _label = nullptr;

private:
    void zoomTo(float scale);
};

} // namespace engine
