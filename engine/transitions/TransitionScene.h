#pragma once

#include "engine/scene/Scene.h"

namespace engine {

/// A scene that shows the change from one scene to another. It enters and leaves both of them itself, which
/// the director, recognising the class, leaves to it.
class TransitionScene : public Scene {};

} // namespace engine
