#pragma once

#include "analyser/popovers/AlertViewDelegate.h"
#include "analyser/popovers/PickerViewDataSource.h"
#include "analyser/popovers/PickerViewDelegate.h"
#include "analyser/views/accesspoints/AccessPointDisplay.h"
#include "analyser/views/plot/ClippedLayer.h"
#include "engine/base/Held.h"
#include "engine/base/Vector.h"

#include <string>
#include <vector>

namespace engine {
class DrawNode;
class Label;
} // namespace engine

/// The access points over the spectrum of their band: each an outline as wide as its channel and as high as
/// its level, with its name on top. A tap chooses the one to measure. A crowd shows its strongest alone.
class SSIDLayer : public ClippedLayer,
                  public PickerViewDataSource,
                  public PickerViewDelegate,
                  public AlertViewDelegate {
public:
    using AccessPointDisplay = ::AccessPointDisplay;

    static SSIDLayer* create();
    bool init() override;
    ~SSIDLayer() override;

    void setShouldRender2_4GHz(bool shouldRender) { _shouldRender2_4GHz = shouldRender; }
    bool getShouldRender2_4GHz() const { return _shouldRender2_4GHz; }
    void setShouldRender5GHz(bool shouldRender) { _shouldRender5GHz = shouldRender; }
    bool getShouldRender5GHz() const { return _shouldRender5GHz; }

    /// Closes the alert or picker that the layer has opened, without a choice.
    void onExit() override;
    void update(float dt) override;
    using ClippedLayer::visit;
    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform,
               std::uint32_t parentFlags) override;
    void clearDrawings();

    bool touchBegan(engine::Touch* touch, engine::Event* event);
    void touchMoved(engine::Touch*, engine::Event*) {}
    void touchEnded(engine::Touch*, engine::Event*) {}
    void touchCancelled(engine::Touch*, engine::Event*) {}

    // The picker lists a heading and the access points that were tapped
    unsigned getNumberOfColumns() override { return 1; }
    unsigned getNumberOfRowsPerColumn(unsigned column) override;
    std::string getStringForElement(unsigned column, unsigned row) override;
    void pickerViewWillExit(PickerViewMenu* picker) override;

    void alertViewLayerDidDismiss(AlertViewLayer* alert, int index) override;

protected:
    SSIDLayer();

private:
    /// Moves the outlines on and returns the colour of each.
    std::vector<engine::Color4B> animateOutlines();
    void drawOutline(const AccessPointDisplay& outline, const engine::Color4B& color);
    /// False when the label cannot be made.
    bool placeLabel(std::int64_t labelIndex, std::size_t outlineIndex, const engine::Color4B& color);

    void removeLabelsFrom(std::int64_t index);

    std::vector<AccessPointDisplay> findOutlinesAt(const engine::Vec2& point) const;
    void askForConfirmation(const AccessPointDisplay& outline);
    void openPicker();
    void closeAlertAndPicker();

    bool _shouldRender2_4GHz = true;
    bool _shouldRender5GHz = true;
    float _deltaTime = 0;
    engine::DrawNode* _drawNode = nullptr;
    engine::Vector<engine::Label*> _ssidLabels; // each tagged with the index of its outline
    std::vector<AccessPointDisplay> _accessPointDisplays;
    std::vector<AccessPointDisplay> _touchedAccessPointDisplays;
    engine::Held<AlertViewLayer> _alert; // while they are open, since they point to this layer
    engine::Held<PickerViewMenu> _picker;
};
