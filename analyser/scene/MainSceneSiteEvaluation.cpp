/*
 * Runs a site evaluation as a timed sequence of actions on the scene: the menus are hidden, the
 * picture is taken and the site measured, and then the report is named and its preview opened. The
 * measurement travels between the steps in _siteInfo, the state of the capture in _screenShotDone.
 * The steps share one tag, by which a new evaluation replaces a running one and a changed
 * accessory ends it. Both finishing and giving up bring the tables and menus back.
 */
#include "analyser/popovers/AlertViewLayer.h"
#include "analyser/popovers/MenuController.h"
#include "analyser/report/ReportPage.h"
#include "analyser/report/SiteEvaluationPreview.h"
#include "analyser/report/SiteMeasurement.h"
#include "analyser/scene/MainScene.h"
#include "analyser/state/AppState.h"
#include "analyser/tables/SSIDTableLayer.h"
#include "analyser/tables/SSIDUtilizationTableLayer.h"
#include "engine/actions/DelayTime.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/Sequence.h"
#include "engine/files/FileUtils.h"
#include "engine/scene/Capture.h"

#include <ctime>

using engine::CallFunc;
using engine::DelayTime;
using engine::Sequence;

namespace {

constexpr float STEP_DELAY = 1;        // seconds, as the next two
constexpr float CAPTURE_PATIENCE = 10; // a capture that met another in its frame never answers
constexpr float CAPTURE_POLL = 0.1f;
constexpr int EVALUATION_TAG = 1;

// Each action of an evaluation has to pass through here. An untagged one would survive
// stopAllActionsByTag, and giveUpSiteEvaluation would not see that an evaluation is under way.
engine::Action* asEvaluation(engine::Action* action) {
    action->setTag(EVALUATION_TAG);
    return action;
}

void showTables(std::initializer_list<engine::Node*> tables, bool shown) {
    for (engine::Node* table : tables)
        if (table)
            table->setVisible(shown);
}

} // namespace

void MainScene::performSiteEvaluationSequence() {
    // All reports keep their picture in one file, so an earlier one gives way.
    stopAllActionsByTag(EVALUATION_TAG);
    if (_siteEvaluationPreview)
        _siteEvaluationPreview->removeFromParent();
    _siteEvaluationPreview = nullptr;

    const auto hideMenus = [] { MenuController::getInstance()->hideMenuAndMenuBarTemporarily(); };
    const auto measure = [this] {
        // The tables are hidden before the capture so that they do not cover the plots in the
        // picture.
        showTables({_ssidTable, _ssidUtilizationTable}, false);
        takeScreenShot();
        AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
        _siteInfo = measureSite(*AppState::sharedInstance());
    };
    // Counted from the start, the menus are hidden at 0 s, the measurement follows at 1 s and the
    // first call of finishSiteEvaluation at 2 s.
    runAction(asEvaluation(
        Sequence::create(CallFunc::create(hideMenus), DelayTime::create(STEP_DELAY),
                         CallFunc::create(measure), DelayTime::create(STEP_DELAY),
                         CallFunc::create([this] { finishSiteEvaluation(CAPTURE_PATIENCE); }), nullptr)));
}

void MainScene::finishSiteEvaluation(float patience) {
    // takeScreenShot must have run before, as it creates the flag read here. The function queues
    // itself again every 0.1 s with that much less patience, so from 10 it polls about a hundred
    // times and then goes on without an answer.
    if (!*_screenShotDone && patience > 0) {
        const auto again = [this, patience] { finishSiteEvaluation(patience - CAPTURE_POLL); };
        runAction(asEvaluation(
            Sequence::create(DelayTime::create(CAPTURE_POLL), CallFunc::create(again), nullptr)));
        return;
    }
    createSiteEvaluationReport();
    showTables({_ssidTable, _ssidUtilizationTable}, true);
    MenuController::getInstance()->showTemporarilyHiddenMenuAndMenuBar();
}

/// Its access point was heard by an accessory that has gone.
void MainScene::giveUpSiteEvaluation() {
    // Request, open question and running sequence are the three stages that can be given up. If
    // none applies, the call ends without a notice.
    const bool wasRequested = AppState::sharedInstance()->misc.siteEvaluationRequested.exchange(false);
    const bool isUnderWay = getActionByTag(EVALUATION_TAG) != nullptr;
    if (!wasRequested && !_siteEvalConfirmAlert && !isUnderWay)
        return;
    if (_siteEvalConfirmAlert)
        _siteEvalConfirmAlert->dismiss(AlertViewLayer::CANCEL_INDEX);
    if (isUnderWay) {
        stopAllActionsByTag(EVALUATION_TAG);
        deleteScreenShot();
        showTables({_ssidTable, _ssidUtilizationTable}, true);
        MenuController::getInstance()->showTemporarilyHiddenMenuAndMenuBar();
    }
    AlertViewLayer::showNotice("ACCOUNT_MENU_SSID_ABSENT_ALERT_TITLE", "ACCOUNT_MENU_SSID_ABSENT_ALERT_MSG");
}

void MainScene::takeScreenShot() {
    deleteScreenShot(); // should this one fail, the picture of another place must not stand in for it
    // A fresh flag for each capture: a late answer to an earlier one sets the old flag, which its
    // callback keeps alive. It is set after a failure too, so it means answered, not succeeded.
    _screenShotDone = std::make_shared<bool>(false);
    engine::utils::captureScreen([done = _screenShotDone](bool, const std::string&) { *done = true; },
                                 page::getScreenshotPath());
}

void MainScene::deleteScreenShot() {
    engine::FileUtils* files = engine::FileUtils::getInstance();
    if (files->isFileExist(page::getScreenshotPath()))
        files->removeFile(page::getScreenshotPath());
}

void MainScene::createSiteEvaluationReport() {
    const std::time_t now = std::time(nullptr);
    std::tm time{};
    // localtime_r writes to the caller's own buffer, whereas localtime may share one between
    // threads.
    localtime_r(&now, &time);
    const std::string folder = AppState::getWritablePath();
    {
        AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
        nameSiteReport(_siteInfo, *AppState::sharedInstance(), time, folder);
    }
    _showSiteEvaluationPreview();
}

void MainScene::_showSiteEvaluationPreview() {
    if (_siteEvaluationPreview)
        _siteEvaluationPreview->removeFromParent();
    _siteEvaluationPreview = SiteEvaluationPreview::create();
    if (!_siteEvaluationPreview)
        return;
    _siteEvaluationPreview->setSiteInfo(_siteInfo);
    addChild(_siteEvaluationPreview, ORDER_PREVIEW);
}

void MainScene::siteEvalPreviewDidExit(SiteEvaluationPreview* preview) {
    // A replaced preview may report its exit late; without this test it would delete the picture
    // of its successor.
    if (preview != _siteEvaluationPreview)
        return;
    _siteEvaluationPreview = nullptr;
    deleteScreenShot();
}
