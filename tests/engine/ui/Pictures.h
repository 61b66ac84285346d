#pragma once

#include "engine/director/Director.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureCache.h"
#include "engine/ui/Widget.h"
#include "tests/support/Canvas.h"
#include "tests/support/PixelArt.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace engine::ui {

/// For tests that give pictures to widgets and look at what they draw. Ends the director after each.
class PictureTest : public testing::Test {
protected:
    ~PictureTest() override {
        Director::getInstance()->end();
        Director::getInstance()->mainLoop();
    }

    /// The path of a file with that picture, which is not smoothed when it is drawn larger.
    std::string file(const PixelArt& art) {
        const std::string path = _folder.path(std::to_string(++_files) + ".png");
        savePicture(art, path);
        Director::getInstance()->getTextureCache()->addImage(path)->setAliasTexParameters();
        return path;
    }

    /// What the node draws within its own size.
    static PixelArt look(Node* node) {
        node->setAnchorPoint(Vec2::ZERO);
        const Size size = node->getContentSize();
        return paint(*node, static_cast<int>(size.width), static_cast<int>(size.height));
    }

    /// Whether the lower left pixel is the grey of pure red.
    static bool looksGrayedRed(Node* node) {
        node->setAnchorPoint(Vec2::ZERO);
        Canvas canvas(1, 1);
        canvas.draw(*node);
        canvas.render();
        return canvas.pixel(0, 0) == Color4B(54, 54, 54, 255);
    }

    const std::string FONT =
        std::filesystem::absolute("resources/fonts/mplus-TESTFLIGHT-063/mplus-1c-regular.ttf");
    /// Each of the nine slices is one pixel.
    const PixelArt NINE = {"RGB", "CWM", "YKR"};
    const PixelArt NINE_STRETCHED = {"RGGGB", "CWWWM", "CWWWM", "YKKKR"};

private:
    TemporaryFolder _folder;
    int _files = 0;
};

} // namespace engine::ui
