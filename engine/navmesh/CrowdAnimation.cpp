#include "engine/navmesh/CrowdAnimation.h"

namespace engine {

namespace {

// Detour keeps these records private and has no accessor. An explicit instantiation may name a private
// member, and the friend that it defines hands the member out.
dtCrowdAgentAnimation* animationsOf(dtCrowd& crowd);

template <dtCrowdAgentAnimation* dtCrowd::*member>
struct AnimationAccess {
    friend dtCrowdAgentAnimation* animationsOf(dtCrowd& crowd) { return crowd.*member; }
};

template struct AnimationAccess<&dtCrowd::m_agentAnims>;

} // namespace

dtCrowdAgentAnimation* getEditableAgentAnim(dtCrowd& crowd, int index) {
    return index >= 0 && index < crowd.getAgentCount() ? animationsOf(crowd) + index : nullptr;
}

} // namespace engine
