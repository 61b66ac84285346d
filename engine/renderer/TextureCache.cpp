/*
 * Maps keys to shared textures and fills the map either at once or through a loading thread. Both
 * ways use an AsyncStruct: load() decodes the file, and addLoaded() turns the result into a
 * texture and stores it. For asynchronous requests the main thread owns the structs in
 * _asyncStructQueue, while the loading thread takes plain pointers to them from _requestQueue. The
 * thread reports progress by raising _loadedCount, and a scheduled method on the main thread then
 * answers that many requests from the front. The thread must have ended before the structs are
 * destroyed.
 */
#include "engine/renderer/TextureCache.h"

#include "engine/base/Assert.h"
#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/director/Director.h"
#include "engine/director/Scheduler.h"
#include "engine/files/FileUtils.h"
#include "engine/images/Image.h"
#include "engine/math/Rect.h"
#include "engine/renderer/NinePatchImageParser.h"
#include "engine/renderer/Texture2D.h"

#include <algorithm>
#include <utility>

namespace engine {

namespace {

// Gives back one reference instead of deleting, because the cache may hold the object as well by
// the time the owner goes out of scope.
struct Release {
    void operator()(Ref* object) const { object->release(); }
};
template <class T>
using Owned = std::unique_ptr<T, Release>;

std::string fullPathOf(const std::string& name) {
    return FileUtils::getInstance()->fullPathForFilename(name);
}

void parseNinePatchImage(Image* image, Texture2D* texture, const std::string& path) {
    if (!NinePatchImageParser::isNinePatchImage(path))
        return;
    const NinePatchImageParser parser(image, Rect(0, 0, image->getWidth(), image->getHeight()), false);
    texture->addSpriteFrameCapInset(nullptr, parser.parseCapInset());
}

} // namespace

/// A file to be decoded. The images are made and released on the main thread; any thread can fill them.
struct TextureCache::AsyncStruct {
    explicit AsyncStruct(const std::string& fullPath) : filename(fullPath) {}

    void load() {
        loadSuccess = image->initWithImageFileThreadSafe(filename);
        // Only an ETC image looks for a second file. With the suffix "@alpha", the file "a.pkm" is
        // paired with "a.pkm@alpha".
        if (!loadSuccess || image->getFileType() != Image::Format::ETC || alphaFileSuffix.empty())
            return;
        const std::string alphaFile = filename + alphaFileSuffix;
        loadAlphaSuccess = FileUtils::getInstance()->isFileExist(alphaFile) &&
                           imageAlpha->initWithImageFileThreadSafe(alphaFile);
    }

    std::string filename;
    // Copied when the request is made, so a later change of the static suffix neither affects this
    // request nor races with the loading thread.
    std::string alphaFileSuffix = s_etc1AlphaFileSuffix;
    Callback callback;
    std::string callbackKey;
    Texture2D::PixelFormat pixelFormat = Texture2D::getDefaultAlphaPixelFormat();
    Owned<Image> image{new Image};
    Owned<Image> imageAlpha{new Image};
    bool loadSuccess = false;
    bool loadAlphaSuccess = false;
};

std::string TextureCache::s_etc1AlphaFileSuffix = "@alpha";

TextureCache::TextureCache() = default;

TextureCache::~TextureCache() {
    // The loading thread uses this object and the queued requests, so it must be joined before the
    // members are destroyed. Requests still waiting are dropped without a callback.
    waitForQuit();
    if (!_asyncStructQueue.empty())
        setCallBackScheduled(false);
}

std::string TextureCache::getDescription() const {
    return StringUtils::format("<TextureCache | Number of textures = %d>",
                               static_cast<int>(_textures.size()));
}

Texture2D* TextureCache::addImage(const std::string& path) {
    const std::string fullPath = fullPathOf(path);
    if (fullPath.empty())
        return nullptr;
    if (Texture2D* texture = _textures.at(fullPath))
        return texture;

    // The request lives on the stack and is decoded right here, so this call blocks until the file
    // is read and does not touch the queues.
    AsyncStruct request(fullPath);
    request.load();
    return addLoaded(request);
}

Texture2D* TextureCache::addImage(Image* image, const std::string& key) {
    ENGINE_ASSERT(image && image->getData(), "TextureCache: image MUST not be nil");
    if (Texture2D* texture = _textures.at(key))
        return texture;

    const Owned<Texture2D> texture(new Texture2D);
    if (!texture->initWithImage(image)) {
        log("engine: initWithImage failed!");
        return nullptr;
    }
    _textures.insert(key, texture.get());
    return texture.get();
}

// The cache is checked again because the texture may have arrived since the request was made. If
// one file is requested twice before it is decoded, the second request finds the texture of the
// first and its own image is discarded.
Texture2D* TextureCache::addLoaded(const AsyncStruct& request) {
    if (Texture2D* texture = _textures.at(request.filename))
        return texture;
    if (!request.loadSuccess)
        return nullptr;

    const Owned<Texture2D> texture(new Texture2D);
    if (!texture->initWithImage(request.image.get(), request.pixelFormat)) {
        log("engine: Couldn't create texture for file:%s in TextureCache", request.filename.c_str());
        return nullptr;
    }
    // A failure of the alpha image is not an error: the texture is then cached without one.
    if (request.loadAlphaSuccess) {
        const Owned<Texture2D> alphaTexture(new Texture2D);
        if (alphaTexture->initWithImage(request.imageAlpha.get(), request.pixelFormat))
            texture->setAlphaTexture(alphaTexture.get());
    }
    parseNinePatchImage(request.image.get(), texture.get(), request.filename);
    // The local owner gives up its reference on return, so the returned pointer lives on through
    // the reference that the cache holds.
    _textures.insert(request.filename, texture.get());
    return texture.get();
}

void TextureCache::addImageAsync(const std::string& path, const Callback& callback) {
    // The path serves as callback key exactly as given, not as full path, so unbindImageAsync
    // needs the same string.
    addImageAsync(path, callback, path);
}

void TextureCache::addImageAsync(const std::string& path, const Callback& callback,
                                 const std::string& callbackKey) {
    const std::string fullPath = fullPathOf(path);
    Texture2D* texture = _textures.at(fullPath);
    if (texture || fullPath.empty() || !FileUtils::getInstance()->isFileExist(fullPath)) {
        if (callback)
            callback(texture);
        return;
    }

    // The thread starts with the first request that needs it. After waitForQuit it is no longer
    // joinable, so the next request starts a new one, which first works through what was left in
    // _requestQueue.
    if (!_loadingThread.joinable()) {
        _needQuit = false;
        _loadingThread = std::thread(&TextureCache::loadImage, this);
    }
    if (_asyncStructQueue.empty())
        setCallBackScheduled(true);

    auto request = std::make_unique<AsyncStruct>(fullPath);
    request->callback = callback;
    request->callbackKey = callbackKey;
    {
        const std::lock_guard lock(_requestMutex);
        _requestQueue.push_back(request.get());
    }
    _sleepCondition.notify_one();
    // The thread may have decoded the request before this line. That does no harm, because
    // _loadedCount is read in addImageAsyncCallBack, on the same thread as this method.
    _asyncStructQueue.push_back(std::move(request));
}

void TextureCache::unbindImageAsync(const std::string& callbackKey) {
    // No lock is needed, because the loading thread does not touch the callback or its key.
    for (const auto& request : _asyncStructQueue)
        if (request->callbackKey == callbackKey)
            request->callback = nullptr;
}

void TextureCache::unbindAllImageAsync() {
    for (const auto& request : _asyncStructQueue)
        request->callback = nullptr;
}

void TextureCache::loadImage() {
    std::unique_lock lock(_requestMutex);
    while (true) {
        _sleepCondition.wait(lock, [this] { return _needQuit || !_requestQueue.empty(); });
        // Quitting comes before waiting requests, which stay in the queue.
        if (_needQuit)
            return;
        AsyncStruct* request = _requestQueue.front();
        _requestQueue.pop_front();

        // Decoding runs without the lock, so new requests can be queued meanwhile.
        lock.unlock();
        request->load();
        // The count goes up only after load() has finished, which makes the results visible to the
        // main thread. A single thread working in order means that with A, B and C queued and a
        // count of 2, A and B are the ones decoded.
        ++_loadedCount;
        lock.lock();
    }
}

void TextureCache::setCallBackScheduled(bool scheduled) {
    const auto selector = static_cast<TimerSelector>(&TextureCache::addImageAsyncCallBack);
    Scheduler* scheduler = Director::getInstance()->getScheduler();
    if (scheduled)
        scheduler->schedule(selector, this, 0, false);
    else
        scheduler->unschedule(selector, this);
}

void TextureCache::addImageAsyncCallBack(float) {
    while (_loadedCount > 0) {
        --_loadedCount;
        // The request leaves the queue before its callback runs, so the callback can add or unbind
        // requests without disturbing this loop.
        const std::unique_ptr<AsyncStruct> request = std::move(_asyncStructQueue.front());
        _asyncStructQueue.pop_front();

        Texture2D* texture = addLoaded(*request);
        if (texture) {
            // The callback may drop it from the cache.
            texture->retain();
            texture->autorelease();
        } else {
            log("engine: failed to call TextureCache::addImageAsync(%s)", request->filename.c_str());
        }
        if (request->callback)
            request->callback(texture);
    }
    if (_asyncStructQueue.empty())
        setCallBackScheduled(false);
}

void TextureCache::waitForQuit() {
    {
        const std::lock_guard lock(_requestMutex);
        // Set under the mutex, so the thread cannot miss the signal between testing the condition
        // and going to sleep.
        _needQuit = true;
    }
    _sleepCondition.notify_one();
    if (_loadingThread.joinable())
        _loadingThread.join();
}

bool TextureCache::reloadTexture(const std::string& fileName) {
    const std::string fullPath = fullPathOf(fileName);
    if (fullPath.empty())
        return false;
    Texture2D* texture = _textures.at(fullPath);
    if (!texture)
        return addImage(fullPath) != nullptr;

    const Owned<Image> image(new Image);
    // When the file cannot be decoded, the texture keeps its old content.
    return image->initWithImageFile(fullPath) && texture->initWithImage(image.get());
}

void TextureCache::renameTextureWithKey(const std::string& srcName, const std::string& dstName) {
    const std::string key = findKey(srcName);
    Texture2D* texture = _textures.at(key);
    const Owned<Image> image(new Image);
    if (!texture || !image->initWithImageFile(dstName) || !texture->initWithImage(image.get()))
        return;

    const std::string newKey = fullPathOf(dstName);
    if (newKey == key)
        return;
    // Inserting comes before erasing, since the cache may hold the only reference. If the new key
    // is taken, its texture stays and the renamed one just leaves the cache.
    if (!_textures.at(newKey))
        _textures.insert(newKey, texture);
    _textures.erase(key);
}

// The name is tried unchanged first, because textures made from an Image can have any key, not
// just a path.
std::string TextureCache::findKey(const std::string& name) const {
    return _textures.at(name) ? name : fullPathOf(name);
}

Texture2D* TextureCache::getTextureForKey(const std::string& key) const {
    return _textures.at(findKey(key));
}

void TextureCache::removeTextureForKey(const std::string& key) {
    _textures.erase(findKey(key));
}

void TextureCache::removeTexture(Texture2D* texture) {
    const auto entry = findTexture(texture);
    if (entry != _textures.end())
        _textures.erase(entry->first);
}

void TextureCache::removeAllTextures() {
    _textures.clear();
}

void TextureCache::removeUnusedTextures() {
    for (auto entry = _textures.begin(); entry != _textures.end();) {
        // The iterator moves on before the entry is erased, since erasing makes iterators to that
        // entry invalid.
        const auto& [key, texture] = *entry++;
        // A count of 1 means that only the cache's own reference is left.
        if (texture->getReferenceCount() == 1) {
            log("engine: TextureCache: removing unused texture: %s", key.c_str());
            _textures.erase(key);
        }
    }
}

Map<std::string, Texture2D*>::const_iterator TextureCache::findTexture(const Texture2D* texture) const {
    return std::find_if(_textures.begin(), _textures.end(),
                        [texture](const auto& entry) { return entry.second == texture; });
}

std::string TextureCache::getTextureFilePath(Texture2D* texture) const {
    const auto entry = findTexture(texture);
    return entry == _textures.end() ? "" : entry->first;
}

std::string TextureCache::getCachedTextureInfo() const {
    std::string info;
    std::size_t totalBytes = 0;
    for (const auto& [key, texture] : _textures) {
        const std::size_t width = texture->getPixelsWide();
        const std::size_t height = texture->getPixelsHigh();
        const std::size_t bitsPerPixel = texture->getBitsPerPixelForFormat();
        // Multiplying first keeps formats below 8 bits from becoming zero: 100 x 100 at 4 bits
        // gives 40000 / 8 = 5000 bytes, shown as 4 KB.
        const std::size_t bytes = width * height * bitsPerPixel / 8;
        totalBytes += bytes;
        info += StringUtils::format("\"%s\" rc=%lu id=%p %lu x %lu @ %ld bpp => %lu KB\n", key.c_str(),
                                    static_cast<unsigned long>(texture->getReferenceCount()),
                                    static_cast<const void*>(texture->getBackendTexture()), width, height,
                                    static_cast<long>(bitsPerPixel), bytes / 1024);
    }
    info +=
        StringUtils::format("TextureCache dumpDebugInfo: %ld textures, for %lu KB (%.2f MB)\n",
                            static_cast<long>(_textures.size()), totalBytes / 1024, totalBytes / 1048576.0);
    return info;
}

} // namespace engine
