#pragma once

#include "analyser/popovers/AlertViewDelegate.h"
#include "analyser/recording/MainSceneDataHelper.h"
#include "analyser/report/SiteInfo.h"
#include "analyser/scene/DisplayClock.h"
#include "analyser/scene/SupportedBand.h"
#include "engine/base/Held.h"
#include "engine/scene/Scene.h"

#include <cstdint>
#include <memory>

class AcquirePopover;
class AlertViewLayer;
class ConnectionPopoverLayer;
class PlotStack;
class ReadoutStrip;
class SSIDTableLayer;
class SSIDUtilizationTableLayer;
class ScalingPopoverLayer;
class SiteEvaluationPreview;
struct AccessoryInfo;

/// The one scene of the program: puts the views of the present mode on show, and on every frame makes visible
/// what the other threads have written into the state.
class MainScene : public engine::Scene, public AlertViewDelegate {
public:
    static MainScene* create();
    ~MainScene() override;

    /// The one that has entered and not yet left, if any.
    static MainScene* getRunning() { return s_running; }

    void onEnter() override;
    void onExit() override;
    using Scene::visit;
    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform,
               std::uint32_t parentFlags) override;
    void update(float dt) override;

    /// Builds the measurement views anew.
    void layoutView();

    /// One pass of the loader; on the data-processing thread alone.
    void processData() { _dataHelper.processData(); }
    /// The next pass reads the whole display window again. Any thread, as the next.
    void reloadDataProcessing() { _dataHelper.shouldReloadData(); }
    bool getReloadDataProcessing() const { return _dataHelper.getShouldReloadData(); }
    void stopDataProcessing() { _dataHelper.stop(); }

    // The two tables, of which one is shown at a time. All but the getters take ACCESS_POINT_DATA themselves
    void showSSIDTable();
    void removeSSIDTable();
    bool getSSIDTableShown() const { return _ssidTable != nullptr; }
    void reloadSSIDTable(bool sort);
    void showSSIDUtilizationTable();
    void removeSSIDUtilizationTable();
    bool getSSIDUtilizationTableShown() const { return _ssidUtilizationTable != nullptr; }
    void reloadSSIDUtilizationTable(bool sort);

    // Popovers
    ScalingPopoverLayer* getScalingPopover() const { return _scalingPopover; }
    void showConnectionPopover(bool animated);
    void hideConnectionPopover(bool animated);
    /// With a countdown when the seconds are above 0.
    void showSSIDAcquirePopover(float seconds);
    void hideSSIDAcquirePopover();
    bool getSSIDAcquirePopoverShown() const { return _acquirePopover != nullptr; }

    // Readouts
    void updateLabelContent();
    /// They fade in with the fraction by which the bar is slid out.
    void positionlabels(float hidden);

    // Site evaluation
    /// Hides the menus, takes a picture, measures, and opens the report's preview some two seconds later.
    void performSiteEvaluationSequence();
    void takeScreenShot();
    void deleteScreenShot();
    void createSiteEvaluationReport();
    void siteEvalPreviewDidExit(SiteEvaluationPreview* preview);

    void alertViewLayerDidDismiss(AlertViewLayer* alert, int index) override;

private:
    /// Local z orders; the views have 0, the bar and what it opens have their own.
    enum Order {
        ORDER_ACQUIRE_POPOVER = 59,
        ORDER_READOUTS = 60,
        ORDER_TABLE = 60,
        ORDER_BADGE = 65,
        ORDER_PREVIEW = 98,
        ORDER_CONNECTION_POPOVER = 99,
        ORDER_SCALING_POPOVER = 100
    };

    MainScene();

    engine::Node* addBadge(const std::string& image);
    void followWindowSize();
    void rebuildMenuBar();
    void fadeConnectionPopover(bool in, bool animated);

    // Steps of a frame
    void updateMenuBar();
    void updateBadges();
    void updateConnectionPopover();
    void updateTables(float dt);

    // Alerts
    void checkSSIDPowerError();
    void checkHardwareSeen(std::int64_t now);
    void checkBattery(const AccessoryInfo& accessory);
    void checkSiteEvaluationRequest();

    void finishSiteEvaluation(float patience);
    void giveUpSiteEvaluation();
    void _showSiteEvaluationPreview();

    static inline MainScene* s_running = nullptr;

    MainSceneDataHelper _dataHelper;
    DisplayClock _clock;
    SupportedBand _band;
    const std::unique_ptr<PlotStack> _plots;
    float _tableRefreshTimer = 0.0f; // seconds since the access points were aged
    bool _hardwareSeen = false;
    std::int64_t _sceneStartTime = 0;

    SiteInfo _siteInfo;
    std::shared_ptr<bool> _screenShotDone; // set by the capture, which can outlive the scene

    engine::Held<ConnectionPopoverLayer> _connectionPopover; // a child only while it shows
    bool _connectionPopoverShown = false;
    bool _connectionPopoverFading = false;
    engine::Held<SiteEvaluationPreview> _siteEvaluationPreview; // leaves the scene before it says so

    // Children; null while there is none
    ReadoutStrip* _readouts = nullptr;
    engine::Node* _demoBadge = nullptr;
    engine::Node* _replayBadge = nullptr;
    ScalingPopoverLayer* _scalingPopover = nullptr;
    AcquirePopover* _acquirePopover = nullptr;
    SSIDTableLayer* _ssidTable = nullptr;
    SSIDUtilizationTableLayer* _ssidUtilizationTable = nullptr;
    AlertViewLayer* _ssidPowerErrorAlert = nullptr;
    AlertViewLayer* _siteEvalConfirmAlert = nullptr;
    AlertViewLayer* _batteryAlert = nullptr;
    AlertViewLayer* _batteryDetectedAlert = nullptr;
    AlertViewLayer* _buyHardwareAlert = nullptr;
};
