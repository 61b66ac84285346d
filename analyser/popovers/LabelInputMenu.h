#pragma once

#include "analyser/popovers/DelegatePointer.h"
#include "analyser/popovers/LabelInputMenuDelegate.h"
#include "analyser/popovers/MenuLayer.h"
#include "engine/ui/editing/EditBoxDelegate.h"

#include <string>

/// A popover that asks for one line of text. However it leaves the screen, its delegate gets the text.
class LabelInputMenu : public MenuLayer, public engine::ui::EditBoxDelegate {
public:
    static LabelInputMenu* create();
    bool init() override;

    /// Pushes a text input that hangs from the top of the window, with the texts of two localisation keys.
    static LabelInputMenu* showFromTop(LabelInputMenuDelegate* delegate, const std::string& text,
                                       const std::string& titleKey, const std::string& placeholderKey);

    /// A delegate that is an engine object is held until the input is closed, and then forgotten.
    void setDelegate(LabelInputMenuDelegate* delegate) { _delegate = delegate; }
    LabelInputMenuDelegate* getDelegate() const { return _delegate; }

    std::string getString() const;
    void setString(const std::string& text);
    std::string getTitleString() const;
    void setTitleString(const std::string& text);
    std::string getPlaceHolderString() const;
    void setPlaceHolderString(const std::string& text);

    float getRecommendedWidth(ScreenType screenType) override;
    void updateLayoutChildren(engine::ui::Layout* row) override;
    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform,
               std::uint32_t parentFlags) override;
    void onExit() override;
    void cleanup() override;

    /// Return ends the editing, not the popover. What hides that for a moment interrupts it.
    void editBoxReturn(engine::ui::EditBox*) override;

protected:
    LabelInputMenu() = default;

private:
    engine::ui::Layout* _inputLayout = nullptr;
    engine::ui::Text* _titleText = nullptr;
    engine::ui::EditBox* _editBox = nullptr;
    bool _isToTakeKeys = true; // as soon as it shows
    DelegatePointer<LabelInputMenuDelegate> _delegate{this};
};
