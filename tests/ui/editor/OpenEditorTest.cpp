/*
 * The pixel at (1279, 639) is the last one of 1280 by 640, so painting has to reach the far
 * corner.
 */
#include "support/ui/OpenEditor.h"

namespace norx
{

TEST (Editor, OpensWithoutADisplayAndPaintsAllOfItself)
{
    OpenEditor open;
    open.driver.click ({ 2, 2 });
    EXPECT_TRUE (open.editor->isShowing());

    const auto picture = open.driver.savePicture ("editor");
    EXPECT_EQ (picture.getBounds(), juce::Rectangle<int> (1280, 640));
    EXPECT_TRUE (picture.getPixelAt (1279, 639).isOpaque());
}

}
