/*
 * These tests check that a page shows the same picture whether it is painted by software or drawn
 * by OpenGL. Each Part reads two pixels back after it has rendered and stores them in atomics,
 * because rendering may run on another thread than the test. The test then waits until those
 * pixels match a software picture of the same part.
 */
#include "support/ui/PageDriver.h"
#include "ui/kit/Screen.h"
#include "ui/kit/gl/OpenGLComponent.h"

#include <gtest/gtest.h>

namespace norx
{

namespace
{

// The 30 by 20 image fills a part of 180 by 120, so the colours meet at y 60. The samples at 10
// and 110 stay well away from the blended edge.
juce::Image makeHalves (juce::Colour upper, juce::Colour lower)
{
    juce::Image image (juce::Image::RGB, 30, 20, true);
    image.clear ({ 30, 10 }, upper);
    image.clear ({ 0, 10, 30, 10 }, lower);
    return image;
}

/** Reads back what was drawn. */
struct Part : GLSubComponent
{
    using GLSubComponent::GLSubComponent;

    void render (juce::Point<int> viewportSize) override
    {
        using namespace juce::gl;
        GLSubComponent::render (viewportSize);

        // OpenGL counts y from the bottom, so row 110 of 120 belongs to the upper half.
        for (const auto& [y, seen] : { std::pair (110, &upper), { 10, &lower } })
        {
            juce::uint32 pixel = 0;
            // BGRA bytes read as a little-endian integer give 0xAARRGGBB, the form that
            // juce::Colour takes.
            glReadPixels (10, y, 1, 1, GL_BGRA, GL_UNSIGNED_BYTE, &pixel);
            *seen = pixel;
        }
    }

    std::atomic<juce::uint32> upper { 0 }, lower { 0 };
};

struct Page : OpenGLComponent
{
    Page()
    {
        setSize (180, 120);

        for (auto* part : { &first, &second })
        {
            part->setSize (180, 120);
            addChildComponent (part);
        }

        show (first);
    }

    // Rendering must stop before the members go, since the parts are destroyed right after this
    // body while the context lives in the base class.
    ~Page() override { stopOpenGL(); }

    void show (Part& part)
    {
        setDrawnPart (part);
        first.setVisible (&part == &first);
        second.setVisible (&part == &second);
    }

    void newOpenGLContextCreated() override
    {
        OpenGLComponent::newOpenGLContextCreated();
        // Records whether the base class left the context current on this thread; the test below
        // expects that it did not.
        keepsContextCurrent = juce::OpenGLContext::getCurrentContext() != nullptr;
    }

    std::atomic<bool> keepsContextCurrent { false };
    Part first { getContext(), makeHalves (juce::Colours::red, juce::Colours::blue) },
        second { getContext(), makeHalves (juce::Colours::lime, juce::Colours::white) };
};

}

TEST (OpenGL, WithoutItThePicturesArePainted)
{
    Page page;
    const PageDriver driver (page);

    // Starting without a display must leave OpenGL inactive and the painted pictures intact.
    if (! hasDisplay())
        page.startOpenGL();

    EXPECT_FALSE (page.isOpenGLActive());
    EXPECT_EQ (driver.takePicture().getPixelAt (10, 10), juce::Colours::red);
    EXPECT_EQ (driver.takePicture().getPixelAt (10, 110), juce::Colours::blue);
}

TEST (OpenGLOnScreen, DrawsTheChosenPartAlsoAfterARestart)
{
    Page page;
    const PageDriver driver (page);

    // The second round shows that the parts can be drawn again after stopOpenGL(), with a context
    // started anew.
    for (int start = 0; start < 2; ++start)
    {
        page.startOpenGL();

        if (! page.isOpenGLActive())
            GTEST_SKIP() << "This display has no OpenGL";

        for (auto* part : { &page.first, &page.second })
        {
            // Clearing the old readings first makes sure that a match comes from a frame drawn
            // after this point.
            part->upper = part->lower = 0;
            page.show (*part);
            const auto painted = driver.takePicture();

            EXPECT_TRUE (waitUntil ([&] {
                return juce::Colour (part->upper) == painted.getPixelAt (10, 10)
                    && juce::Colour (part->lower) == painted.getPixelAt (10, 110);
            })) << std::hex
                << part->upper << " " << part->lower;
        }

        EXPECT_FALSE (page.keepsContextCurrent) << "a page that is left before its first frame would leave it behind";
        page.stopOpenGL();
    }
}

}
