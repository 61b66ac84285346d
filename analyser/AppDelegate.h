#pragma once

#include "engine/window/Application.h"

#include <atomic>
#include <memory>
#include <thread>

class AccessoryCommunication;
class AccessoryCommunicationDelegate;
class RecordingKeeper;
class ScreenLog;
class MainScene;

/// The program: starts everything in order, owns what is not a view, and ends it in order.
class AppDelegate : public engine::Application {
public:
    AppDelegate();
    ~AppDelegate() override;

    /// Null in a program that is not the analyser.
    static AppDelegate* getInstance() { return s_instance; }

    /// Null until start-up has reached them; the link is gone before the last scene is.
    AccessoryCommunication* getAccessoryCommunication() const { return _communication.get(); }
    AccessoryCommunicationDelegate* getAccessoryCommunicationDelegate() const { return _acquisition.get(); }

protected:
    void initGLContextAttrs() override;
    bool applicationDidFinishLaunching() override;
    void applicationDidEnterBackground() override;
    void applicationWillEnterForeground() override;
    void applicationWillTerminate() override;

    /// The link to the accessories on the USB.
    virtual std::unique_ptr<AccessoryCommunication> createLink();

private:
    void startAcquisition();

    // The thread that rebuilds the display from the recording; stopping waits for its end
    void startDataProcessing();
    void stopDataProcessing();
    void processData();

    static AppDelegate* s_instance;

    MainScene* _scene = nullptr; // held until the threads that use it have ended
    std::unique_ptr<ScreenLog> _screenLog;
    std::unique_ptr<RecordingKeeper> _recordingKeeper;
    std::unique_ptr<AccessoryCommunication> _communication;
    std::unique_ptr<AccessoryCommunicationDelegate> _acquisition;
    std::thread _dataProcessing;
    std::atomic<bool> _stopDataProcessing = false;
};
