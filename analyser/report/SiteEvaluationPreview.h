#pragma once

#include "analyser/report/SiteInfo.h"
#include "engine/scene/Layer.h"

#include <string>

/// Shows a site report over the whole window, as it will look on paper, until it is saved or cancelled. It
/// then leaves the scene and tells the main scene so.
class SiteEvaluationPreview : public engine::Layer {
public:
    using SiteInfo = ::SiteInfo;

    static SiteEvaluationPreview* create();
    bool init() override;
    void update(float dt) override;

    void setSiteInfo(const SiteInfo& siteInfo);
    SiteInfo getSiteInfo() const { return _siteInfo; }

    /// Has the next frame call layout(), which builds everything anew for the window's size.
    void setNeedsLayout() { _needsLayout = true; }
    void layout();
    /// Draws the report into the layer, a point of the paper being so many of the screen.
    void createPage(engine::Layer* sheet, double scale);
    /// False, and no file, when anything fails.
    bool _saveToPdf(std::string path);

    bool touchBegan(engine::Touch* touch, engine::Event* event);

private:
    SiteEvaluationPreview() = default;

    /// Returns their lower edge.
    float addButtons(const engine::Rect& box, float fontSize);
    void addPageArea(const engine::Rect& box, const engine::Vec2& pageOffset);

    bool saveOrAlert();
    void save();
    void email();
    void close();

    bool _needsLayout = false;
    SiteInfo _siteInfo;
};
