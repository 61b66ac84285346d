/*
 * Offers the menus three ways to start the incoming data again after a change. Two go through the
 * program's restart functions, and the third sets the acquisition back to its discovery stage.
 */
#include "analyser/menus/rows/Restart.h"

#include "analyser/Program.h"
#include "analyser/acquisition/AccessoryCommunicationDelegate.h"
#include "analyser/state/AppState.h"

void sendSettings() {
    program::pauseAndRestartData(true, false, false);
}

void sendSettingsAndScan(bool clearData) {
    // The waterfall restarts without the initial scan; clearData is passed on either way.
    if (AppState::sharedInstance()->spectrumSettings.displayMode == SpectrumSettings::MODE_WATERFALL)
        program::pauseAndRestartData(true, clearData, false);
    else
        program::pauseAndRestartDataWithInitialSSID(true, clearData, false);
}

void restartFromDiscovery() {
    // Does nothing while there is no acquisition.
    if (AccessoryCommunicationDelegate* acquisition = program::getAcquisition())
        acquisition->setCommunictationStage(AccessoryCommunicationDelegate::Stage::SendDiscover);
}
