// Feeds damaged files to every picture decoder. With some pictures to start from in the folder "corpus":
//
//   build/fuzz/ImageFuzzer -max_total_time=600 corpus

#include "engine/images/Decoders.h"
#include "engine/images/Picture.h"

#include <cstddef>
#include <cstdint>
#include <cstdlib>

using namespace engine;

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const auto decodePvrFile = [](FileBytes file, Picture& picture) {
        return decodePvr(file, false, picture);
    };
    for (bool (*decode)(FileBytes, Picture&) :
         {decodePng, decodeJpeg, decodeTiff, decodeWebp, decodeEtc1, +decodePvrFile}) {
        Picture picture;
        if (decode({data, size}, picture) && (!picture.pixels || picture.mipmaps.empty()))
            std::abort();
    }
    return 0;
}
