/*
 * Defines the built-in commands and registers them in a table. Their handlers run on the network
 * thread, so they leave engine objects alone: what changes the engine or prints a long listing
 * goes through performInMainThread(), and short answers come from the state that the main thread
 * published last. Listings end with a prompt of their own, because they appear after the prompt of
 * the line that asked for them. Commands that only concern the connection or the console itself
 * act at once.
 */
#include "engine/console/Console.h"

#include "engine/base/Log.h"
#include "engine/base/TextToNumber.h"
#include "engine/console/ConsoleSession.h"
#include "engine/director/Configuration.h"
#include "engine/director/Director.h"
#include "engine/files/FileUtils.h"
#include "engine/renderer/TextureCache.h"
#include "engine/scene/Scene.h"
#include "engine/window/GLView.h"

#include <cmath>
#include <cstdlib>
#include <ctime>
#include <sstream>

namespace engine {

namespace {

using Utility = Console::Utility;

// In points along the longer axis. A swipe queues about one task per point, so this also bounds
// the queue: the longest makes 16383 moves, a begin and an end.
constexpr float LONGEST_SWIPE = 16384;

const char* onOrOff(bool on) {
    return on ? "on" : "off";
}

// Returns string literals, so the pointer can be stored in the engine state and read by another
// thread without anyone owning the text.
const char* nameOf(Director::Projection projection) {
    switch (projection) {
    case Director::Projection::ORTHO_2D:
        return "2d";
    case Director::Projection::PERSPECTIVE_3D:
        return "3d";
    case Director::Projection::CUSTOM:
        return "custom";
    }
    return "unknown";
}

// Cuts the fractions off instead of rounding: 960.7 and 640.2 give "960 x 640".
std::string wholeNumbers(float first, float second) {
    return std::to_string(static_cast<std::int64_t>(first)) + " x " +
           std::to_string(static_cast<std::int64_t>(second));
}

std::string wholeNumbers(const Size& size) {
    return wholeNumbers(size.width, size.height);
}

// Listings, which the main thread prints

void printWithPrompt(int fd, const std::string& text) {
    // The text is passed as an argument and not as the format, since it may contain percent signs.
    Utility::mydprintf(fd, "%s", text.c_str());
    Utility::sendPrompt(fd);
}

void printFileUtils(int fd) {
    const auto printSection = [fd](const char* title, const std::vector<std::string>& lines) {
        Utility::mydprintf(fd, "\n%s:\n", title);
        for (const std::string& line : lines)
            Utility::mydprintf(fd, "%s\n", line.c_str());
    };
    const FileUtils* files = FileUtils::getInstance();
    std::vector<std::string> cache;
    // Each entry becomes one line, such as "hero.png -> /data/hero.png", so that all four sections
    // can be printed in the same way.
    for (const auto& [name, path] : files->getFullPathCache())
        cache.push_back(name + " -> " + path);

    printSection("Search Paths", files->getSearchPaths());
    printSection("Resolution Order", files->getSearchResolutionsOrder());
    printSection("Writable Path", {files->getWritablePath()});
    printSection("Full Path Cache", cache);
    Utility::sendPrompt(fd);
}

/// Returns the number of nodes.
int printSceneGraph(int fd, const Node* node, int level) {
    // One dash for each level below the scene: the scene itself has none, its grandchildren have
    // two.
    const std::string indent(static_cast<std::size_t>(level), '-');
    Utility::mydprintf(fd, "%s %s\n", indent.c_str(), node->getDescription().c_str());
    // Starts at one for the node itself and adds the totals of the subtrees. A scene with two
    // children, one of which has a child, gives 4. The recursion goes as deep as the tree.
    int count = 1;
    for (const Node* child : node->getChildren())
        count += printSceneGraph(fd, child, level + 1);
    return count;
}

void printSceneGraphBoot(int fd) {
    // Without a running scene the client still gets its prompt.
    if (const Scene* scene = Director::getInstance()->getRunningScene()) {
        Utility::mydprintf(fd, "\n");
        // The argument is evaluated before the call, so the whole tree is printed first and the
        // total comes below it.
        Utility::mydprintf(fd, "Total Nodes: %d\n", printSceneGraph(fd, scene, 0));
    }
    Utility::sendPrompt(fd);
}

// Touches

using TouchHandler = void (GLView::*)(int, const std::intptr_t[], const float[], const float[]);

// Reports a single touch: with a count of 1, the addresses of the id and of the two coordinates
// serve as arrays of one element. Without a view the touch is dropped.
void sendTouch(TouchHandler handler, std::intptr_t id, const Vec2& point) {
    if (GLView* view = Director::getInstance()->getOpenGLView())
        (view->*handler)(1, &id, &point.x, &point.y);
}

std::intptr_t newTouchId() {
    std::srand(static_cast<unsigned int>(std::time(nullptr)));
    return std::rand();
}

/// The points behind the first word; none unless there are exactly so many.
std::vector<Vec2> readPoints(const std::string& args, std::size_t count) {
    const std::vector<std::string> words = Utility::split(args, ' ');
    // The size is checked first, which makes begin() + 1 valid for the check of the numbers. One
    // point needs three words, as in "tap 10 20"; two points need five.
    if (words.size() != 1 + 2 * count || !std::all_of(words.begin() + 1, words.end(), Utility::isFloat))
        return {};
    const auto number = [&words](std::size_t i) { return static_cast<float>(utils::atof(words[i].c_str())); };
    std::vector<Vec2> points;
    // Starts at 1 to pass over the name of the sub-command, then takes x and y in pairs.
    for (std::size_t i = 1; i < words.size(); i += 2)
        points.emplace_back(number(i), number(i + 1));
    return points;
}

/// Along the longer axis.
float distanceOf(const Vec2& from, const Vec2& to) {
    // From (10, 10) to (13, 50) this is 40, the larger of 3 and 40.
    return std::max(std::abs(to.x - from.x), std::abs(to.y - from.y));
}

void refuseTouch(int fd) {
    Utility::mydprintf(fd, "touch: invalid arguments.\n");
}

} // namespace

// Turns each row into a command and each nested row into a sub-command of it. A row without a
// handler, such as "director" or "touch", gets an empty callback, and a row without nested rows
// can leave them out. A new command needs a row here and a handler with the common signature.
void Console::createCommands() {
    struct Row {
        const char* name;
        void (Console::*handler)(int, Args);
        const char* help;
        std::vector<Row> subCommands = {};
    };
    // clang-format off
    const Row rows[] = {
        {"allocator", &Console::commandAllocator,
         "Display allocator diagnostics for all allocators. Args: [-h | help | ]"},
        {"config", &Console::commandConfig, "Print the Configuration object. Args: [-h | help | ]"},
        {"debugmsg", &Console::commandDebugMsg,
         "Whether or not to forward the debug messages on the console. Args: [-h | help | on | off | ]", {
            {"on", &Console::commandDebugMsgSubCommandOnOff, "enable debug logging"},
            {"off", &Console::commandDebugMsgSubCommandOnOff, "disable debug logging"}}},
        {"director", nullptr, "director commands, type -h or [director help] to list supported directives", {
            {"pause", &Console::commandDirectorSubCommandPause,
             "pause all scheduled timers, the draw rate will be 4 FPS to reduce CPU consumption"},
            {"resume", &Console::commandDirectorSubCommandResume, "resume all scheduled timers"},
            {"stop", &Console::commandDirectorSubCommandStop, "Stops the animation. Nothing will be drawn."},
            {"start", &Console::commandDirectorSubCommandStart,
             "Restart the animation again, Call this function only if [director stop] was called earlier"},
            {"end", &Console::commandDirectorSubCommandEnd, "exit this app."}}},
        {"exit", &Console::commandExit, "Close connection to the console. Args: [-h | help | ]"},
        {"fileutils", &Console::commandFileUtils,
         "Flush or print the FileUtils info. Args: [-h | help | flush | ]", {
            {"flush", &Console::commandFileUtilsSubCommandFlush, "Purges the file searching cache."}}},
        {"fps", &Console::commandFps, "Turn on / off the FPS. Args: [-h | help | on | off | ]", {
            {"on", &Console::commandFpsSubCommandOnOff, "Display the FPS on the bottom-left corner."},
            {"off", &Console::commandFpsSubCommandOnOff, "Hide the FPS on the bottom-left corner."}}},
        {"help", &Console::commandHelp, "Print this message. Args: [ ]"},
        {"projection", &Console::commandProjection,
         "Change or print the current projection. Args: [-h | help | 2d | 3d | ]", {
            {"2d", &Console::commandProjectionSubCommand2d, "sets a 2D projection (orthogonal projection)."},
            {"3d", &Console::commandProjectionSubCommand3d,
             "sets a 3D projection with a fovy=60, znear=0.5f and zfar=1500."}}},
        {"resolution", &Console::commandResolution,
         "Change or print the window resolution. Args: [-h | help | width height resolution_policy | ]", {
            {"", &Console::commandResolutionSubCommandEmpty, ""}}},
        {"scenegraph", &Console::commandSceneGraph, "Print the scene graph"},
        {"texture", &Console::commandTextures,
         "Flush or print the TextureCache info. Args: [-h | help | flush | ] ", {
            {"flush", &Console::commandTexturesSubCommandFlush, "Purges the dictionary of loaded textures."}}},
        {"touch", nullptr,
         "simulate touch event via console, type -h or [touch help] to list supported directives", {
            {"tap", &Console::commandTouchSubCommandTap, "touch tap x y: simulate touch tap at (x,y)."},
            {"swipe", &Console::commandTouchSubCommandSwipe,
             "touch swipe x1 y1 x2 y2: simulate touch swipe from (x1,y1) to (x2,y2)."}}},
        {"upload", &Console::commandUpload, "upload file. Args: [filename base64_encoded_data]"},
        {"version", &Console::commandVersion, "print version string "},
    };
    // clang-format on

    const auto commandOf = [this](const Row& row) {
        // The callback holds a bare pointer to this console, so a copy of the command must not be
        // called after the console is gone.
        return Command(row.name, row.help,
                       row.handler ? std::bind_front(row.handler, this) : Command::Callback());
    };
    for (const Row& row : rows) {
        // The command has to be there before its sub-commands: addSubCommand() looks it up by name
        // and does nothing if it finds none.
        addCommand(commandOf(row));
        for (const Row& subRow : row.subCommands)
            addSubCommand(row.name, commandOf(subRow));
    }
}

// For the main thread only, as it reads the director and the view directly. Other threads use
// getEngineState().
Console::EngineState Console::readEngineState() {
    const Director* director = Director::getInstance();
    EngineState state{director->isDisplayStats(), nameOf(director->getProjection()), std::nullopt};
    // Without a view the optional stays empty, and commands that need the window have nothing to
    // print.
    if (const GLView* view = director->getOpenGLView())
        state.view = {director->getWinSize(), director->getWinSizeInPixels(), view->getDesignResolutionSize(),
                      static_cast<int>(view->getResolutionPolicy()), view->getVisibleRect()};
    return state;
}

void Console::commandAllocator(int fd, Args) {
    Utility::mydprintf(fd, "allocator diagnostics not available. ENGINE_ENABLE_ALLOCATOR_DIAGNOSTICS must be "
                           "set to 1 in engineConfig\n");
}

void Console::commandConfig(int fd, Args) {
    // The text is also built on the main thread, inside the task, and not just sent from there.
    performInMainThread(fd, [fd] { printWithPrompt(fd, Configuration::getInstance()->getInfo()); });
}

void Console::commandDebugMsg(int fd, Args) {
    // The flag is atomic and belongs to the console, so it can be read here without a task.
    Utility::mydprintf(fd, "Debug message is: %s\n", onOrOff(_forwardDebugStrings));
}

void Console::commandDebugMsgSubCommandOnOff(int, Args args) {
    // Serves both sub-commands, which differ only in the word they arrive with; whatever is not
    // "on" switches forwarding off.
    _forwardDebugStrings = args == "on";
}

void Console::commandDirectorSubCommandPause(int fd, Args) {
    performInMainThread(fd, [] { Director::getInstance()->pause(); });
}

void Console::commandDirectorSubCommandResume(int fd, Args) {
    // This works on a paused director because update() is called on every pass, paused or not. The
    // same holds for starting a stopped animation.
    performInMainThread(fd, [] { Director::getInstance()->resume(); });
}

void Console::commandDirectorSubCommandStop(int fd, Args) {
    performInMainThread(fd, [] { Director::getInstance()->stopAnimation(); });
}

void Console::commandDirectorSubCommandStart(int fd, Args) {
    performInMainThread(fd, [] { Director::getInstance()->startAnimation(); });
}

void Console::commandDirectorSubCommandEnd(int fd, Args) {
    performInMainThread(fd, [] { Director::getInstance()->end(); });
}

void Console::commandExit(int fd, Args) {
    // The client may be gone already, in which case there is nothing to end. After end() it
    // accepts no more output, but what is already waiting is kept.
    if (const auto client = ConsoleClient::find(fd))
        client->end();
}

void Console::commandFileUtils(int fd, Args) {
    performInMainThread(fd, [fd] { printFileUtils(fd); });
}

void Console::commandFileUtilsSubCommandFlush(int fd, Args) {
    performInMainThread(fd, [] { FileUtils::getInstance()->purgeCachedEntries(); });
}

void Console::commandFps(int fd, Args) {
    // Shows the state as of the last update(). A change asked for on the same line is not in it
    // yet: "fps on" followed by "fps" can still answer "off".
    Utility::mydprintf(fd, "FPS is: %s\n", onOrOff(getEngineState().displayStats));
}

void Console::commandFpsSubCommandOnOff(int fd, Args args) {
    // The comparison is made now and only its result is captured, so the task does not depend on
    // the argument text, which is passed by reference.
    performInMainThread(fd, [on = args == "on"] { Director::getInstance()->setDisplayStats(on); });
}

void Console::commandHelp(int fd, Args) {
    _commands.sendHelp(fd, "\nAvailable commands:\n");
}

void Console::commandProjection(int fd, Args) {
    // Like the FPS answer, this is the published copy and can lag behind a change that is still
    // queued.
    Utility::mydprintf(fd, "Current projection: %s\n", getEngineState().projection);
}

void Console::commandProjectionSubCommand2d(int fd, Args) {
    performInMainThread(fd, [] { Director::getInstance()->setProjection(Director::Projection::ORTHO_2D); });
}

void Console::commandProjectionSubCommand3d(int fd, Args) {
    performInMainThread(fd,
                        [] { Director::getInstance()->setProjection(Director::Projection::PERSPECTIVE_3D); });
}

void Console::commandResolution(int fd, Args args) {
    int width = 0;
    int height = 0;
    int policy = 0;
    // A missing number stays 0, so "800 600" asks for policy 0.
    std::istringstream(args) >> width >> height >> policy;
    // Keeps the later cast within the policies that come before UNKNOWN. Other numbers are ignored
    // without an answer.
    if (policy < 0 || policy >= static_cast<int>(ResolutionPolicy::UNKNOWN))
        return;
    performInMainThread(fd, [width, height, policy] {
        // The view is looked up when the task runs and not when the command arrives, because the
        // window can come or go in between.
        if (GLView* view = Director::getInstance()->getOpenGLView())
            view->setDesignResolutionSize(static_cast<float>(width), static_cast<float>(height),
                                          static_cast<ResolutionPolicy>(policy));
    });
}

void Console::commandResolutionSubCommandEmpty(int fd, Args) {
    // Works on a copy, so the main thread can publish a new state while this one is being printed.
    const std::optional<EngineState::View> view = getEngineState().view;
    if (!view)
        return;
    const auto& [origin, size] = view->visibleRect;
    // The temporary strings live until the end of this statement, so their c_str() pointers remain
    // valid throughout the call.
    Utility::mydprintf(fd,
                       "Window Size:\n\t%s (points)\n\t%s (pixels)\n\t%s (design resolution)\n"
                       "Resolution Policy: %d\nVisible Rect:\n\torigin: %s\n\tsize: %s\n",
                       wholeNumbers(view->points).c_str(), wholeNumbers(view->pixels).c_str(),
                       wholeNumbers(view->designResolution).c_str(), view->resolutionPolicy,
                       wholeNumbers(origin.x, origin.y).c_str(), wholeNumbers(size).c_str());
}

void Console::commandSceneGraph(int fd, Args) {
    performInMainThread(fd, [fd] { printSceneGraphBoot(fd); });
}

void Console::commandTextures(int fd, Args) {
    performInMainThread(fd, [fd] {
        // The cache is reached through the director inside the task, so the network thread never
        // touches it.
        printWithPrompt(fd, Director::getInstance()->getTextureCache()->getCachedTextureInfo());
    });
}

void Console::commandTexturesSubCommandFlush(int fd, Args) {
    performInMainThread(fd, [] { Director::getInstance()->getTextureCache()->removeAllTextures(); });
}

void Console::commandTouchSubCommandTap(int fd, Args args) {
    const std::vector<Vec2> points = readPoints(args, 1);
    if (points.empty())
        return refuseTouch(fd);
    // Begin and end share one id and one task, so both reach the view within the same update(),
    // with no other task between them.
    performInMainThread(fd, [id = newTouchId(), point = points.front()] {
        sendTouch(&GLView::handleTouchesBegin, id, point);
        sendTouch(&GLView::handleTouchesEnd, id, point);
    });
}

void Console::commandTouchSubCommandSwipe(int fd, Args args) {
    const std::vector<Vec2> points = readPoints(args, 2);
    // The check for no points must come first, as the distance reads both of them. A swipe longer
    // than the limit is refused and not shortened.
    if (points.empty() || distanceOf(points[0], points[1]) > LONGEST_SWIPE)
        return refuseTouch(fd);
    // The id is drawn once, when the lambda is made, so all touches of the swipe carry the same
    // one. Each call queues a task of its own, and update() runs them in the order in which they
    // were queued.
    const auto touch = [this, fd, id = newTouchId()](TouchHandler handler, const Vec2& point) {
        // Captures by value, so the point is copied. The moves pass temporaries that are gone long
        // before the task runs.
        performInMainThread(fd, [=] { sendTouch(handler, id, point); });
    };

    const Vec2& from = points[0];
    const Vec2& to = points[1];
    const float distance = distanceOf(from, to);
    touch(&GLView::handleTouchesBegin, from);
    // Steps by one point along the longer axis and leaves out both ends. From (0, 0) to (4, 2) the
    // distance is 4 and the moves are (1, 0.5), (2, 1) and (3, 1.5). With a distance of 0 or 1
    // there are none, so nothing is divided by zero. A float counts exactly in this range.
    for (float done = 1; done < distance; ++done)
        touch(&GLView::handleTouchesMove,
              from + Vec2((to.x - from.x) / distance, (to.y - from.y) / distance) * done);
    touch(&GLView::handleTouchesEnd, to);
}

void Console::commandUpload(int fd, Args) {
    // The sessions and the writable path belong to the network thread, so this runs directly in
    // the handler and needs no lock. It must not be moved into a task. Starting an upload replaces
    // one that the session already has.
    for (const auto& session : _sessions)
        if (session->client->getDescriptor() == fd && !session->client->hasEnded())
            session->upload.emplace(_writablePath);
}

void Console::commandVersion(int fd, Args) {
    Utility::mydprintf(fd, "%s\n", engineVersion());
}

} // namespace engine
