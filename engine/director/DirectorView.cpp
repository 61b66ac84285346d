/*
 * Ties the director to its view and keeps the projection, the matrix stacks and the conversion
 * between view and scene coordinates. setOpenGLView takes the design size from the view and then
 * applies the current projection, which fills the top of the projection and modelview stacks.
 * convertToGL and convertToUI read those tops through GLToClipTransform, so their results depend
 * on the matrices loaded at the time of the call.
 */
#include "engine/director/Director.h"

#include "engine/base/Assert.h"
#include "engine/base/Log.h"
#include "engine/director/Configuration.h"
#include "engine/events/EventDispatcher.h"
#include "engine/math/Vec4.h"
#include "engine/renderer/Renderer.h"
#include "engine/window/GLView.h"

namespace engine {

void Director::setOpenGLView(GLView* view) {
    ENGINE_ASSERT(view, "opengl view should not be null");
    if (view == _openGLView)
        return;

    Configuration* configuration = Configuration::getInstance();
    configuration->gatherGPUInfo();
    log("%s\n", configuration->getInfo().c_str());

    // The view and _winSize must be in place before setGLDefaultValues: it asserts the view, and
    // setProjection gives up while the size is zero.
    replaceHeld(_openGLView, view);
    _winSize = view->getDesignResolutionSize();
    // The labels are placed at the visible origin, which comes from the view.
    _statsLabelsDirty = true;
    setGLDefaultValues();
    _renderer->init();
    _eventDispatcher->setEnabled(true);
}

void Director::setGLDefaultValues() {
    ENGINE_ASSERT(_openGLView, "opengl view should not be null");
    setDepthTest(false);
    setProjection(_projection);
}

// The compare function is set only when the test is turned on; turning it off leaves the function
// as it was.
void Director::setDepthTest(bool on) {
    _renderer->setDepthTest(on);
    if (on)
        _renderer->setDepthCompareFunction(backend::CompareFunction::LESS_EQUAL);
}

void Director::setViewport() {
    if (_openGLView)
        _openGLView->setViewPortInPoints(0, 0, _winSize.width, _winSize.height);
}

Size Director::getWinSizeInPixels() const {
    return {_winSize.width * _contentScaleFactor, _winSize.height * _contentScaleFactor};
}

// Without a view, this and the next two getters answer with zero values instead of failing.
Size Director::getVisibleSize() const {
    return _openGLView ? _openGLView->getVisibleSize() : Size::ZERO;
}

Vec2 Director::getVisibleOrigin() const {
    return _openGLView ? _openGLView->getVisibleOrigin() : Vec2::ZERO;
}

Rect Director::getSafeAreaRect() const {
    return _openGLView ? _openGLView->getSafeAreaRect() : Rect::ZERO;
}

void Director::setContentScaleFactor(float scaleFactor) {
    if (scaleFactor == _contentScaleFactor)
        return;
    _contentScaleFactor = scaleFactor;
    // Scale and line spacing of the statistics labels are computed from this factor when they are
    // built.
    _statsLabelsDirty = true;
}

// The distance at which a 60 degree field of view just covers the window height at z = 0. Half the
// angle is 30 degrees, so height = 2 * tan(30) * distance; a height of 640 gives about 554.3.
float Director::getZEye() const {
    constexpr float TWO_TAN_30_DEGREES = 1.1547005f;
    return _winSize.height / TWO_TAN_30_DEGREES;
}

void Director::setProjection(Projection projection) {
    const auto [width, height] = _winSize;
    // The perspective branch divides by height. With no size yet, the old projection and matrices
    // stay and no event is sent.
    if (width == 0 || height == 0) {
        log("engine: warning, Director::setProjection() failed because size is 0");
        return;
    }
    setViewport();

    switch (projection) {
    case Projection::ORTHO_2D: {
        Mat4 orthographic;
        // One unit is one point of the window, with the origin at the bottom left. Nodes at z = 0
        // lie in the middle of the depth range.
        Mat4::createOrthographicOffCenter(0, width, 0, height, -1024, 1024, &orthographic);
        loadMatrix(PROJECTION_STACK, orthographic);
        loadIdentityMatrix(MODELVIEW_STACK);
        break;
    }
    case Projection::PERSPECTIVE_3D: {
        const float zEye = getZEye();
        Mat4 perspective;
        // The far plane lies half a window height behind z = 0. For a height of 640 that is 554.3
        // + 320 = 874.3 from the eye, which looks straight at the window's centre.
        Mat4::createPerspective(60, width / height, 10, zEye + height / 2, &perspective);
        Mat4 lookAt;
        Mat4::createLookAt(width / 2, height / 2, zEye, width / 2, height / 2, 0, 0, 1, 0, &lookAt);
        loadMatrix(PROJECTION_STACK, perspective * lookAt);
        loadIdentityMatrix(MODELVIEW_STACK);
        break;
    }
    // The matrices are left to the caller, but the choice is still recorded and announced.
    case Projection::CUSTOM:
        break;
    default:
        log("engine: Director: unrecognized projection");
    }

    _projection = projection;
    _eventDispatcher->dispatchEvent(&_eventProjectionChanged);
}

Director::MatrixStack& Director::matrixStack(MATRIX_STACK_TYPE type) {
    ENGINE_ASSERT(type >= MODELVIEW_STACK && type <= TEXTURE_STACK, "unknown matrix stack type");
    return _matrixStacks[type];
}

// Doubles the top matrix, so that later loads and multiplications change the copy and popMatrix
// brings back the former state.
void Director::pushMatrix(MATRIX_STACK_TYPE type) {
    MatrixStack& stack = matrixStack(type);
    stack.push_back(Mat4(stack.back()));
}

void Director::popMatrix(MATRIX_STACK_TYPE type) {
    MatrixStack& stack = matrixStack(type);
    // The other matrix methods use back(), which needs at least one element.
    ENGINE_ASSERT(stack.size() > 1, "a matrix stack keeps its last matrix");
    stack.pop_back();
}

void Director::loadIdentityMatrix(MATRIX_STACK_TYPE type) {
    loadMatrix(type, Mat4::IDENTITY);
}

void Director::loadMatrix(MATRIX_STACK_TYPE type, const Mat4& matrix) {
    matrixStack(type).back() = matrix;
}

// Multiplies from the right, so a point is transformed by the new matrix first and then by what
// was on top before.
void Director::multiplyMatrix(MATRIX_STACK_TYPE type, const Mat4& matrix) {
    matrixStack(type).back() *= matrix;
}

const Mat4& Director::getMatrix(MATRIX_STACK_TYPE type) const {
    ENGINE_ASSERT(type >= MODELVIEW_STACK && type <= TEXTURE_STACK,
                  "unknown matrix stack type, will return modelview matrix instead");
    return _matrixStacks[type].back();
}

// Leaves each stack with a single identity matrix and drops whatever was pushed. It has to run
// before the stacks are used, as the other methods expect a top element.
void Director::initMatrixStack() {
    _matrixStacks.fill({Mat4::IDENTITY});
}

void GLToClipTransform(Mat4* transform) {
    if (!transform)
        return;
    const Director* director = Director::getInstance();
    ENGINE_ASSERT(director, "Director is null when setting matrix stack");
    *transform = director->getMatrix(PROJECTION_STACK) * director->getMatrix(MODELVIEW_STACK);
}

// Maps the point to clip space, flipping y, and takes it back through the inverse transform. With
// a 960 x 640 design size, (480, 160) becomes (0, 0.5) in clip space; under ORTHO_2D with an
// identity modelview that is (480, 480) in the scene.
Vec2 Director::convertToGL(const Vec2& uiPoint) const {
    ENGINE_ASSERT(_openGLView, "opengl view should not be null");
    Mat4 toClip;
    GLToClipTransform(&toClip);
    // Elements 14 and 15 are the z and w that the scene's origin gets from the transform.
    const float zClip = toClip.m[14] / toClip.m[15]; // the depth of the scene's plane

    const auto& [width, height] = _openGLView->getDesignResolutionSize();
    Vec4 point(2 * uiPoint.x / width - 1, 1 - 2 * uiPoint.y / height, zClip, 1);
    toClip.getInversed().transformVector(&point);
    // The inverse of a perspective matrix leaves w different from 1, so it has to be divided out.
    return {point.x / point.w, point.y / point.w};
}

// The way back from convertToGL for points at z = 0: in the same setup (480, 480) gives a clip y
// of 0.5, and 640 * (0.5 - 0.25) = 160.
Vec2 Director::convertToUI(const Vec2& glPoint) const {
    ENGINE_ASSERT(_openGLView, "opengl view should not be null");
    Mat4 toClip;
    GLToClipTransform(&toClip);
    Vec4 point(glPoint.x, glPoint.y, 0, 1);
    toClip.transformVector(&point);

    const auto& [width, height] = _openGLView->getDesignResolutionSize();
    return {width * (0.5f * point.x / point.w + 0.5f), height * (0.5f - 0.5f * point.y / point.w)};
}

} // namespace engine
