#include "platform/metal/Buffer.h"

#include "platform/metal/Device.h"

#include <epoxy/gl.h>

namespace metal {

Buffer::Buffer(std::size_t length) {
    glGenBuffers(1, &_name);
    glBindBuffer(GL_COPY_WRITE_BUFFER, _name);
    glBufferData(GL_COPY_WRITE_BUFFER, static_cast<GLsizeiptr>(length), nullptr, GL_DYNAMIC_DRAW);
}

Buffer::~Buffer() {
    Device::discard([name = _name] { glDeleteBuffers(1, &name); });
}

void Buffer::write(const void* bytes, std::size_t offset, std::size_t length) {
    glBindBuffer(GL_COPY_WRITE_BUFFER, _name);
    glBufferSubData(GL_COPY_WRITE_BUFFER, static_cast<GLintptr>(offset), static_cast<GLsizeiptr>(length),
                    bytes);
}

void Buffer::copyFrom(const Buffer& source, std::size_t offset, std::size_t length) {
    glBindBuffer(GL_COPY_READ_BUFFER, source._name);
    glBindBuffer(GL_COPY_WRITE_BUFFER, _name);
    glCopyBufferSubData(GL_COPY_READ_BUFFER, GL_COPY_WRITE_BUFFER, static_cast<GLintptr>(offset),
                        static_cast<GLintptr>(offset), static_cast<GLsizeiptr>(length));
}

} // namespace metal
