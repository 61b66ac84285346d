#pragma once

#include "engine/renderer/CustomCommand.h"
#include "engine/text/Label.h"

namespace engine {

struct V3F_C4B_T2F_Quad;

/// The letters of a label that lie on one page of its font atlas, with the commands that draw them. The
/// commands share their vertices, and each has a program state of its own once it is used.
struct Label::BatchCommand {
    explicit BatchCommand(Texture2D* page);
    ~BatchCommand();

    /// Returns the index of the quad, or -1 when the page is full.
    int addQuad(const V3F_C4B_T2F_Quad& quad);
    /// False when there is nothing to draw.
    bool upload();

    TextureAtlas* atlas;
    CustomCommand commands[3]; ///< for the text, its outline and its shadow

private:
    void createBuffers();
    bool hasBuffers() const;
};

} // namespace engine
