#include "support/ui/PageDriver.h"
#include "ui/kit/Screen.h"
#include "ui/kit/gl/OpenGLComponent.h"

#include <gtest/gtest.h>

namespace norx
{

namespace
{

juce::Image makeHalves (juce::Image::PixelFormat format, juce::Colour upper, juce::Colour lower)
{
    juce::Image image (format, 30, 20, true);
    image.clear ({ 30, 10 }, upper);
    image.clear ({ 0, 10, 30, 10 }, lower);
    return image;
}

/** Veils the lower half of the page, and reads back what was drawn. */
struct Veil : GLSubComponent
{
    explicit Veil (juce::OpenGLContext& context)
        : GLSubComponent (context, makeHalves (juce::Image::ARGB, {}, juce::Colour (0x80ffffff))) {}

    void render (float) override
    {
        using namespace juce::gl;

        for (const auto& [y, seen] : { std::pair (110, &upper), { 10, &lower } })
        {
            juce::uint32 pixel = 0;
            glReadPixels (10, y, 1, 1, GL_BGRA, GL_UNSIGNED_BYTE, &pixel);
            *seen = pixel;
        }
    }

    std::atomic<juce::uint32> upper { 0 }, lower { 0 };
};

struct Page : OpenGLComponent
{
    Page() : OpenGLComponent (makeHalves (juce::Image::RGB, juce::Colours::red, juce::Colours::blue))
    {
        setSize (180, 120);
        veil.setSize (180, 120);
        addAndMakeVisible (veil);
        addGLChild (veil);
    }

    ~Page() override        { stopOpenGL(); }

    Veil veil { getContext() };
};

bool isNear (juce::Colour a, juce::Colour b)
{
    return std::abs (a.getRed() - b.getRed()) + std::abs (a.getGreen() - b.getGreen())
         + std::abs (a.getBlue() - b.getBlue()) <= 6;
}

}

TEST (OpenGL, WithoutItThePicturesArePainted)
{
    Page page;
    const PageDriver driver (page);

    if (! hasDisplay())
        page.startOpenGL();

    EXPECT_FALSE (page.isOpenGLActive());
    EXPECT_EQ (driver.takePicture().getPixelAt (10, 10), juce::Colours::red);
    EXPECT_TRUE (isNear (driver.takePicture().getPixelAt (10, 110), juce::Colour (0xff8080ff)));
}

TEST (OpenGLOnScreen, DrawsWhatIsPaintedWithoutItAlsoAfterARestart)
{
    Page page;
    const PageDriver driver (page);

    for (int start = 0; start < 2; ++start)
    {
        page.veil.upper = page.veil.lower = 0;
        const auto painted = driver.takePicture();
        page.startOpenGL();

        if (! page.isOpenGLActive())
            GTEST_SKIP() << "This display has no OpenGL";

        EXPECT_TRUE (waitUntil ([&]
        {
            return isNear (juce::Colour (page.veil.upper), painted.getPixelAt (10, 10))
                && isNear (juce::Colour (page.veil.lower), painted.getPixelAt (10, 110));
        })) << std::hex << page.veil.upper << " " << page.veil.lower;

        page.stopOpenGL();
        EXPECT_FALSE (page.veil.isRenderingEnabled());
    }
}

}
