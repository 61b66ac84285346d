/*
 * Chooses the shader program of a label and queues its drawing. visit brings the content up to
 * date before draw runs. System text is drawn by its sprites; the other kinds first let their
 * letter sprites write to the atlas, then queue shadow, outline and text from back to front.
 * Bitmap fonts and character maps go through one quad command each for shadow and letters, with
 * colours in the vertices, while TrueType text queues a command for each page and effect, with
 * colours in uniforms.
 */
#include "engine/base/AutoreleasePool.h"
#include "engine/director/Director.h"
#include "engine/math/Vertex.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureAtlas.h"
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/ProgramState.h"
#include "engine/sprites/Sprite.h"
#include "engine/text/LabelBatchCommand.h"
#include "engine/text/LabelLetter.h"

#include <algorithm>

namespace engine {

namespace {

/// What "u_effectType" tells the program for letters with an outline to draw, and the index of the command.
enum EffectType : int { TEXT, OUTLINE, SHADOW };

} // namespace

// Programs

void Label::updateShaderProgram() {
    // Sprites show this kind of text, so the label itself needs no program.
    if (_currentLabelType == LabelType::STRING_TEXTURE)
        return;
    const char* fragmentSource = positionTextureColor_frag;
    if (_currentLabelType == LabelType::TTF) {
        if (_currentEffect == LabelEffect::OUTLINE)
            fragmentSource = labelOutline_frag;
        else if (_currentEffect == LabelEffect::GLOW)
            fragmentSource = labelDistanceFieldGlow_frag;
        else
            fragmentSource = _fontConfig.distanceFieldEnabled ? label_distanceNormal_frag : label_normal_frag;
    } else if (_fontAtlas->getTexture(0)->getAlphaTextureName()) {
        fragmentSource = etc1_frag;
    }
    auto* programState = new backend::ProgramState(positionTextureColor_vert, fragmentSource);
    setProgramState(programState);
    // Gives up the reference that came with new, now that the label has taken the state over.
    programState->release();
}

void Label::setProgramState(backend::ProgramState* programState) {
    ENGINE_ASSERT(programState != nullptr, "programState should be set!");
    Node::setProgramState(programState);
    // Uniform locations belong to one program, so all are looked up again whenever it changes.
    // queueCommands uses them on clones of this state.
    _textureUniforms.locate(*programState);
    _mvpMatrixLocation = programState->getUniformLocation("u_MVPMatrix");
    _textColorLocation = programState->getUniformLocation("u_textColor");
    _effectColorLocation = programState->getUniformLocation("u_effectColor");
    _effectTypeLocation = programState->getUniformLocation("u_effectType");
    if (!_batchCommands.empty()) // their commands may be queued
        forgetQuads();
    _quadCommand.setProgramState(programState);
    _shadowQuadCommand.setProgramState(programState);
}

// Drawing

void Label::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    if (!_visible)
        return;
    if (_utf8Text.empty() && _children.empty()) {
        // The parent tells of its changes only once, and the next text must follow them.
        _transformUpdated = _normalizedPositionDirty = true;
        return;
    }
    updateDirtyContent();
    // Kept for getShadowTransform, which needs the parent's part of the transform separately.
    _parentTransform = parentTransform;
    Node::visit(renderer, parentTransform, parentFlags);
}

void Label::draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) {
    for (Sprite* sprite : _systemSprites)
        sprite->visit(renderer, transform, flags);
    if (_batchCommands.empty() || !_visibility.check(*renderer, transform, _contentSize, flags))
        return;

    // drawQuads and queueCommands pick their blending by this flag and not by _blendFunc, so it is
    // brought in line before anything is queued.
    setOpacityModifyRGB(_blendFunc != BlendFunc::ALPHA_NON_PREMULTIPLIED);
    // Moved letters must reach the atlas before it is copied for the shadow or uploaded.
    for (const auto& [index, letter] : _letters)
        letter->updateTransform();

    if (_currentLabelType != LabelType::TTF) {
        TextureAtlas* letters = _batchCommands.front()->atlas;
        // The shadow is queued first so that it lies beneath the letters. It also has to come
        // before the dirty mark is cleared, since that mark tells it to renew its copy.
        if (_shadowEnabled)
            drawBitmapShadow(renderer, flags);
        drawQuads(_quadCommand, renderer, letters, transform, flags);
        letters->setDirty(false); // drawing has asked for the quads, but changed none
        return;
    }

    const Color4F textColor(_textColor);
    // Both colours are the shadow's, so whichever of them the program uses, the shadow gets a
    // single colour.
    if (_shadowEnabled)
        queueCommands(renderer, SHADOW, getShadowTransform(), getShadowColor(), getShadowColor());
    if (_currentEffect == LabelEffect::OUTLINE)
        queueCommands(renderer, OUTLINE, transform, textColor, _effectColor);
    queueCommands(renderer, TEXT, transform, textColor, _effectColor);
}

Mat4 Label::getShadowTransform() const {
    Mat4 offset;
    Mat4::createTranslation(_shadowOffset.width, _shadowOffset.height, 0, &offset);
    // The offset stands between the parent's transform and the label's own, so it is measured in
    // the parent's space. A label turned by 90 degrees still throws its shadow in the same
    // direction.
    return _parentTransform * offset * getNodeToParentTransform();
}

void Label::drawBitmapShadow(Renderer* renderer, std::uint32_t flags) {
    TextureAtlas* letters = _batchCommands.front()->atlas;
    // Only a shadow with a colour of its own needs a copy of the quads; otherwise the letters'
    // atlas is drawn a second time at the shadow's place. If no copy could be made, the shadow is
    // left out.
    if (_shadowColor && (!_shadowAtlas || letters->isDirty()))
        updateShadowAtlas(letters);
    if (TextureAtlas* shadow = _shadowColor ? _shadowAtlas : letters)
        drawQuads(_shadowQuadCommand, renderer, shadow, getShadowTransform(), flags);
}

void Label::updateShadowAtlas(TextureAtlas* letters) {
    const std::int64_t count = letters->getTotalQuads();
    replaceDrawn(_shadowAtlas, TextureAtlas::createWithTexture(letters->getTexture(), count));
    if (!_shadowAtlas)
        return;
    _shadowAtlas->insertQuads(letters->getQuads(), 0, count);
    // The letters have colours of their own, so that the shadow's comes with the vertices.
    V3F_C4B_T2F_Quad* quads = _shadowAtlas->getQuads();
    for (std::int64_t i = 0; i < count; ++i) {
        // The two opacities multiply: 128 and 128 give 64. A hidden letter has 0 and keeps it, so
        // it casts no shadow.
        const auto opacity = static_cast<std::uint8_t>(quads[i].topLeft.color.a * _shadowColor->a / 255);
        setQuadColor(quads[i], vertexColor(Color3B(*_shadowColor), opacity));
    }
}

void Label::drawQuads(AtlasCommand& command, Renderer* renderer, TextureAtlas* atlas, const Mat4& transform,
                      std::uint32_t flags) {
    command.draw(renderer, atlas, atlas->getTotalQuads(), BlendFunc::forAlpha(_opacityModifyRGB),
                 _globalZOrder, transform, flags);
}

void Label::queueCommands(Renderer* renderer, int effectType, const Mat4& transform, const Color4F& textColor,
                          const Color4F& effectColor) {
    const Mat4 mvpMatrix = _director->getMatrix(PROJECTION_STACK) * transform;
    for (const auto& batch : _batchCommands) {
        // A batch whose upload fails is passed over, and the other pages are still drawn.
        if (!batch->upload())
            continue;
        CustomCommand& command = batch->commands[effectType];
        PipelineDescriptor& pipeline = command.getPipelineDescriptor();
        if (!pipeline.programState) {
            // Each command gets its own clone, made at first use. Shadow, outline and text of one
            // batch wait in the queue together, and with a shared state the last uniforms set
            // would apply to all three.
            pipeline.programState = _programState->clone();
            pipeline.setSpriteVertexLayout();
        }
        backend::ProgramState& programState = *pipeline.programState;
        programState.setUniform(_mvpMatrixLocation, mvpMatrix.m, sizeof mvpMatrix.m);
        programState.setUniform(_textColorLocation, &textColor, sizeof textColor);
        programState.setUniform(_effectColorLocation, &effectColor, sizeof effectColor);
        programState.setUniform(_effectTypeLocation, &effectType, sizeof effectType);
        _textureUniforms.setTexture(programState, batch->atlas->getTexture());
        command.init(_globalZOrder, BlendFunc::forAlpha(_opacityModifyRGB));
        renderer->addCommand(&command);
    }
}

} // namespace engine
