/*
 * Passes keys to the view laid over the window and asks GLFW and the X server about the window
 * itself. The view set by makeFirstResponder() gets what keyChanged() is given, and the set of
 * used keys ties a release to its press even when the view changes in between. The minimised state
 * is read from atom lists that the window manager keeps on the window and on the root window.
 */
#include "platform/appkit/Window.h"

#include <algorithm>
#include <climits>
#include <utility>

#include <GLFW/glfw3.h>
#include <X11/Xatom.h>
#include <X11/Xlib.h>

// Declared in <GLFW/glfw3native.h>, which wants the headers of all extensions that GLFW uses.
extern "C" Display* glfwGetX11Display();
extern "C" Window glfwGetX11Window(GLFWwindow* window);

namespace platform {

namespace {

/// Whether a property of the window is a list of atoms with that one among them.
bool lists(::Window window, const char* property, const char* atom) {
    Display* display = glfwGetX11Display();
    Atom type = None;
    int format = 0;
    unsigned long count = 0, rest = 0;
    unsigned char* data = nullptr;
    // Xlib hands over items of 32 bits as longs, which are as wide as Atom, so the bytes can be
    // read as atoms. A missing property gives a count of 0 and thus a no.
    XGetWindowProperty(display, window, XInternAtom(display, property, False), 0, LONG_MAX, False, XA_ATOM,
                       &type, &format, &count, &rest, &data);
    const Atom* atoms = reinterpret_cast<const Atom*>(data);
    const bool isListed =
        data && std::find(atoms, atoms + count, XInternAtom(display, atom, False)) != atoms + count;
    XFree(data);
    return isListed;
}

} // namespace

Window::~Window() {
    makeFirstResponder(nullptr);
    glfwDestroyWindow(_handle);
}

bool Window::isMinimised() const {
    constexpr const char* HIDDEN = "_NET_WM_STATE_HIDDEN";
    // An old window manager knows no other desktops.
    return lists(glfwGetX11Window(_handle), "_NET_WM_STATE", HIDDEN) ||
           !lists(DefaultRootWindow(glfwGetX11Display()), "_NET_SUPPORTED", HIDDEN);
}

void Window::makeFirstResponder(Responder* responder) {
    // The new view is in place before the old one hears of it, so a callback that asks for the
    // first responder gets the new one.
    Responder* former = std::exchange(_firstResponder, responder);
    if (former && former != responder)
        former->didResignFirstResponder();
}

bool Window::keyChanged(int key, int action, int modifiers) {
    const bool isUsed = _firstResponder && _firstResponder->keyChanged(key, action, modifiers);
    // The set decides here, not the view's answer. If a field uses the press of Enter and then
    // resigns, isUsed is false at the release, yet erase() finds the key and the answer is true.
    if (action == GLFW_RELEASE)
        return _usedKeys.erase(key) > 0;
    // A repeat is not noted: when the program got the press, it must get the release too.
    if (isUsed && action == GLFW_PRESS)
        _usedKeys.insert(key);
    return isUsed;
}

std::string Window::getClipboardText() const {
    const char* text = glfwGetClipboardString(_handle);
    return text ? text : "";
}

void Window::setClipboardText(const std::string& text) {
    glfwSetClipboardString(_handle, text.c_str());
}

} // namespace platform
