#pragma once

#include "analyser/acquisition/StreamStart.h"

class AccessoryCommunication;
class AccessoryCommunicationDelegate;
class MainScene;

/// How menus and views call back into the running program. Main thread only.
namespace program {

/// Each is null before start-up has reached it and after shut-down has passed it.
AccessoryCommunicationDelegate* getAcquisition();
AccessoryCommunication* getLink();
MainScene* getMainScene();

// Requests for the stream; nothing happens while there is no acquisition
void restartStream(const StreamStart& start);
/// Gets changed settings to the accessory: the stream starts again from a settings packet, and the data stay.
void sendSettings();
/// The same, but a display with access points begins with a scan. What else the stream starts with is given.
void sendSettingsAndScan(StreamStart start = {});
/// Has the demo begin again with the packets of the model and the signal that are set now.
void restartFromDiscovery();

/// Has everything on show read again from the recording; nothing happens while there is no main scene.
void reloadDataProcessing();

/// Keeps the settings for the next start. Any thread that holds no lock may call this one.
void saveSettings();

} // namespace program
