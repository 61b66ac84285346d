#pragma once

/// Gets changed settings to the accessory: the stream starts again from a settings packet, and the data stay.
void sendSettings();

/// The same, but a display with access points begins with a scan.
void sendSettingsAndScan(bool clearData = false);

/// Has the demo begin again with the packets of the model and the signal that are set now.
void restartFromDiscovery();
