#pragma once

#include "analyser/state/Settings.h"
#include "engine/scene/Layer.h"

namespace engine {
class Label;
}

class ChannelGuidePopoverLayer;

class ChannelGuidePopoverLayerDelegate {
public:
    virtual void channelGuidePopoverWillClose(ChannelGuidePopoverLayer*) {}

protected:
    ~ChannelGuidePopoverLayerDelegate() = default;
};

/// The panel beside a picked channel: its name, its frequencies and a button that closes it.
class ChannelGuidePopoverLayer : public engine::Layer {
public:
    static ChannelGuidePopoverLayer* create();
    bool init() override;

    void setDelegate(ChannelGuidePopoverLayerDelegate* delegate) { _delegate = delegate; }
    /// The panel keeps its size.
    void setInfo(SpectrumSettings::ChannelGuide guide, unsigned short channel, float lowMHz, float highMHz);
    /// Tells the delegate, then leaves its parent.
    void close();

private:
    ChannelGuidePopoverLayer() = default;
    bool touchBegan(engine::Touch* touch);

    ChannelGuidePopoverLayerDelegate* _delegate = nullptr;
    // Children
    engine::Label* _title = nullptr;
    engine::Label* _range = nullptr;
    engine::Node* _closeButton = nullptr;
};
