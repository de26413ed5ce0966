/*
 * These tests check the sizes, positions and colours that the shared look and feel objects give to
 * tooltips, combo boxes, menus, window buttons and scroll bars. Most call a look's functions
 * directly with chosen numbers. The looks and the language are shared by the whole process, so a
 * test that changes the language sets it again, and a tooltip has to be measured before it is
 * drawn. The sheet draws every one of its three looks into one picture and samples a few pixels.
 */
#include "base/Language.h"
#include "support/ui/PageDriver.h"
#include "ui/kit/looks/LabelLooks.h"
#include "ui/kit/looks/QvLookAndFeel.h"
#include "ui/kit/looks/QvLookAndFeelWhite.h"
#include "ui/kit/values/ComboBoxes.h"

#include <gtest/gtest.h>

namespace norx
{

using Area = juce::Rectangle<int>;

TEST (Looks, TheTooltipOpensTowardsTheMiddleAndPointsAtTheMouse)
{
    struct Case
    {
        juce::Point<int> mouse;
        bool right, low;
    };
    auto& look = getLookAndFeelV1();

    // The area is 800 by 600. x 400 is exactly the middle and still opens to the right, 401
    // already opens to the left. For the mouse at 790, 590 the tooltip ends at x 778 and y 584.
    for (const auto& [mouse, right, low] : { Case { { 400, 300 }, false, false },
                                             { { 401, 300 }, true, false },
                                             { { 10, 590 }, false, true },
                                             { { 790, 590 }, true, true } })
    {
        const auto bounds = look.getTooltipBounds ("Palm mute", mouse, { 800, 600 });
        EXPECT_EQ (right ? bounds.getRight() + 12 : bounds.getX() - 4, mouse.x);
        EXPECT_EQ (low ? bounds.getBottom() + 6 : bounds.getY() - 10, mouse.y);
        // createTooltipBalloon() gets only a size, so the corner it points to comes from the
        // getTooltipBounds() call just before. The body is 5 smaller each way, and a tooltip on
        // the left of or above the mouse is expected to start its body at 5.
        EXPECT_EQ (look.createTooltipBalloon (100, 50).getBounds().toNearestInt(),
                   Area (right ? 5 : 0, low ? 5 : 0, 95, 45));
    }

    // 450 characters can't fit on one line, so the text has to wrap within 434 pixels and the
    // whole tooltip must stay inside the area.
    const auto wordy = look.getTooltipBounds (juce::String::repeatedString ("word ", 90), { 300, 200 }, { 600, 400 });
    EXPECT_LE (wordy.getWidth(), 434);
    EXPECT_TRUE (Area (600, 400).contains (wordy));
}

TEST (Looks, AComboBoxLeavesRoomForItsArrowOrItsPictures)
{
    struct Case
    {
        const char* name;
        int width, labelWidth;
        float fontHeight;
    };
    juce::Label label;

    // Below a width of 60 the label takes everything; from 60 on, 20 pixels are kept free for the
    // arrow. The box named seqQuantizeBox is told apart by that name and gets the smaller font.
    for (const auto& [name, width, labelWidth, fontHeight] :
         { Case { "", 59, 59, 16 }, { "", 60, 40, 16 }, { "seqQuantizeBox", 80, 60, 14 } })
    {
        juce::ComboBox box (name);
        box.setSize (width, 20);
        getLookAndFeelV1().positionComboBoxText (box, label);
        EXPECT_EQ (label.getBounds(), Area (labelWidth, 20));
        EXPECT_FLOAT_EQ (label.getFont().getHeight(), fontHeight);
    }

    // This kind of box shows pictures, so the first look gives its label no room at all, while the
    // other look gives it the full width.
    QvComboBoxV1 pictures ({}, { .bounds = { 0, 0, 80, 20 } });
    getLookAndFeelV1().positionComboBoxText (pictures, label);
    EXPECT_TRUE (label.getBounds().isEmpty());
    getLookAndFeelNoLabel().positionComboBoxText (pictures, label);
    EXPECT_EQ (label.getBounds(), Area (80, 20));
}

TEST (Looks, AMenuIsAsWideAsTheTextThatItShows)
{
    auto& look = getLookAndFeelV1();
    // JUCE takes ownership of the new mappings, so they are not deleted here.
    juce::LocalisedStrings::setCurrentMappings (new juce::LocalisedStrings ("\"__copy\" = \"Copy the riff\"", false));

    // A menu text is translated before it is measured, and an ending "Win" is dropped first:
    // "__copyWin" is as wide as "Copy the riff". "Winter" shows that the letters count only at the
    // end.
    for (const auto& [text, shown] :
         { std::pair ("__copy", "Copy the riff"), { "__copyWin", "Copy the riff" }, { "Winter", "Winter" } })
    {
        int width = 0, height = 0;
        look.getIdealPopupMenuItemSize (text, false, 0, width, height);
        EXPECT_EQ (width, look.getPopupMenuItemFont (shown).getStringWidth (shown) + 44) << text;
        EXPECT_EQ (height, 24);
    }

    setLanguageByName ("Chinese");
    // Under Chinese the font is chosen by the text itself, so a chord name keeps another typeface
    // than an ideograph.
    EXPECT_NE (look.getPopupMenuItemFont ("Am7").getTypefacePtr(),
               look.getPopupMenuItemFont (juce::String::charToString (0x5173)).getTypefacePtr());
    // The language outlives this test, so it is set to English for those that follow.
    setLanguageByName ("English");
}

TEST (Looks, TitleButtonsOfWhiteWindows)
{
    juce::TextButton maximise, close;

    // In the window of width 900 named presetWindow, the close button ends 16 before the edge and
    // 10 lie between the buttons. In other windows they touch each other and the edge: 828 + 36 =
    // 864 and 864 + 36 = 900.
    for (const auto& [name, closeBounds, maximiseBounds] :
         { std::tuple ("presetWindow", Area (858, 22, 26, 26), Area (822, 22, 26, 26)),
           { "other", Area (864, 0, 36, 30), Area (828, 0, 36, 30) } })
    {
        juce::DocumentWindow window (name, juce::Colours::white, 0, false);
        window.setSize (900, 500);
        getLookAndFeelWhite().positionDocumentWindowButtons (window, 0, 0, 900, 30, nullptr, &maximise, &close, false);
        EXPECT_EQ (close.getBounds(), closeBounds);
        EXPECT_EQ (maximise.getBounds(), maximiseBounds);
    }
}

TEST (Looks, Sheet)
{
    struct Sheet : juce::Component
    {
        void paint (juce::Graphics& g) override
        {
            g.fillAll (juce::Colour (0xff505860));

            for (auto* look : std::initializer_list<juce::LookAndFeel*> { &getLookAndFeelV1(), &getLookAndFeelWhite(),
                                                                          &getLabelLookAndFeel() })
            {
                drawLook (g, *look);
                // setOrigin() counts from the present origin, so each look is drawn 140 lower than
                // the one before and three of them fill the 420 of the sheet.
                g.setOrigin (0, 140);
            }
        }

        static void drawLook (juce::Graphics& g, juce::LookAndFeel& look)
        {
            // Clips to the area and moves the origin to its corner, so that draw() can work from
            // 0, 0. The saved state puts both back when the lambda ends.
            const auto within = [&g] (Area area, auto draw) {
                const juce::Graphics::ScopedSaveState saved (g);
                g.reduceClipRegion (area);
                g.setOrigin (area.getPosition());
                draw (area.getWidth(), area.getHeight());
            };

            within ({ 10, 10, 150, 120 }, [&] (int width, int height) {
                look.drawPopupMenuBackground (g, width, height);
                look.drawPopupMenuSectionHeader (g, { width, 24 }, "Grid");

                // i starts at 1 because the section header takes the first 24 pixels. Item 1 is
                // ticked, item 2 highlighted and item 3 inactive, as their texts say.
                for (int i = 1; const auto* text : { "Ticked", "Highlighted", "Disabled", "Plain" })
                {
                    look.drawPopupMenuItem (g, { 0, 24 * i, width, 24 }, false, i != 3, i == 2, i == 1, false, text, {},
                                            nullptr, nullptr);
                    ++i;
                }
            });

            // The mouse sits near each corner of the area in turn, which brings out all four
            // directions of the balloon.
            for (const auto mouse : { juce::Point (170, 0), { 680, 0 }, { 170, 135 }, { 680, 135 } })
            {
                const juce::String tip ("Palm Mute\nLow velocity, deeper mute");
                // The argument is evaluated first, so the look knows the direction of this tooltip
                // when drawTooltip() runs.
                within (look.getTooltipBounds (tip, mouse, { 170, 0, 520, 140 }),
                        [&] (int width, int height) { look.drawTooltip (g, tip, width, height); });
            }

            juce::ScrollBar bar (true);
            bar.setLookAndFeel (&look);

            for (const auto hovered : { false, true })
                within ({ hovered ? 720 : 700, 10, 15, 120 }, [&] (int width, int height) {
                    look.drawScrollbar (g, bar, 0, 0, width, height, true, 20, 60, hovered, false);
                });
        }
    } sheet;

    setLanguageByName ("English");
    sheet.setSize (750, 420);
    const PageDriver driver (sheet);
    const auto picture = driver.savePicture ("looks");
    driver.savePicture ("looks-200", 2.0f);

    // The thumb begins at 20 and is 60 long inside a bar at y 10, so it covers y 30 to 90 and y 60
    // is its middle.
    EXPECT_EQ (picture.getPixelAt (707, 60), juce::Colour (0xff3c3c3c));
    EXPECT_EQ (picture.getPixelAt (727, 60), juce::Colour (0xff636363));        // under the mouse
    // The highlighted item covers y 58 to 82 of the first look, and x 150 lies to the right of its
    // text.
    EXPECT_EQ (picture.getPixelAt (150, 70), juce::Colour (0xffaae2f7));
}

}
