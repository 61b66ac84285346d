#pragma once

class AlertViewLayer;

/// Is told, once, how an alert was answered.
class AlertViewDelegate {
public:
    /// The index is AlertViewLayer::CANCEL_INDEX, or the place of the button among the other buttons.
    virtual void alertViewLayerDidDismiss(AlertViewLayer* /*alert*/, int /*index*/) {}

protected:
    ~AlertViewDelegate() = default;
};
