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

void pauseAndRestartData(bool fromSettings, bool clearData, bool keepAccessPoints) {
    if (AccessoryCommunicationDelegate* acquisition = getAcquisition())
        acquisition->pauseAndRestartData(fromSettings, clearData, keepAccessPoints);
}

void pauseAndRestartDataWithInitialSSID(bool fromSettings, bool clearData, bool keepAccessPoints) {
    if (AccessoryCommunicationDelegate* acquisition = getAcquisition())
        acquisition->pauseAndRestartDataWithInitialSSID(fromSettings, clearData, keepAccessPoints);
}

void reloadDataProcessing() {
    if (MainScene* scene = getMainScene())
        scene->reloadDataProcessing();
}

void saveSettings() {
    AppState::DataLock lock({1, 0, 2});
    AppState::sharedInstance()->saveConfig(0);
}

} // namespace program
