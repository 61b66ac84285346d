#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vertex.h"
#include "engine/renderer/CallbackCommand.h"
#include "engine/renderer/RenderPipelineCache.h"
#include "engine/renderer/RenderQueue.h"
#include "engine/renderer/Types.h"
#include "engine/renderer/backend/DepthStencilState.h"
#include "engine/renderer/backend/RenderPassDescriptor.h"
#include "engine/renderer/backend/Types.h"

#include <array>
#include <deque>
#include <vector>

namespace engine {

class CustomCommand;
class GroupCommand;
class GroupCommandManager;
class Mat4;
class Size;
class Texture2D;
class TrianglesCommand;

namespace backend {
class Buffer;
class CommandBuffer;
} // namespace backend

/// Collects the commands that nodes queue during a frame, sorts them and draws them in as few calls as it
/// can. State that it is given holds for all that is drawn afterwards, in this frame and the next ones; nodes
/// therefore change it from callback commands and put it back.
class Renderer {
public:
    static constexpr int DEFAULT_RENDER_QUEUE = 0;
    /// What one pair of vertex and index buffers holds.
    static constexpr unsigned int VBO_SIZE = 65536;
    static constexpr unsigned int INDEX_VBO_SIZE = VBO_SIZE * 3 / 2;

    Renderer();
    ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    /// Makes the GPU's objects; called once the window stands.
    void init();

    /// Commands are kept by pointer until render has run. None can be queued while it runs.
    void addCommand(RenderCommand* command);
    void addCommand(RenderCommand* command, int renderQueueID);
    void pushGroup(int renderQueueID);
    void popGroup();
    int createRenderQueue();
    GroupCommandManager* getGroupCommandManager() const { return _groupCommandManager; }

    void beginFrame();
    /// Executes what is queued. A frame can render several times.
    void render();
    void endFrame();
    /// Drops what is queued.
    void clean();

    void clearDrawStats() { _drawnBatches = _drawnVertices = 0; }
    void addDrawnBatches(long number) { _drawnBatches += number; }
    void addDrawnVertices(long number) { _drawnVertices += number; }
    long getDrawnBatches() const { return _drawnBatches; }
    /// Of indexed draws, the indices are counted.
    long getDrawnVertices() const { return _drawnVertices; }

    /// Whether the visiting camera can see a node of that size under that transform.
    bool checkVisibility(const Mat4& transform, const Size& size) const;

    void setDepthTest(bool value);
    bool getDepthTest() const { return _depthStencilDescriptor.depthTestEnabled; }
    void setDepthWrite(bool value) { _depthStencilDescriptor.depthWriteEnabled = value; }
    bool getDepthWrite() const { return _depthStencilDescriptor.depthWriteEnabled; }
    void setDepthCompareFunction(backend::CompareFunction function) {
        _depthStencilDescriptor.depthCompareFunction = function;
    }
    backend::CompareFunction getDepthCompareFunction() const {
        return _depthStencilDescriptor.depthCompareFunction;
    }

    /// Stencil settings hold for both faces.
    void setStencilTest(bool value);
    bool getStencilTest() const { return _depthStencilDescriptor.stencilTestEnabled; }
    void setStencilCompareFunction(backend::CompareFunction function, unsigned int ref,
                                   unsigned int readMask);
    void setStencilOperation(backend::StencilOperation stencilFailureOp,
                             backend::StencilOperation depthFailureOp,
                             backend::StencilOperation stencilDepthPassOp);
    void setStencilWriteMask(unsigned int mask);
    backend::StencilOperation getStencilFailureOperation() const {
        return _depthStencilDescriptor.frontFaceStencil.stencilFailureOperation;
    }
    backend::StencilOperation getStencilPassDepthFailureOperation() const {
        return _depthStencilDescriptor.frontFaceStencil.depthFailureOperation;
    }
    backend::StencilOperation getStencilDepthPassOperation() const {
        return _depthStencilDescriptor.frontFaceStencil.depthStencilPassOperation;
    }
    backend::CompareFunction getStencilCompareFunction() const {
        return _depthStencilDescriptor.frontFaceStencil.stencilCompareFunction;
    }
    unsigned int getStencilReadMask() const { return _depthStencilDescriptor.frontFaceStencil.readMask; }
    unsigned int getStencilWriteMask() const { return _depthStencilDescriptor.frontFaceStencil.writeMask; }
    unsigned int getStencilReferenceValue() const { return _stencilRef; }

    void setCullMode(backend::CullMode mode) { _cullMode = mode; }
    backend::CullMode getCullMode() const { return _cullMode; }
    void setWinding(backend::Winding winding) { _winding = winding; }
    backend::Winding getWinding() const { return _winding; }

    /// Viewport and scissor rectangle are in pixels.
    void setViewPort(int x, int y, unsigned int width, unsigned int height) {
        _viewport = {x, y, width, height};
    }
    const Viewport& getViewport() const { return _viewport; }
    void setScissorTest(bool enabled) { _scissorState.isEnabled = enabled; }
    bool getScissorTest() const { return _scissorState.isEnabled; }
    void setScissorRect(float x, float y, float width, float height) {
        _scissorState.rect = {x, y, width, height};
    }
    const ScissorRect& getScissorRect() const { return _scissorState.rect; }

    /// Null stands for the attachment of the window. The caller keeps the textures alive as long as they are
    /// set.
    void setRenderTarget(RenderTargetFlag flags, Texture2D* colorAttachment, Texture2D* depthAttachment,
                         Texture2D* stencilAttachment);
    RenderTargetFlag getRenderTargetFlag() const { return _renderTargetFlag; }
    Texture2D* getColorAttachment() const { return _colorAttachment; }
    Texture2D* getDepthAttachment() const { return _depthAttachment; }
    Texture2D* getStencilAttachment() const { return _stencilAttachment; }

    /// Queues the clearing of those attachments that are set when it is executed.
    void clear(ClearFlag flags, const Color4F& color, float depth, unsigned int stencil, float globalOrder);
    const Color4F& getClearColor() const { return _clearColor; }
    ClearFlag getClearFlag() const { return _clearFlag; }

private:
    struct ScissorState {
        ScissorRect rect;
        bool isEnabled = false;
    };

    struct StateBlock {
        bool depthTest = false;
        bool depthWrite = false;
        backend::CullMode cullMode = backend::CullMode::NONE;
    };

    struct ClearCommand : CallbackCommand {
        ClearFlag flags = attachment::NONE;
        Color4F color;
        float depth = 0;
        unsigned int stencil = 0;
    };

    /// Pairs of buffers for triangles. A frame fills one after the other.
    class TriangleCommandBufferManager {
    public:
        ~TriangleCommandBufferManager();

        void init() { createBuffer(); }
        void prepareNextBuffer();
        void putbackAllBuffers() { _currentBufferIndex = 0; }
        backend::Buffer* getVertexBuffer() const { return _vertexBufferPool[_currentBufferIndex]; }
        backend::Buffer* getIndexBuffer() const { return _indexBufferPool[_currentBufferIndex]; }

    private:
        void createBuffer();

        std::size_t _currentBufferIndex = 0;
        std::vector<backend::Buffer*> _vertexBufferPool;
        std::vector<backend::Buffer*> _indexBufferPool;
    };

    /// A run of triangles commands of one material, drawn with the state of the last one.
    struct TriBatchToDraw {
        const TrianglesCommand* cmd;
        unsigned int indicesToDraw;
        unsigned int offset; // of the first index in the index buffer
    };

    void visitRenderQueue(const RenderQueue& queue);
    void doVisitRenderQueue(const std::vector<RenderCommand*>& commands);
    void processRenderCommand(RenderCommand* command);
    void processGroupCommand(const GroupCommand* command);
    void pushStateBlock();
    void popStateBlock();

    void useCurrentBuffers();
    void queueTriangles(const TrianglesCommand* command);
    void fillVerticesAndIndices(const TrianglesCommand* command);
    void drawBatchedTriangles();

    void beginRenderPass(const RenderCommand* command);
    void setRenderPipeline(const PipelineDescriptor& pipelineDescriptor);
    void drawCustomCommand(const CustomCommand* command);
    void executeClear(const ClearCommand& command);

    backend::CommandBuffer* _commandBuffer = nullptr;
    bool _isRendering = false;
    long _drawnBatches = 0;
    long _drawnVertices = 0;

    // A callback can create a queue while another is executed, so queues must not move.
    std::deque<RenderQueue> _renderGroups;
    std::vector<int> _commandGroupStack{DEFAULT_RENDER_QUEUE};
    std::vector<StateBlock> _stateBlockStack;
    GroupCommandManager* _groupCommandManager;

    // Queued triangles wait in these arrays, to be drawn from the current buffers, behind those that the
    // frame drew from there before.
    std::array<V3F_C4B_T2F, VBO_SIZE> _verts;
    std::array<unsigned short, INDEX_VBO_SIZE> _indices;
    std::vector<TriBatchToDraw> _triBatchesToDraw;
    unsigned int _queuedVertexCount = 0;
    unsigned int _queuedIndexCount = 0;
    unsigned int _drawnVertexCount = 0;
    unsigned int _drawnIndexCount = 0;
    TriangleCommandBufferManager _triangleCommandBufferManager;
    backend::Buffer* _vertexBuffer = nullptr;
    backend::Buffer* _indexBuffer = nullptr;

    RenderPipelineCache _pipelines;
    backend::RenderPassDescriptor _renderPassDescriptor;
    backend::DepthStencilDescriptor _depthStencilDescriptor;
    unsigned int _stencilRef = 0;
    backend::CullMode _cullMode = backend::CullMode::NONE;
    backend::Winding _winding = backend::Winding::COUNTER_CLOCK_WISE;
    Viewport _viewport;
    ScissorState _scissorState;

    RenderTargetFlag _renderTargetFlag = attachment::COLOR;
    Texture2D* _colorAttachment = nullptr;
    Texture2D* _depthAttachment = nullptr;
    Texture2D* _stencilAttachment = nullptr;

    ClearFlag _clearFlag = attachment::NONE;
    Color4F _clearColor = Color4F::BLACK;
    std::deque<ClearCommand> _clearCommands; // used again in every frame
    std::size_t _queuedClearCommands = 0;
};

} // namespace engine
