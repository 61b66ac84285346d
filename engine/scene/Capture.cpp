/*
 * Saves the picture of a frame to a file. captureScreen waits for the end of the frame and then
 * renders one extra command, receivePixels takes the pixels from the GPU's thread to the main
 * thread, onCaptureScreen makes an image of them, and a file task writes it before the callback
 * learns the outcome. One capture at a time can wait for its frame, and s_captureScreenListener
 * marks it.
 */
#include "engine/scene/Capture.h"

#include "engine/base/Assert.h"
#include "engine/base/Log.h"
#include "engine/director/AsyncTaskPool.h"
#include "engine/director/Director.h"
#include "engine/director/Scheduler.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerCustom.h"
#include "engine/files/FileUtils.h"
#include "engine/images/Image.h"
#include "engine/renderer/CaptureScreenCallbackCommand.h"
#include "engine/renderer/Renderer.h"

#include <limits>
#include <memory>
#include <utility>
#include <vector>

namespace engine::utils {

namespace {

using Callback = std::function<void(bool, const std::string&)>;

// Main thread only, like all of this but the writing of the files.
EventListenerCustom* s_captureScreenListener = nullptr; // of the capture that waits for the end of its frame

void onCaptureScreen(const Callback& callback, const std::string& fileName,
                     const std::vector<unsigned char>& pixels, int width, int height) {
    // No pixels arrived, so the callback gets false and an empty name; after a failed write it
    // still gets the file's name.
    if (pixels.empty())
        return callback(false, "");

    struct Picture {
        Image image;
        std::string outputFile;
        bool saved = false;
    };
    // Shared by the write and the report below, so image and result live until both are done.
    const auto picture = std::make_shared<Picture>();
    if (!picture->image.initWithRawData(pixels.data(), static_cast<std::int64_t>(pixels.size()), width,
                                        height, 8)) {
        log("Malloc Image memory failed!");
        return callback(false, "");
    }

    const FileUtils* files = FileUtils::getInstance();
    if (files->isAbsolutePath(fileName)) {
        picture->outputFile = fileName;
    } else {
        ENGINE_ASSERT(fileName.find('/') == std::string::npos,
                      "The existence of a relative path is not guaranteed!");
        picture->outputFile = files->getWritablePath() + fileName;
    }

    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::FILES,
        [callback, picture](void*) { callback(picture->saved, picture->outputFile); }, nullptr,
        [picture] { picture->saved = picture->image.saveToFile(picture->outputFile); });
}

/// The GPU hands the pixels over on a thread of its own, and only for the time of the call.
void receivePixels(const Callback& callback, const std::string& fileName, const unsigned char* pixels,
                   int width, int height) {
    Director* director = Director::getInstance();
    if (!director)
        return;
    std::vector<unsigned char> copy;
    // Four bytes a pixel, multiplied as size_t: 100 x 50 gives 20000. Without pixels the copy
    // stays empty, which onCaptureScreen reports as a failure.
    if (pixels)
        copy.assign(pixels, pixels + std::size_t{4} * width * height);
    director->getScheduler()->performFunctionInMainThread(
        [=, copy = std::move(copy)] { onCaptureScreen(callback, fileName, copy, width, height); });
}

} // namespace

void captureScreen(const Callback& callback, const std::string& fileName) {
    if (s_captureScreenListener) {
        log("Warning: CaptureScreen has been called already, don't call more than once in one frame.");
        return;
    }

    // Static, because the listener below uses it after this call has returned.
    static CaptureScreenCallbackCommand command;
    command.init(std::numeric_limits<float>::max());
    // Calling an empty std::function throws, so a missing callback becomes one that does nothing.
    command.func = [callback = callback ? callback : [](bool, const std::string&) {},
                    fileName](const unsigned char* pixels, int width, int height) {
        receivePixels(callback, fileName, pixels, width, height);
    };

    s_captureScreenListener = Director::getInstance()->getEventDispatcher()->addCustomEventListener(
        Director::EVENT_AFTER_DRAW, [](EventCustom*) {
            const Director* director = Director::getInstance();
            // Cleared before rendering, so a new capture can be requested from here on.
            director->getEventDispatcher()->removeEventListener(
                std::exchange(s_captureScreenListener, nullptr));
            // The frame has been drawn by now, so the command needs a render of its own.
            director->getRenderer()->addCommand(&command);
            director->getRenderer()->render();
            // Lets go of the callback and the file name, which the static command would otherwise
            // hold until the next capture.
            command.func = nullptr;
        });
}

void cancelCaptures() {
    s_captureScreenListener = nullptr;
}

} // namespace engine::utils
