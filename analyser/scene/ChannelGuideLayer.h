#pragma once

#include "analyser/scene/ChannelGuidePopoverLayer.h"
#include "analyser/state/Settings.h"
#include "analyser/views/plot/ClippedLayer.h"
#include "engine/base/Held.h"

#include <array>
#include <optional>
#include <vector>

namespace engine {
class DrawNode;
class Sprite;
namespace ui {
class Button;
}
} // namespace engine

/// The numbered channels across the top of the plot. A picked channel dims the rest of the band, and an
/// accessory that can sweep a section of the band is limited to it.
class ChannelGuideLayer : public ClippedLayer, public ChannelGuidePopoverLayerDelegate {
public:
    using Guide = SpectrumSettings::ChannelGuide;

    static ChannelGuideLayer* create();
    bool init() override;

    void onExit() override;
    using ClippedLayer::visit;
    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform,
               std::uint32_t parentFlags) override;

    /// That of the displayed band.
    static Guide getChannelGuide();
    /// The band of a guide in kHz; 0 and 0 for none. Either pointer may be null.
    static void getFrequencyRange(Guide guide, float* low, float* high);
    static std::vector<unsigned short> getChannelsFromChannelGuide(Guide guide);
    static int getNumRowsForChannelGuide(Guide guide);
    /// How far the buttons on show reach down from the upper edge of the plot.
    static float getButtonsHeight();
    static void getChannelFrequencyBoundary(Guide guide, unsigned short channel, float* low, float* high);

    /// Returns how many there are.
    std::size_t showChannelButtons();
    void showChannelPopover();
    void hideChannelPopover();

    void channelGuidePopoverWillClose(ChannelGuidePopoverLayer*) override { _selectedChannel.reset(); }

    bool touchBegan(engine::Touch* touch, engine::Event* event);
    void touchMoved(engine::Touch* touch, engine::Event* event);
    void touchEnded(engine::Touch* touch, engine::Event* event);
    void touchCancelled(engine::Touch* touch, engine::Event* event);
    bool expandShrinkSpriteTouchBegan(engine::Touch* touch, engine::Event* event);
    void expandShrinkSpriteTouchEnded(engine::Touch* touch, engine::Event* event);

private:
    /// What the picture depends on.
    struct PreviousState {
        bool operator==(const PreviousState&) const = default;

        std::array<Guide, 3> guides;
        bool expanded;
        std::optional<unsigned short> selectedChannel;
        bool canZoom; // of an accessory, which must hear of a channel that is picked already
    };

    ChannelGuideLayer() = default;

    engine::Rect getClipRect() const override;
    void refresh();
    void updateIcon(bool expanded);
    engine::ui::Button* getButton(std::size_t index);
    void handOverZoom(bool picked) const;

    void listen();

    std::optional<PreviousState> _previous; // none before the first picture
    bool _forceRefresh = false;
    bool _touchActive = false;
    std::optional<unsigned short> _selectedChannel;
    engine::Held<ChannelGuidePopoverLayer> _popover; // leaves by itself when it is closed

    // Children
    engine::Sprite* _icon = nullptr;
    engine::DrawNode* _dimming = nullptr;
    std::vector<engine::ui::Button*> _buttons;
};
