#pragma once

class LabelInputMenu;

/// Is told when a text input leaves the screen. The text comes as it was typed: checking it is the delegate's
/// work.
class LabelInputMenuDelegate {
public:
    virtual void labelInputMenuWillExit(LabelInputMenu* /*input*/) {}

protected:
    ~LabelInputMenuDelegate() = default;
};
