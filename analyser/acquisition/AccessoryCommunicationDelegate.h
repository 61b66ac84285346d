#pragma once

#include "analyser/acquisition/StreamStart.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

class AccessoryCommunication;
class AccessoryCommunicationDelegatePimpl;
class TornquilAccessoryDevice;
struct AccessPoint;

/// The acquisition controller: decides which accessories are accepted, leads each through its connection,
/// takes in every byte, and plays recorded packets while there is none.
class AccessoryCommunicationDelegate {
public:
    enum class Stage : std::int32_t {
        SendDiscover,
        WaitDiscover,
        DiscoverReceived,
        SendChallengeResponse,
        WaitChallengeResult,
        ChallengeAccepted,
        ChallengeRejected,
        SendSettings, // the accessory is accepted from here on
        WaitSettingsAck,
        SettingsAcknowledged,
        SendStatusRequest,
        WaitStatus,
        StatusReceived,
        SendDataRequests,
        WaitFirstData,
        Streaming,
        SendDataStop,
        WaitDataStopAck,
        Stopped
    };

    /// Starts its thread, which calls reloadDisplay whenever everything on show must be read again. The
    /// thread idles while no scene runs, and must be stopped before the director ends.
    explicit AccessoryCommunicationDelegate(std::function<void()> reloadDisplay);
    ~AccessoryCommunicationDelegate();
    AccessoryCommunicationDelegate(const AccessoryCommunicationDelegate&) = delete;
    AccessoryCommunicationDelegate& operator=(const AccessoryCommunicationDelegate&) = delete;

    /// Has the link ask and tell this object, which must outlive it.
    void serve(AccessoryCommunication& link);
    /// Does nothing while the thread runs.
    void startThread();
    /// Returns when the thread has ended.
    void stopThread();

    bool isConnected();
    Stage getCommunicationStage();
    /// Of the last accessory, real or simulated, that was recognised.
    std::string getConnectedDeviceInfoString();
    static void setAppStateIsAccessoryConnected(bool connected);

    // Requests of the menus and views, which act only once the accessory was accepted
    /// SendDiscover begins the connection anew, at any time.
    void setCommunictationStage(Stage stage);
    void pauseData();
    void resumeData(const StreamStart& start);
    void pauseAndRestartData(const StreamStart& start);
    void pauseAndRestartDataWithInitialSSID(StreamStart start);
    void sendStatusRequest();

    // Callbacks of the link, on its thread
    bool shouldConnectToDevice(AccessoryCommunication* link, TornquilAccessoryDevice* device);
    void connectionSuccess(AccessoryCommunication* link, TornquilAccessoryDevice* device);
    void connectionFailed(AccessoryCommunication* link, TornquilAccessoryDevice* device, int error);
    void connectionEnded(AccessoryCommunication* link, TornquilAccessoryDevice* device, int error);
    void processDataFromConnection(AccessoryCommunication* link, TornquilAccessoryDevice* device,
                                   unsigned char* bytes, unsigned length);
    void dataSent(AccessoryCommunication* link, TornquilAccessoryDevice* device, int tag, int error);

    // Requests that only the second dual-band generation understands
    void sendSsidCapturePacket();
    void sendSsidStreamingPacket();
    void sendSsidStopPacket();
    void sendDataStopSSIDPacket();
    void sendDataStopRssiPacket();

    /// Takes ACCESS_POINT_DATA itself.
    void addAccessPointsToAppStateList(std::vector<AccessPoint*>* list);
    /// Channel utilisation and grades of the displayed band, on every 100th call or when forced. Caller holds
    /// SPECTRUM_DATA and ACCESS_POINT_DATA.
    void calculateSSIDUtilization(bool force);

private:
    std::unique_ptr<AccessoryCommunicationDelegatePimpl> _pimpl;
};
