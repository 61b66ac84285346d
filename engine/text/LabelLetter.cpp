/*
 * Turns changes of a letter node's transform, colour or visibility into changes of its quad;
 * hiding writes opacity 0 and leaves the quad in its place.
 */
#include "engine/text/LabelLetter.h"

namespace engine {

LabelLetter* LabelLetter::createWithTexture(Texture2D* texture, const Rect& rect, bool rotated) {
    auto* letter = new LabelLetter;
    const bool initialised = letter->initWithTexture(texture, rect, rotated);
    // The qualified call hides the node alone: _letterVisible stays true, so the quad keeps its
    // opacity.
    letter->Sprite::setVisible(false);
    return finishCreate(letter, initialised);
}

void LabelLetter::setVisible(bool visible) {
    _letterVisible = visible;
    updateColor();
}

void LabelLetter::updateTransform() {
    if (!isDirty())
        return;
    placeQuad(getNodeToParentTransform(), _positionZ);
    sendQuad();
}

void LabelLetter::updateColor() {
    colorQuad(_letterVisible ? _displayedOpacity : 0);
    setDirty(true); // the label asks for the quad
}

} // namespace engine
