/*
 * Runs the application with a QuitSignals object alive until it returns.
 */
#include "analyser/AppDelegate.h"
#include "platform/foundation/QuitSignals.h"

int main() {
    const platform::QuitSignals untilTheRecordingIsClosed;
    return AppDelegate().run();
}
