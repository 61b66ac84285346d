#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Vector.h"
#include "engine/events/EventCustom.h"
#include "engine/math/Color.h"
#include "engine/math/Mat4.h"
#include "engine/math/Rect.h"
#include "engine/math/Size.h"
#include "engine/math/Vec2.h"

#include <array>
#include <atomic>
#include <chrono>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

namespace engine {

class ActionManager;
class Console;
class EventDispatcher;
class GLView;
class LabelAtlas;
class Node;
class Renderer;
class Scene;
class Scheduler;
class TextureCache;

enum MATRIX_STACK_TYPE : std::int32_t { MODELVIEW_STACK, PROJECTION_STACK, TEXTURE_STACK };

/// Fills the matrix that takes points of the scene to clip space.
void GLToClipTransform(Mat4* transform);

/// Runs the frames: owns what a frame needs, keeps the stack of scenes and ties both to the window.
class Director : public Ref {
public:
    static constexpr const char* EVENT_BEFORE_SET_NEXT_SCENE = "director_before_set_next_scene";
    static constexpr const char* EVENT_AFTER_SET_NEXT_SCENE = "director_after_set_next_scene";
    static constexpr const char* EVENT_PROJECTION_CHANGED = "director_projection_changed";
    static constexpr const char* EVENT_AFTER_DRAW = "director_after_draw";
    static constexpr const char* EVENT_AFTER_VISIT = "director_after_visit";
    static constexpr const char* EVENT_BEFORE_UPDATE = "director_before_update";
    static constexpr const char* EVENT_AFTER_UPDATE = "director_after_update";
    static constexpr const char* EVENT_RESET = "director_reset";
    static constexpr const char* EVENT_BEFORE_DRAW = "director_before_draw";

    enum class Projection : std::int32_t { ORTHO_2D, PERSPECTIVE_3D, CUSTOM };
    enum class SetIntervalReason : std::uint8_t { REQUESTED = 0, STARTING = 1, PAUSING = 4 };

    /// The first call makes the director and settles which thread is the main one. Any thread may ask later;
    /// once the director has ended, threads other than the main one get null.
    static Director* getInstance();

    ~Director() override;

    Scheduler* getScheduler() const { return _scheduler; }
    void setScheduler(Scheduler* scheduler);
    ActionManager* getActionManager() const { return _actionManager; }
    /// Does not schedule the update of the new manager.
    void setActionManager(ActionManager* actionManager);
    EventDispatcher* getEventDispatcher() const { return _eventDispatcher; }
    void setEventDispatcher(EventDispatcher* dispatcher);
    Renderer* getRenderer() const { return _renderer.get(); }
    TextureCache* getTextureCache() const { return _textureCache; }
    /// It does not listen until it is told to.
    Console* getConsole() const { return _console.get(); }

    void mainLoop();
    /// From here on every frame takes this delta time instead of the measured one.
    void mainLoop(float dt);
    void drawScene();
    float getDeltaTime() const { return _deltaTime; }
    void setNextDeltaTimeZero(bool nextDeltaTimeZero) { _nextDeltaTimeZero = nextDeltaTimeZero; }

    void startAnimation() { startAnimation(SetIntervalReason::STARTING); }
    virtual void startAnimation(SetIntervalReason reason);
    void stopAnimation() { _animationStopped = true; }
    void setAnimationInterval(float seconds) { setAnimationInterval(seconds, SetIntervalReason::REQUESTED); }
    virtual void setAnimationInterval(float seconds, SetIntervalReason reason);
    float getAnimationInterval() const { return _animationInterval; }
    /// Draws on at four frames a second without calling the scheduler.
    void pause();
    void resume();
    bool isPaused() const { return _paused; }

    /// Changes of the scene show at the next frame.
    void runWithScene(Scene* scene);
    void pushScene(Scene* scene);
    void replaceScene(Scene* scene);
    void popScene();
    void popToRootScene() { popToSceneStackLevel(1); }
    void popToSceneStackLevel(int level);
    /// Any thread may ask, though only the main one may use the scene.
    Scene* getRunningScene() const { return _runningScene; }
    /// The scene that is about to take the place of the running one, or null.
    Scene* getNextScene() const { return _nextScene; }
    bool isOnSceneStack(Scene* scene) const;
    bool isSendCleanupToScene() const { return _sendCleanupToScene; }
    /// A node drawn above every scene, or null.
    void setNotificationNode(Node* node);
    Node* getNotificationNode() const { return _notificationNode; }

    void setOpenGLView(GLView* view);
    GLView* getOpenGLView() const { return _openGLView; }
    void setGLDefaultValues();
    void setDepthTest(bool on);
    void setViewport();
    /// In points of the design resolution.
    const Size& getWinSize() const { return _winSize; }
    Size getWinSizeInPixels() const;
    Size getVisibleSize() const;
    Vec2 getVisibleOrigin() const;
    Rect getSafeAreaRect() const;
    /// Pixels per point.
    float getContentScaleFactor() const { return _contentScaleFactor; }
    void setContentScaleFactor(float scaleFactor);
    void setClearColor(const Color4F& clearColor) { _clearColor = clearColor; }

    void setProjection(Projection projection);
    Projection getProjection() const { return _projection; }
    /// The distance from which a field of view of 60 degrees spans the window's height.
    float getZEye() const;
    void pushMatrix(MATRIX_STACK_TYPE type);
    void popMatrix(MATRIX_STACK_TYPE type);
    void loadIdentityMatrix(MATRIX_STACK_TYPE type);
    void loadMatrix(MATRIX_STACK_TYPE type, const Mat4& matrix);
    void multiplyMatrix(MATRIX_STACK_TYPE type, const Mat4& matrix);
    const Mat4& getMatrix(MATRIX_STACK_TYPE type) const;
    /// Both leave one identity matrix on each stack.
    void initMatrixStack();
    void resetMatrixStack() { initMatrixStack(); }
    /// From window points (origin at the top left) to scene points (origin at the bottom left), and back.
    Vec2 convertToGL(const Vec2& uiPoint) const;
    Vec2 convertToUI(const Vec2& glPoint) const;

    /// Frame rate, draw calls and vertices in the corner of the window.
    void setDisplayStats(bool displayStats) { _displayStats = displayStats; }
    bool isDisplayStats() const { return _displayStats; }
    /// The PNG that holds the characters of those lines.
    static void getFPSImageData(const unsigned char** data, std::int64_t* length);

    /// The next mainLoop deletes the director with all it holds.
    void end() { _purgePending = true; }
    bool isPurgePending() const { return _purgePending; }
    /// The next mainLoop drops every scene and listener and starts anew.
    void restart() { _restartPending = true; }
    /// Frees cached resources that nothing holds.
    void purgeCachedData();

private:
    // The view writes the window size when its design resolution changes.
    friend class GLView;

    Director();
    void init();
    void setDefaultValues();

    void calculateDeltaTime();
    void changeStack(std::int64_t drops, Scene* scene = nullptr);
    void setNextScene();

    using MatrixStack = std::vector<Mat4>;
    MatrixStack& matrixStack(MATRIX_STACK_TYPE type);

    void initTextureCache();
    void destroyTextureCache();
    void scheduleActions();
    void reset();
    void destroySharedCaches();
    void purgeDirector();
    void restartDirector();

    void showStats();
    void calculateMPF();
    void createStatsLabel();
    void releaseStatsLabels();

    static std::atomic<Director*> s_SharedDirector;

    bool _purgePending = false;
    bool _restartPending = false;

    std::array<MatrixStack, 3> _matrixStacks; // by type; each holds one matrix or more

    Scheduler* _scheduler = nullptr;
    ActionManager* _actionManager = nullptr;
    EventDispatcher* _eventDispatcher = nullptr;

    // Sent again every frame, so made once.
    EventCustom _eventBeforeSetNextScene{EVENT_BEFORE_SET_NEXT_SCENE};
    EventCustom _eventAfterSetNextScene{EVENT_AFTER_SET_NEXT_SCENE};
    EventCustom _eventAfterDraw{EVENT_AFTER_DRAW};
    EventCustom _eventBeforeDraw{EVENT_BEFORE_DRAW};
    EventCustom _eventAfterVisit{EVENT_AFTER_VISIT};
    EventCustom _eventBeforeUpdate{EVENT_BEFORE_UPDATE};
    EventCustom _eventAfterUpdate{EVENT_AFTER_UPDATE};
    EventCustom _eventProjectionChanged{EVENT_PROJECTION_CHANGED};
    EventCustom _eventReset{EVENT_RESET};

    float _deltaTime = 0;
    std::optional<float> _givenDeltaTime; // by the caller of mainLoop
    bool _nextDeltaTimeZero = false;
    std::chrono::steady_clock::time_point _lastUpdate;
    float _animationInterval = 0;
    float _intervalBeforePause = 0;
    bool _animationStopped = false;
    bool _paused = false;

    std::atomic<Scene*> _runningScene = nullptr;
    Scene* _nextScene = nullptr; // held by the stack
    bool _sendCleanupToScene = false;
    Vector<Scene*> _sceneStack;
    Node* _notificationNode = nullptr;

    GLView* _openGLView = nullptr;
    Size _winSize;
    float _contentScaleFactor = 1;
    Projection _projection = Projection::PERSPECTIVE_3D;
    Color4F _clearColor{0, 0, 0, 1};
    std::unique_ptr<Renderer> _renderer;
    TextureCache* _textureCache = nullptr;
    std::unique_ptr<Console> _console;

    bool _displayStats = false;
    bool _statsLabelsDirty = true;
    LabelAtlas* _fpsLabel = nullptr;
    LabelAtlas* _drawnBatchesLabel = nullptr;
    LabelAtlas* _drawnVerticesLabel = nullptr;
    long _shownBatches = 0;
    long _shownVertices = 0;
    float _statsAccumulatedTime = 0;
    unsigned int _statsFrameCount = 0;
    float _secondsPerFrame = 0; // smoothed
};

} // namespace engine
