#pragma once

#include "engine/base/Map.h"
#include "engine/base/Ref.h"

#include <atomic>
#include <condition_variable>
#include <cstddef>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

namespace engine {

class Image;
class Texture2D;

/// Loads every image file once and shares its texture. The key of a file is its full path.
class TextureCache : public Ref {
public:
    using Callback = std::function<void(Texture2D*)>;

    TextureCache();
    ~TextureCache() override;

    /// An image may have its alpha channel in a second file, whose name has this suffix more.
    static const std::string& getETC1AlphaFileSuffix() { return s_etc1AlphaFileSuffix; }
    static void setETC1AlphaFileSuffix(const std::string& suffix) { s_etc1AlphaFileSuffix = suffix; }

    virtual std::string getDescription() const;

    /// Null when there is no such file or it is no image.
    Texture2D* addImage(const std::string& path);
    Texture2D* addImage(Image* image, const std::string& key);

    /// Decodes on a thread of its own. The callback gets the texture, or null, on the main thread, in the
    /// order of the requests; at once when the texture is there or the file isn't.
    virtual void addImageAsync(const std::string& path, const Callback& callback);
    void addImageAsync(const std::string& path, const Callback& callback, const std::string& callbackKey);
    /// The textures are loaded all the same.
    virtual void unbindImageAsync(const std::string& callbackKey);
    virtual void unbindAllImageAsync();

    /// Reads the file again, into the same texture.
    bool reloadTexture(const std::string& fileName);
    /// Moves the texture to another file.
    void renameTextureWithKey(const std::string& srcName, const std::string& dstName);

    /// Keys can be given as short names too.
    Texture2D* getTextureForKey(const std::string& key) const;
    void removeTextureForKey(const std::string& key);
    void removeTexture(Texture2D* texture);
    void removeAllTextures();
    /// Keeps those that someone else holds.
    void removeUnusedTextures();

    std::string getTextureFilePath(Texture2D* texture) const;
    std::string getCachedTextureInfo() const;

    /// Ends the loading thread, when the file that it is decoding is done.
    void waitForQuit();

private:
    struct AsyncStruct;

    std::string findKey(const std::string& name) const;
    Map<std::string, Texture2D*>::const_iterator findTexture(const Texture2D* texture) const;
    Texture2D* addLoaded(const AsyncStruct& request);
    void loadImage();
    void setCallBackScheduled(bool scheduled);
    void addImageAsyncCallBack(float dt);

    static std::string s_etc1AlphaFileSuffix;

    Map<std::string, Texture2D*> _textures;

    /// All requests that are not answered. The first _loadedCount of them are decoded.
    std::deque<std::unique_ptr<AsyncStruct>> _asyncStructQueue;
    std::atomic<std::size_t> _loadedCount = 0;

    std::thread _loadingThread;
    std::mutex _requestMutex; // guards the next two
    std::deque<AsyncStruct*> _requestQueue;
    bool _needQuit = false;
    std::condition_variable _sleepCondition;
};

} // namespace engine
