#pragma once

#include <chrono>
#include <cstdint>
#include <string>

namespace engine {

enum class LanguageType : std::int32_t;

/// The running program. It derives from this class, makes one object of it and returns what run() returns.
class Application {
public:
    static Application* getInstance();

    /// Starts the program and draws its frames until its window closes or a signal asks it to end. 0, or 1
    /// when it could not start.
    int run();

    /// Seconds from one frame to the next, kept in whole milliseconds.
    void setAnimationInterval(float interval);

    LanguageType getCurrentLanguage() const;
    std::string getVersion() const;

    /// Opens an http, https or mailto address in the user's own programs; false when the system refuses.
    bool openURL(const std::string& url);
    /// Opens a draft with one attachment. The desktop offers no way to do that: always false.
    bool sendEmail(const std::string& recipient, const std::string& subject, const std::string& body,
                   const unsigned char* data, unsigned int length, const std::string& mimeType,
                   const std::string& attachmentName);

    /// The place to call GLView::setGLContextAttrs.
    virtual void initGLContextAttrs() {}
    /// Makes the window, gives it to the director and runs the first scene. False ends the program.
    virtual bool applicationDidFinishLaunching() = 0;
    /// The window was minimised, or came back.
    virtual void applicationDidEnterBackground() = 0;
    virtual void applicationWillEnterForeground() = 0;
    /// The last frame was drawn and the director is about to end: threads that use it are joined here.
    virtual void applicationWillTerminate() {}

protected:
    Application();
    virtual ~Application();
    Application(const Application&) = delete;
    Application& operator=(const Application&) = delete;

private:
    static Application* sm_pSharedApplication;

    std::chrono::milliseconds _animationInterval{1000 / 60};
};

} // namespace engine
