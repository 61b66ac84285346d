/*
 * Passes requests from menus and views on to the application delegate's acquisition, to the
 * running scene or to the settings. The objects are looked up anew at each call and nothing is
 * kept here, so a request that comes too early or too late finds null and does nothing.
 */
#include "analyser/Program.h"

#include "analyser/AppDelegate.h"
#include "analyser/acquisition/AccessoryCommunicationDelegate.h"
#include "analyser/scene/MainScene.h"
#include "analyser/state/AppState.h"

namespace program {

AccessoryCommunicationDelegate* getAcquisition() {
    const AppDelegate* application = AppDelegate::getInstance();
    return application ? application->getAccessoryCommunicationDelegate() : nullptr;
}

AccessoryCommunication* getLink() {
    const AppDelegate* application = AppDelegate::getInstance();
    return application ? application->getAccessoryCommunication() : nullptr;
}

MainScene* getMainScene() {
    return MainScene::getRunning();
}

void restartStream(const StreamStart& start) {
    if (AccessoryCommunicationDelegate* acquisition = getAcquisition())
        acquisition->pauseAndRestartData(start);
}

void sendSettings() {
    restartStream({.fromSettings = true});
}

// Overrides two fields of the given start and leaves the others as the caller set them. The scan
// comes first in each display mode but the waterfall.
void sendSettingsAndScan(StreamStart start) {
    const SpectrumSettings& settings = AppState::sharedInstance()->spectrumSettings;
    start.fromSettings = true;
    start.scanFirst = settings.displayMode != SpectrumSettings::MODE_WATERFALL;
    restartStream(start);
}

void restartFromDiscovery() {
    if (AccessoryCommunicationDelegate* acquisition = getAcquisition())
        acquisition->setCommunictationStage(AccessoryCommunicationDelegate::Stage::SendDiscover);
}

void reloadDataProcessing() {
    if (MainScene* scene = getMainScene())
        scene->reloadDataProcessing();
}

void saveSettings() {
    AppState::DataLock lock;
    AppState::sharedInstance()->saveConfig(0);
}

} // namespace program
