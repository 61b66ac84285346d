#pragma once

#include <recastnavigation/DetourCrowd.h>

namespace engine {

/// The record by which the crowd carries an agent over an off-mesh connection; null for an index that is no
/// agent's.
dtCrowdAgentAnimation* getEditableAgentAnim(dtCrowd& crowd, int index);

} // namespace engine
