/*
 * Stores uniform values and textures in main memory, apart for the vertex and fragment stages and
 * indexed by location, for the getters to hand out. The program itself is shared through
 * ProgramCache and retained here, so changing one object's values does not touch another's. A
 * setter picks the stages from the location, translates it for the vertex stage where both declare
 * the name, and then writes to each stage. Automatic bindings go to a static list of resolvers
 * shared by all instances.
 */
#include "engine/renderer/backend/ProgramState.h"

#include "engine/base/Assert.h"
#include "engine/base/Log.h"
#include "engine/renderer/backend/Program.h"
#include "engine/renderer/backend/ProgramCache.h"
#include "engine/renderer/backend/TextureBackend.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace engine::backend {

namespace {

// The index is the location, and maxLocation is one above the largest: values at 0 and 3 give four
// buffers, with 1 and 2 left as defaults. Samplers have a bufferSize of 0 and are skipped. The -1
// of a stage without values gives an empty list.
std::vector<UniformBuffer> makeUniformBuffers(const Program::UniformInfos& infos, int maxLocation) {
    std::vector<UniformBuffer> buffers(static_cast<std::size_t>(std::max(maxLocation, 0)));
    for (const auto& [name, info] : infos)
        if (info.bufferSize != 0)
            buffers[static_cast<std::size_t>(info.location)] = UniformBuffer(info);
    return buffers;
}

/// Puts a zero behind every three components. Only values that are whole are taken.
void convertUniformData(const UniformInfo& info, const char* source, std::size_t size,
                        std::vector<char>& data) {
    ENGINE_ASSERT(info.type >= 0 && info.type <= 2, "");
    const bool isBoolean = info.type == 2;
    const std::size_t component = isBoolean ? 1 : 4;
    const std::size_t columns = info.isMatrix ? 3 : 1;
    // Counts whole values in the source, so nothing behind size is read. For an array of four
    // vec3, 30 bytes hold 30 / 12 = 2 values, and the last 6 bytes are ignored.
    const std::size_t values =
        std::min<std::size_t>(static_cast<std::size_t>(info.count), size / (columns * 3 * component));

    // Zeroing first fills the padding and any array elements that were not given.
    data.assign(info.bufferSize, 0);
    // Each column moves from a step of three components to one of four: the second column of a
    // mat3 is read from byte 12 and written to byte 16.
    for (std::size_t column = 0; column < values * columns; ++column)
        std::memcpy(&data[column * 4 * component], source + column * 3 * component, 3 * component);
    if (isBoolean)
        for (char& value : data)
            value &= 1;
}

void setUniformData(std::vector<UniformBuffer>& buffers, int location, const void* data, std::size_t size) {
    // Also catches the -1 that vertexLocation returns when it finds nothing.
    if (location < 0 || static_cast<std::size_t>(location) >= buffers.size())
        return;
    UniformBuffer& buffer = buffers[static_cast<std::size_t>(location)];
    const UniformInfo& info = buffer.uniformInfo;
    static bool wasLogged = false; // the same object would fill the log, frame by frame
    if (size > info.bufferSize && !std::exchange(wasLogged, true))
        log("engine: WARNING: a value of %zu bytes was cut to the %u bytes of its uniform", size,
            info.bufferSize);
    // bufferSize includes the padding, so a value without padding is not cut by it: a mat3 comes
    // with 36 bytes and has room for 48.
    size = std::min<std::size_t>(size, info.bufferSize);
    const char* bytes = static_cast<const char*>(data);
    if (info.needsWidening)
        convertUniformData(info, bytes, size, buffer.data);
    else
        buffer.data.assign(bytes, bytes + size);
}

} // namespace

// Holds bare pointers in order of construction; the resolvers belong to whoever made them.
std::vector<ProgramState::AutoBindingResolver*> ProgramState::_customAutoBindingResolvers;

ProgramState::ProgramState(const std::string& vertexShader, const std::string& fragmentShader)
    : _program(ProgramCache::getInstance()->newProgram(vertexShader, fragmentShader)),
      _vertexUniformInfos(
          makeUniformBuffers(_program->getVertexUniformInfos(), _program->getMaxVertexLocation())),
      _fragmentUniformInfos(
          makeUniformBuffers(_program->getFragmentUniformInfos(), _program->getMaxFragmentLocation())) {
    // The cache hands out programs without a reference for the caller. This one keeps the program
    // alive even if the cache drops it.
    _program->retain();
}

// Ref is constructed afresh instead of copied, so the copy does not take over the other object's
// reference count.
ProgramState::ProgramState(const ProgramState& other)
    : Ref(),
      _program(other._program),
      _vertexUniformInfos(other._vertexUniformInfos),
      _fragmentUniformInfos(other._fragmentUniformInfos),
      _vertexTextureInfos(other._vertexTextureInfos),
      _fragmentTextureInfos(other._fragmentTextureInfos) {
    _program->retain();
}

ProgramState::~ProgramState() {
    _program->release();
}

ProgramState* ProgramState::clone() const {
    return new ProgramState(*this);
}

UniformLocation ProgramState::getUniformLocation(const std::string& uniform) const {
    return _program->getUniformLocation(uniform);
}

// A location shared by both stages carries the fragment's number, so the name is looked up by it
// and then used to ask the vertex stage. Values and samplers may have the same number, and
// isTexture tells them apart by bufferSize. If a value stands at 0 in the fragment stage and at 2
// in the vertex stage, the result is 2, even with a sampler at fragment location 0.
int ProgramState::vertexLocation(const UniformLocation& location, bool isTexture) const {
    if (location.shaderStage != ShaderStage::VERTEX_AND_FRAGMENT)
        return location.location;
    for (const auto& [name, info] : _program->getFragmentUniformInfos())
        if (_program->getUniformLocation(name) == location && (info.bufferSize == 0) == isTexture)
            return _program->getVertexUniformInfos().at(name).location;
    return -1;
}

void ProgramState::setUniform(const UniformLocation& location, const void* data, std::size_t size) {
    // The conditions exclude the opposite stage instead of naming their own, so
    // VERTEX_AND_FRAGMENT passes both and the value is written twice.
    if (location.shaderStage != ShaderStage::FRAGMENT)
        setUniformData(_vertexUniformInfos, vertexLocation(location, false), data, size);
    if (location.shaderStage != ShaderStage::VERTEX)
        setUniformData(_fragmentUniformInfos, location.location, data, size);
}

void ProgramState::setTexture(const UniformLocation& location, std::uint32_t slot, TextureBackend* texture) {
    // The spans point at the parameters themselves, so bindTextures must copy what it keeps.
    bindTextures(location, {&slot, 1}, {&texture, 1});
}

void ProgramState::setTextureArray(const UniformLocation& location, const std::vector<std::uint32_t>& slots,
                                   const std::vector<TextureBackend*>& textures) {
    ENGINE_ASSERT(slots.size() == textures.size(), "slots.size() == textures.size()");
    bindTextures(location, slots, textures);
}

void ProgramState::bindTextures(const UniformLocation& location, std::span<const std::uint32_t> slots,
                                std::span<TextureBackend* const> textures) {
    // Most objects set the same texture before every draw.
    const auto bind = [&](std::unordered_map<int, TextureInfo>& infos, int samplerLocation) {
        if (samplerLocation < 0)
            return;
        TextureInfo& info = infos[samplerLocation];
        // Compares in order, so the same textures in other slots count as a change. If nothing
        // differs, no new lists are built.
        if (!std::ranges::equal(info.slots, slots) || !std::ranges::equal(info.textures, textures))
            info = TextureInfo({slots.begin(), slots.end()}, {textures.begin(), textures.end()});
    };
    if (location.shaderStage != ShaderStage::FRAGMENT)
        bind(_vertexTextureInfos, vertexLocation(location, true));
    if (location.shaderStage != ShaderStage::VERTEX)
        bind(_fragmentTextureInfos, location.location);
}

void ProgramState::setCallbackUniform(const UniformLocation& location, const UniformCallback& callback) {
    // A later callback for the same location replaces the earlier one.
    _callbackUniforms[location] = callback;
}

bool ProgramState::setParameterAutoBinding(const std::string& uniformName, const std::string& autoBinding) {
    // Resolvers are asked in order of construction, and the first to return true ends the search.
    // With none registered the result is false. The list is being walked meanwhile, so
    // resolveAutoBinding must not create or destroy a resolver.
    return std::any_of(_customAutoBindingResolvers.begin(), _customAutoBindingResolvers.end(),
                       [&](AutoBindingResolver* resolver) {
                           return resolver->resolveAutoBinding(this, uniformName, autoBinding);
                       });
}

ProgramState::AutoBindingResolver::AutoBindingResolver() {
    _customAutoBindingResolvers.push_back(this);
}

ProgramState::AutoBindingResolver::~AutoBindingResolver() {
    // Without this, setParameterAutoBinding would call a resolver that no longer exists.
    std::erase(_customAutoBindingResolvers, this);
}

} // namespace engine::backend
