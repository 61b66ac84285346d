#pragma once

class AccessoryCommunication;
class AccessoryCommunicationDelegate;
class MainScene;

/// How menus and views call back into the running program. Main thread only.
namespace program {

/// Each is null before start-up has reached it and after shut-down has passed it.
AccessoryCommunicationDelegate* getAcquisition();
AccessoryCommunication* getLink();
MainScene* getMainScene();

/// The acquisition's requests of the same names; nothing happens while there is none.
void pauseAndRestartData(bool fromSettings, bool clearData, bool keepAccessPoints);
void pauseAndRestartDataWithInitialSSID(bool fromSettings, bool clearData, bool keepAccessPoints);

/// Has everything on show read again from the recording; nothing happens while there is no main scene.
void reloadDataProcessing();

/// Keeps the settings for the next start. Any thread that holds no data mutex may call this one.
void saveSettings();

} // namespace program
