#pragma once

#include "engine/scene/BlendProtocol.h"

namespace engine {

class Texture2D;

/// Implemented by nodes that draw with one texture, which can be exchanged.
class TextureProtocol : public BlendProtocol {
public:
    virtual Texture2D* getTexture() const = 0;
    virtual void setTexture(Texture2D* texture) = 0;
};

} // namespace engine
