/*
 * Gathers the quads of one font page in memory and hands them to the GPU for up to three draws of
 * the same letters. Layout code appends with addQuad; upload then makes larger buffers if needed,
 * copies the quads if they changed and sets how much is drawn. The dirty flag of the atlas links
 * the two halves.
 */
#include "engine/text/LabelBatchCommand.h"

#include "engine/base/Log.h"
#include "engine/math/Vertex.h"
#include "engine/renderer/QuadCommand.h"
#include "engine/renderer/TextureAtlas.h"
#include "engine/renderer/backend/ProgramState.h"

#include <algorithm>

namespace engine {

Label::BatchCommand::BatchCommand(Texture2D* page) {
    constexpr std::int64_t USUAL_LENGTH = 29;
    atlas = TextureAtlas::createWithTexture(page, USUAL_LENGTH);
    ENGINE_ASSERT(atlas != nullptr, "Not enough memory for the letters of a label");
    // Paired with the release in the destructor.
    atlas->retain();
}

Label::BatchCommand::~BatchCommand() {
    for (CustomCommand& command : commands)
        if (auto* state = command.getPipelineDescriptor().programState)
            state->release();
    atlas->release();
}

int Label::BatchCommand::addQuad(const V3F_C4B_T2F_Quad& quad) {
    const std::int64_t index = atlas->getTotalQuads();
    // A full atlas doubles, from 29 to 58 to 116, until MAX_QUADS caps it. At the cap, or if
    // resizing fails, the letter is refused and the atlas stays as it was.
    if (index == atlas->getCapacity() &&
        (index == QuadCommand::MAX_QUADS ||
         !atlas->resizeCapacity(std::min(2 * index, QuadCommand::MAX_QUADS))))
        return -1;
    atlas->insertQuad(&quad, index);
    return static_cast<int>(index);
}

void Label::BatchCommand::createBuffers() {
    const auto capacity = static_cast<unsigned int>(atlas->getCapacity());
    // One element is a whole quad, so the vertex capacity counts letters, as upload expects. The
    // indices depend on the capacity alone and are written once.
    commands[0].createVertexBuffer(sizeof(V3F_C4B_T2F_Quad), capacity, CustomCommand::BufferUsage::DYNAMIC);
    commands[0].createIndexBuffer(CustomCommand::IndexFormat::U_SHORT, 6 * capacity,
                                  CustomCommand::BufferUsage::STATIC);
    if (!hasBuffers()) {
        log("engine: Label: no GPU memory for %u letters", capacity);
        return;
    }
    commands[0].updateIndexBuffer(atlas->getIndices(), 6 * capacity * sizeof(unsigned short));
    for (CustomCommand& command : commands) {
        command.setVertexBuffer(commands[0].getVertexBuffer());
        command.setIndexBuffer(commands[0].getIndexBuffer(), CustomCommand::IndexFormat::U_SHORT);
    }
    // The new vertex buffer holds no letters yet, so upload must copy them even if they did not
    // change.
    atlas->setDirty(true);
}

bool Label::BatchCommand::hasBuffers() const {
    return commands[0].getVertexBuffer() && commands[0].getIndexBuffer();
}

bool Label::BatchCommand::upload() {
    const auto quads = static_cast<unsigned int>(atlas->getTotalQuads());
    // With no quads this is false, so an empty page takes no GPU memory.
    if (commands[0].getVertexCapacity() < quads)
        createBuffers();
    if (quads == 0 || !hasBuffers())
        return false;
    if (atlas->isDirty()) {
        commands[0].updateVertexBuffer(atlas->getQuads(), quads * sizeof(V3F_C4B_T2F_Quad));
        atlas->setDirty(false);
    }
    for (CustomCommand& command : commands)
        command.setIndexDrawInfo(0, 6 * quads);
    return true;
}

} // namespace engine
