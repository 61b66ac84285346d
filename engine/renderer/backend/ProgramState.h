#pragma once

#include "engine/base/Ref.h"
#include "engine/renderer/backend/TextureInfo.h"
#include "engine/renderer/backend/UniformBuffer.h"

#include <functional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

namespace engine::backend {

class Program;
class TextureBackend;

/// A program with the values and textures that one drawable object draws with.
class ProgramState : public Ref {
public:
    using UniformCallback = std::function<void(ProgramState*, const UniformLocation&)>;

    ProgramState(const std::string& vertexShader, const std::string& fragmentShader);
    ~ProgramState() override;

    /// Copies values and textures, but neither callbacks nor automatic bindings. The caller owns the copy.
    ProgramState* clone() const;

    Program* getProgram() const { return _program; }
    UniformLocation getUniformLocation(const std::string& uniform) const;

    /// size counts the bytes of the value without padding: 12 for a vec3, 36 for a mat3. Locations that are
    /// not valid are ignored, here and below.
    void setUniform(const UniformLocation& location, const void* data, std::size_t size);
    void setTexture(const UniformLocation& location, std::uint32_t slot, TextureBackend* texture);
    void setTextureArray(const UniformLocation& location, const std::vector<std::uint32_t>& slots,
                         const std::vector<TextureBackend*>& textures);

    /// The callback runs before each draw and may set the value.
    void setCallbackUniform(const UniformLocation& location, const UniformCallback& callback);

    void resetUniforms() {}

    /// Lets classes of their own fill uniforms that are bound to a name. Each stands in a list while it
    /// lives.
    class AutoBindingResolver {
    public:
        AutoBindingResolver();
        virtual ~AutoBindingResolver();

        /// True when the binding was dealt with.
        virtual bool resolveAutoBinding(ProgramState* programState, const std::string& uniform,
                                        const std::string& autoBinding) = 0;
    };

    /// Returns whether a resolver dealt with the binding.
    bool setParameterAutoBinding(const std::string& uniformName, const std::string& autoBinding);

    /// By location: values that stand at no location are not valid.
    const std::vector<UniformBuffer>& getVertexUniformInfos() const { return _vertexUniformInfos; }
    const std::vector<UniformBuffer>& getFragmentUniformInfos() const { return _fragmentUniformInfos; }
    const std::unordered_map<int, TextureInfo>& getVertexTextureInfos() const { return _vertexTextureInfos; }
    const std::unordered_map<int, TextureInfo>& getFragmentTextureInfos() const {
        return _fragmentTextureInfos;
    }
    std::unordered_map<UniformLocation, UniformCallback, UniformLocation>& getCallbackUniforms() {
        return _callbackUniforms;
    }

private:
    ProgramState(const ProgramState& other);

    void bindTextures(const UniformLocation& location, std::span<const std::uint32_t> slots,
                      std::span<TextureBackend* const> textures);

    /// Where the vertex stage has the uniform or texture: of what both stages declare, location is the
    /// fragment's.
    int vertexLocation(const UniformLocation& location, bool isTexture) const;

    Program* _program;
    std::vector<UniformBuffer> _vertexUniformInfos;
    std::vector<UniformBuffer> _fragmentUniformInfos;
    std::unordered_map<UniformLocation, UniformCallback, UniformLocation> _callbackUniforms;
    std::unordered_map<int, TextureInfo> _vertexTextureInfos;
    std::unordered_map<int, TextureInfo> _fragmentTextureInfos;

    static std::vector<AutoBindingResolver*> _customAutoBindingResolvers;
};

} // namespace engine::backend
