#pragma once

#include <string>

namespace engine::ui {

class EditBox;

/// Hears what the user does in an edit box. The box does not hold it.
class EditBoxDelegate {
public:
    enum class EditBoxEndAction {
        UNKNOWN, // such as a click elsewhere
        TAB_TO_NEXT,
        TAB_TO_PREVIOUS,
        RETURN,
    };

    virtual ~EditBoxDelegate() = default;

    virtual void editBoxEditingDidBegin(EditBox*) {}
    virtual void editBoxTextChanged(EditBox*, const std::string& /*text*/) {}
    /// Called at every end of editing, whatever ended it, after editBoxEditingDidEndWithAction.
    virtual void editBoxReturn(EditBox* editBox) = 0;
    virtual void editBoxEditingDidEndWithAction(EditBox*, EditBoxEndAction) {}
};

} // namespace engine::ui
