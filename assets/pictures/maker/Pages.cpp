/*
 * Paints the still pictures of the interface: backgrounds, page panels, captions, the chord board,
 * the step grid, the logo and the amp's mixer. A function that takes a Row returns a picture of
 * that row's size, and some read the row's arguments to choose a page, group, language or symbol.
 * Coordinates are in shown pixels, with two image pixels to each. The window and stage are
 * computed point by point through fillPixels, the pages go through newPage and a scale of 2, and
 * the rest through drawFrames, which sets that scale itself. Many wells take their place from the
 * bounds in the ui headers, while other positions are plain numbers to be kept in step by hand.
 */
#include "Light.h"
#include "Panels.h"
#include "Scenes.h"

#include "ui/editor/amp/CabinetBounds.h"
#include "ui/editor/main/MainPageBounds.h"
#include "ui/performance/StrummerBounds.h"

using juce::Colour;
using juce::Graphics;
using norx::Bounds;
namespace Colours = juce::Colours;

namespace
{

// The last argument clears the picture, so whatever a page leaves unpainted stays transparent.
juce::Image newPage (const Row& row) { return { juce::Image::ARGB, row.width, row.height, true }; }

/** Fills an opaque picture point by point; a grain of half a step keeps the slopes free of bands. */
template <typename Light>
juce::Image fillPixels (const Row& row, const Light& light)
{
    // Not cleared, because the loop below writes every pixel.
    juce::Image image (juce::Image::RGB, row.width, row.height, false);
    juce::Image::BitmapData pixels (image, juce::Image::BitmapData::writeOnly);
    for (int y = 0; y < row.height; ++y)
        for (int x = 0; x < row.width; ++x)
        {
            // Light functions work in shown pixels: image column 2559 is asked for as x = 1279.5.
            const Vec c = light ((float) x * 0.5f, (float) y * 0.5f);
            const float grain = noise (x, y);
            // The cast cuts off the fraction, so 0.5 gives 127 without grain and 128 with a grain
            // of 0.5. Clamping comes first, since converting a float outside the byte's range is
            // undefined.
            const auto byte = [grain] (float v) { return (juce::uint8) std::clamp (v * 255.0f + grain, 0.0f, 255.0f); };
            *reinterpret_cast<juce::PixelRGB*> (pixels.getPixelPointer (x, y)) = [&] {
                // PixelRGB knows the platform's order of red, green and blue, so the bytes are set
                // through it and not by position. It has no alpha and ignores the 255.
                juce::PixelRGB p;
                p.setARGB (255, byte (c.x), byte (c.y), byte (c.z));
                return p;
            }();
        }
    return image;
}

}

//======================================================================================================================
juce::Image drawWindow (const Row& row)
{
    // a dim studio wall with a pool of light behind the neck
    return fillPixels (row, [] (float x, float y) {
        // The pool is an ellipse round (560, 205). At one full radius, such as x = 1320 on that
        // height, it has fallen to exp (-1.6), about 0.2.
        const float dx = (x - 560.0f) / 760.0f, dy = (y - 205.0f) / 250.0f;
        const float pool = std::exp (-1.6f * (dx * dx + dy * dy));
        const float wall = 0.125f - 0.055f * limit (y / 640.0f) + 0.012f * (clouds (x * 0.004f, y * 0.006f, 3) - 0.5f);
        // Darkens both sides alike: 1 at x = 640, still 0.965 at x = 320 and 0.72 at x = 0 or
        // 1280. Without abs the odd power would brighten the left side.
        const float edge = 1.0f - 0.28f * std::pow (std::abs (x - 640.0f) / 640.0f, 3.0f);
        const float v = (wall + 0.135f * pool) * edge;
        // Rows are sampled every half pixel, so the dark line takes y = 48 and 48.5 and the light
        // one 49 and 49.5: exactly two image rows each.
        const float line = std::abs (y - 48.25f) < 0.5f ? -0.035f : std::abs (y - 49.25f) < 0.5f ? 0.018f : 0.0f;
        const float bar = y < 48.0f ? -0.03f * ramp (0.0f, 48.0f, y) : 0.0f;
        return Vec { 0.98f, 1.02f, 1.06f } * (v + line * edge + bar);
    });
}

juce::Image drawStage (const Row& row)
{
    // lamps high above a stage; the picture is dark towards both ends, however wide the window
    return fillPixels (row, [] (float x, float y) {
        // Runs from -1 at x = 0 through 0 at 1280 to 1 at 2560.
        const float middle = (x - 1280.0f) / 1280.0f;
        Vec light {};
        const auto add = [&] (float lampX, float lean, float width, Vec colour) {
            // A lamp hangs at y = -30, above the picture, and its beam moves sideways by lean for
            // each pixel down. With side = 1 the first lamp starts at 1460 and is centred on
            // 1358.5 at y = 260.
            const float depth = (y + 30.0f) / 290.0f, centre = lampX + lean * (y + 30.0f);
            // The beam widens with depth. The 0.15 gives it some width at the lamp itself and
            // keeps the divisor above zero: for a width of 150 it is about 38 at y = 0 and 172.5
            // at y = 260.
            const float across = (x - centre) / (width * (0.15f + depth));
            light = light + colour * (std::exp (-across * across * 2.2f) * (1.0f - 0.65f * limit (depth)));
        };
        for (const float side : { -1.0f, 1.0f })
        {
            // Multiplying position and lean by side mirrors the lamps, and the negative lean turns
            // both halves inwards.
            add (1280 + side * 180, side * -0.35f, 150, Vec { 0.10f, 0.15f, 0.19f });
            add (1280 + side * 470, side * -0.9f, 130, Vec { 0.02f, 0.12f, 0.18f });
            add (1280 + side * 820, side * -1.3f, 120, Vec { 0.13f, 0.07f, 0.02f });
        }
        // A band of light centred on y = 246. It drops to about 0.61 of its strength 16 pixels
        // above or below, and to about 0.11 at the far left and right.
        const float floor =
            std::exp (-0.5f * std::pow ((y - 246.0f) / 16.0f, 2.0f)) * std::exp (-2.2f * middle * middle);
        light = light + Vec { 0.07f, 0.09f, 0.11f } * floor + Vec { 0.055f, 0.06f, 0.066f };
        // max keeps the base from going negative beyond the ends, where a fractional power would
        // give NaN. Halfway out, at middle = 0.5, about 0.79 of the light is left.
        const float ends = std::pow (std::max (0.0f, 1.0f - middle * middle), 0.8f);
        // Below y = 262 the light drops to 30 percent at once, which draws the stage's front edge.
        return light * (ends * (y > 262.0f ? 0.3f : 1.0f));
    });
}

//======================================================================================================================
namespace
{

void drawMainPage (Graphics& g)
{
    using namespace norx::MainPageBounds;
    // Rectangles are x, y, width and height. The two panels of this page cover y = 14 to 156 and
    // 164 to 306, with 12 pixels free at either side of a page 1280 wide.
    drawPanel (g, { 12, 14, 1256, 142 });
    for (const float x : { 314.0f, 499.0f, 668.0f, 779.0f, 967.0f, 1098.0f })
        drawGroove (g, x, 26, 118);

    for (int i = 0; i < 3; ++i)
    {
        drawWell (g, area (levelValue (i)));
        drawWell (g, area (noiseValue (i)));
        for (const auto& fader : { levelFader (i), noiseFader (i) }) // marks beside the faders
            for (int mark = 0; mark <= 6; ++mark)
            {
                // Seven marks, from 8 to 65.9 pixels below the fader's top. Marks 0, 3 and 6 are
                // longer and brighter.
                const float y = (float) fader.y + 8.0f + (float) mark * 9.65f, length = mark % 3 == 0 ? 5.0f : 3.0f;
                g.setColour (Colour (mark % 3 == 0 ? 0x55ffffff : 0x30ffffff));
                // Subtracting length makes the left marks grow outwards, so both sides keep the
                // same gap of 3 pixels to the fader.
                g.fillRect ((float) fader.x - 3.0f - length, y, length, 0.7f);
                g.fillRect ((float) fader.right() + 3.0f, y, length, 0.7f);
            }
    }
    for (const auto& value : { panValue, doublingValue, capoValue })
        drawWell (g, area (value));
    drawWell (g, area (outputMeter, 7), 4);

    drawPanel (g, { 12, 164, 1256, 142 });
    drawWell (g, area (keyboard, 3), 4, 0.6f);
    for (const auto& wheel : { pitchBend, vibrato })
        drawWell (g, area (wheel, 5), 6, 0.5f);
    // The signs and the marks below have fixed positions, while the wells follow pitchBend and
    // vibrato. Moving a wheel means moving these too.
    drawSign (g, "curverelease", { 50, 174, 18, 18 }, Palette::dim, 1.1f);
    drawSign (g, "curvevibrato", { 91, 174, 18, 18 }, Palette::dim, 1.1f);
    g.setColour (Palette::dim); // the wheels' middle
    g.fillRect (43.0f, 234.6f, 4.0f, 0.8f);
    g.fillRect (72.0f, 234.6f, 4.0f, 0.8f);
}

void drawStrummerPage (Graphics& g)
{
    using namespace norx::StrummerBounds;
    // The three panels are 5 pixels apart: 40 to 316, 321 to 636 and 641 to 1249.
    drawPanel (g, { 40, 12, 276, 294 });
    drawPanel (g, { 321, 12, 315, 294 });
    drawPanel (g, { 641, 12, 608, 294 });
    for (int i = 0; i < 6; ++i)
        drawWell (g, area (strumValue (i)));
    for (const auto& value : { swingValue, quantizeBox, timeSignatureBox, tempo, defaultVelocity })
        drawWell (g, area (value));
    drawWell (g, area (chordMap, 2), 3, 0.25f);
    drawWell (g, { 974, 30, 130, 100 }, 3, 0.35f); // number and name of the pattern
    // Horizontal grooves given as x, y and width. A dark line with a light one right below it,
    // each one image pixel high, looks cut into the panel.
    for (const auto& [x, y, w] : { std::tuple (52.0f, 146.0f, 252.0f), std::tuple (974.0f, 139.0f, 262.0f) })
    {
        g.setColour (Colour (0x60000000));
        g.fillRect (x, y - 4.0f, w, 0.5f);
        g.setColour (Colour (0x1cffffff));
        g.fillRect (x, y - 3.5f, w, 0.5f);
    }
}

void drawTabPage (Graphics& g)
{
    drawPanel (g, { 12, 12, 1256, 294 });
    const juce::Rectangle<float> sheet (34, 26, 1212, 228);
    // Six faint layers form the sheet's shadow. Where all overlap the black adds up to about 0.31,
    // and it thins outwards as fewer layers reach. The sheet must be filled afterwards to cover
    // the middle.
    for (int i = 6; i > 0; --i)
    {
        g.setColour (Colours::black.withAlpha (0.06f));
        g.fillRoundedRectangle (sheet.expanded ((float) i).translated (0, 2), 4);
    }
    g.setGradientFill (
        juce::ColourGradient::vertical (Colour (0xfff7f5ee), sheet.getY(), Colour (0xffe9e6da), sheet.getBottom()));
    g.fillRoundedRectangle (sheet, 3);
    g.setColour (Colour (0xffffffff));
    g.fillRect (sheet.getX() + 2, sheet.getY(), sheet.getWidth() - 4, 0.7f);
    for (const float x : { 195.0f, 292.0f, 991.0f, 1088.0f })
        drawWell (g, { x, 274, 60, 26 });
    drawWell (g, { 362, 274, 120, 26 });
}

}

juce::Image drawPage (const Row& row)
{
    auto image = newPage (row);
    Graphics g (image);
    // The picture is measured in image pixels, so this scale lets the page functions draw in shown
    // ones.
    g.addTransform (juce::AffineTransform::scale (2.0f));
    const auto page = row.argument (0);
    // Any argument other than "main" or "tab" gives the strummer page.
    page == "main" ? drawMainPage (g) : page == "tab" ? drawTabPage (g) : drawStrummerPage (g);
    return image;
}

//======================================================================================================================
juce::Image drawCaptions (const Row& row)
{
    // Both languages share one entry, so a caption keeps its place when the language changes. The
    // strings are UTF-8.
    struct Caption
    {
        int centre; // on the page
        int row; // of captions, 109 shown pixels apart
        const char* english;
        const char* chinese;
    };
    namespace Main = norx::MainPageBounds;
    namespace Strummer = norx::StrummerBounds;

    // clang-format off
    static const std::vector<Caption> main {
        { Main::levelFader (0).centreX(), 0, "DIRECT", "直接" },   { Main::levelFader (1).centreX(), 0, "STEREO", "立体声" },
        { Main::levelFader (2).centreX(), 0, "MASTER", "总音量" }, { Main::panKnob.centreX(), 0, "PAN", "声像" },
        { Main::doublingKnob.centreX(), 0, "DOUBLING", "双轨" },   { Main::capoKnob.centreX(), 0, "CAPO", "变调夹" },
        { Main::noiseFader (0).centreX(), 0, "RELEASE", "释放" },  { Main::noiseFader (1).centreX(), 0, "FX", "效果" },
        { Main::noiseFader (2).centreX(), 0, "FRETS", "品噪" },    { Main::fingerNoise.centreX(), 0, "FINGERS", "指噪" },
        { 1033, 0, "PLAYING", "演奏" } };
    // clang-format on
    static const std::vector<Caption> strum { { Strummer::strumKnob (0).centreX(), 0, "STRUM TIME", "扫弦时间" },
                                              { Strummer::strumKnob (1).centreX(), 0, "RELEASE", "释放" },
                                              { Strummer::strumKnob (2).centreX(), 0, "NOISE", "拨弦噪声" },
                                              { Strummer::strumKnob (3).centreX(), 1, "TIME ±", "时间随机" },
                                              { Strummer::strumKnob (4).centreX(), 1, "EACH STRING ±", "每弦随机" },
                                              { Strummer::strumKnob (5).centreX(), 1, "VELOCITY ±", "力度随机" } };
    static const std::vector<Caption> pattern { { Strummer::patternKnob (0).centreX(), 0, "SWING", "摇摆" },
                                                { Strummer::patternKnob (1).centreX(), 0, "QUANTIZE", "量化" },
                                                { Strummer::patternKnob (2).centreX(), 0, "TIME SIG.", "拍号" } };
    static const std::vector<Caption> chord { { Strummer::detectedRoot.centreX(), 0, "ROOT", "根音" },
                                              { Strummer::detectedType.centreX(), 0, "TYPE", "类型" },
                                              { Strummer::detectedBass.centreX(), 0, "BASS", "低音" },
                                              { Strummer::detectedTreble.centreX(), 0, "TREBLE", "高音" },
                                              { Strummer::detectedPosition.centreX(), 0, "POS.", "把位" } };

    const auto kind = row.argument (0);
    const bool chinese = row.argument (1) == "cn";
    // This choice and the one of place below must test the same kinds, or captions would be
    // shifted by another group's origin. An unknown kind means the chord group in both.
    const auto& captions = kind == "main" ? main : kind == "strum" ? strum : kind == "pattern" ? pattern : chord;
    const auto& place = kind == "main"    ? Main::captions
                      : kind == "strum"   ? Strummer::strumCaptions
                      : kind == "pattern" ? Strummer::patternCaptions
                                          : Strummer::chordCaptions;

    // Capturing by reference is fine because the frames are drawn before drawFrames returns. The
    // frame number is unused, so all frames are alike.
    return drawFrames (row, [&] (Graphics& g, int) {
        g.setFont (chinese ? getFace (Face::chinese, 12.5f)
                           : getFace (Face::condensed, 11.5f).withExtraKerningFactor (0.02f));
        const float height = kind == "main" ? 20.0f : 15.0f;
        for (const auto& caption : captions)
        {
            // Takes the centre from page to picture coordinates and puts 50 pixels on either side.
            // The caption centred on 1033 has a box from 983 to 1083 on the page, before place.x
            // is taken off.
            const juce::Rectangle<float> box ((float) (caption.centre - place.x) - 50, 109.0f * (float) caption.row,
                                              100, height);
            g.setColour (Palette::text.withMultipliedAlpha (0.82f));
            // fromUTF8 is needed for the Chinese words and for the ± sign, as a plain char string
            // is read as ASCII.
            g.drawText (juce::String::fromUTF8 (chinese ? caption.chinese : caption.english), box,
                        juce::Justification::centred, false);
        }
    });
}

juce::Image drawDetectPanel (const Row& row)
{
    using namespace norx::StrummerBounds;
    return drawFrames (row, [] (Graphics& g, int) {
        g.setGradientFill (juce::ColourGradient::vertical (Colour (0xff303437), 0, Colour (0xff1d2022), 127));
        // The inset of 0.5 lets the outline, one pixel wide and centred on its path, fit within
        // 303 by 127.
        g.fillRoundedRectangle (0.5f, 0.5f, 302, 126, 4);
        g.setColour (Colour (0x30ffffff));
        g.drawRoundedRectangle (0.5f, 0.5f, 302, 126, 4, 1);
        // The fields are laid out on the page, so the panel's origin is taken off first.
        for (const auto& field : { detectedRoot, detectedType, detectedBass, detectedTreble, detectedPosition })
            drawWell (g, area (field.moved (-detectPanel.x, -detectPanel.y)));
    });
}

juce::Image drawChordBoard (const Row& row)
{
    return drawFrames (row, [] (Graphics& g, int) {
        g.setGradientFill (juce::ColourGradient::vertical (Colour (0xff4a2a1a), 0, Colour (0xff2a160d), 61));
        g.fillRect (20, 0, 483, 61);
        // The fixed seed, started anew for each frame, gives every frame the same wood. Otherwise
        // the grain would jump between frames.
        juce::Random grain (7);
        for (int i = 0; i < 90; ++i)
        {
            g.setColour (Colours::black.withAlpha (0.12f));
            g.fillRect (20.0f + 470.0f * grain.nextFloat(), 61.0f * grain.nextFloat(),
                        40.0f + 60.0f * grain.nextFloat(), 0.5f);
        }
        // Each x lies midway between two fret wires: for fret 3 it is 72, between the wires at 62
        // and 82.
        for (const int fret : { 3, 5, 7, 9, 12, 15, 17, 19, 21, 24 })
        {
            g.setColour (Colour (0x9ce8e2d2));
            const float x = 20.0f * (float) fret + 12.0f;
            // Frets 12 and 24 get two dots, centred on y = 18.5 and 42.5, and the others one on
            // 30.5. Strings are 12 pixels apart from 0.5, so all dots sit between two strings.
            if (fret % 12 != 0)
                g.fillEllipse (x - 2.6f, 27.9f, 5.2f, 5.2f);
            else
                for (const float y : { 15.9f, 39.9f })
                    g.fillEllipse (x - 2.6f, y, 5.2f, 5.2f);
        }
        for (int fret = 1; fret <= 24; ++fret)
        {
            const float x = 22.0f + 20.0f * (float) fret;
            g.setColour (Colour (0x70000000));
            // The shadow goes first, and the wire then covers its left part, leaving 0.9 pixels
            // visible on the right.
            g.fillRect (x + 0.2f, 0.0f, 1.2f, 61.0f);
            g.setColour (Colour (0xffb4bac0));
            g.fillRect (x - 0.7f, 0.0f, 1.2f, 61.0f);
        }
        // The nut ends at 22.5, round the place where the wire of fret 0 would be. It comes before
        // the strings so that they run over it.
        g.setGradientFill (juce::ColourGradient::horizontal (Colour (0xfff4eddb), 19, Colour (0xffb9ae94), 22.5f));
        g.fillRect (19.0f, 0.0f, 3.5f, 61.0f);
        for (int string = 0; string < 6; ++string)
        {
            const float y = 12.0f * (float) string + 0.5f, width = 0.7f + 0.12f * (float) string;
            g.setColour (Colour (0x60000000));
            g.fillRect (20.0f, y + 0.8f, 483.0f, 0.6f);
            g.setColour (string < 3 ? Colour (0xffd8dde2) : Colour (0xffcbbfa8));
            // Keeps the last string inside the board's 61 pixels: centred on 60.5 and 1.3 wide, it
            // would end at 61.15, so its top moves from 59.85 to 59.7.
            g.fillRect (2.0f, juce::jmin (y - width * 0.5f, 61.0f - width), 501.0f, width);
        }
    });
}

juce::Image drawStepGrid (const Row& row)
{
    return drawFrames (row, [] (Graphics& g, int) {
        g.setColour (Colour (0xff16181a));
        g.fillRect (0, 0, 288, 224);
        // Sixteen columns of 18 and fourteen lanes of 16 fill the 288 by 224 exactly. Cells are
        // one pixel smaller each way, so the dark ground shows as grid lines. Lanes 8 to 13 take a
        // slight accent tint.
        for (int lane = 0; lane < 14; ++lane)
            for (int column = 0; column < 16; ++column)
            {
                // all columns alike: the page marks the beats, which have three or four
                const Colour cell = fade (Colour (0xff34383b), Palette::accent, lane >= 8 ? 0.07f : 0.0f);
                const juce::Rectangle<float> r ((float) column * 18.0f + 0.5f, (float) lane * 16.0f + 0.5f, 17, 15);
                g.setGradientFill (juce::ColourGradient::vertical (cell.darker (0.18f), r.getY(), cell, r.getBottom()));
                g.fillRoundedRectangle (r, 1.5f);
            }
    });
}

juce::Image drawLogo (const Row& row)
{
    return drawFrames (row, [] (Graphics& g, int) {
        // four letters from one pen; the X is a plucked string
        const juce::PathStrokeType pen (4.6f, juce::PathStrokeType::mitered, juce::PathStrokeType::butt);
        juce::Path letters;
        // Turns a pen line into an outline and gathers it in letters, so that one gradient can run
        // over all of them.
        const auto stroke = [&] (const juce::Path& p) {
            juce::Path s;
            pen.createStrokedPath (s, p, {}, 4.0f);
            letters.addPath (s);
        };
        // The paths are centre lines, and the pen adds 2.3 on each side. Horizontal strokes at 4
        // and 26.7 therefore reach 1.7 and 29, the heights where upright strokes end bluntly.
        juce::Path n, o, r;
        n.startNewSubPath (63, 29);
        n.lineTo (63, 4);
        n.lineTo (65.4f, 4);
        n.lineTo (87.6f, 26.7f);
        n.lineTo (90, 26.7f);
        n.lineTo (90, 1.7f);
        o.addRoundedRectangle (107, 4, 31, 22.7f, 8);
        r.startNewSubPath (155, 29);
        r.lineTo (155, 4);
        r.lineTo (173, 4);
        r.cubicTo (183.5f, 4, 183.5f, 18, 173, 18);
        r.lineTo (155, 18);
        r.startNewSubPath (169, 18);
        r.lineTo (182.5f, 29);
        for (const auto& letter : { n, o, r })
            stroke (letter);
        // The strokes of the X stay apart: x1 joins the steel letters, while x2 is drawn last,
        // over them, in the glowing accent.
        juce::Path x1, x2;
        x1.startNewSubPath (195, 2);
        x1.lineTo (219, 28.7f);
        x2.startNewSubPath (219, 2);
        x2.lineTo (195, 28.7f);
        stroke (x1);

        g.setColour (Colour (0x80000000));
        g.fillPath (letters, juce::AffineTransform::translation (0, 1.4f));
        juce::ColourGradient steel (Colour (0xffffffff), 0, 2, Colour (0xff9aa2a8), 0, 29, false);
        // Two stops close together, at about y = 15.5 and 16.6, make a sharp step from light to
        // dark, like a reflection in metal.
        steel.addColour (0.5, Colour (0xffd6dbdf));
        steel.addColour (0.54, Colour (0xffa9b1b7));
        g.setGradientFill (steel);
        // With this rule overlapping strokes stay filled, as where the leg of the R meets its
        // bowl. An even-odd fill would leave holes there.
        letters.setUsingNonZeroWinding (true);
        g.fillPath (letters);
        juce::Path accent;
        pen.createStrokedPath (accent, x2, {}, 4.0f);
        drawGlowing (g, accent, Palette::accent);

        g.setFont (getFace (Face::medium, 9.5f).withExtraKerningFactor (0.42f));
        g.setColour (Palette::dim);
        g.drawText ("ELECTRIC GUITAR", juce::Rectangle<float> (4, 33, 276, 11), juce::Justification::centred, false);
    });
}

//======================================================================================================================
juce::Image drawMixer (const Row& row)
{
    using namespace norx::CabinetBounds;
    return drawFrames (row, [] (Graphics& g, int) {
        // Starting at 8 leaves room for the panel's shadow, which spreads beyond its edge.
        drawPanel (g, { 8, 8, 330, 368 });
        for (int channel = 0; channel < numChannels; ++channel)
        {
            // Mixer bounds are page positions, and this makes them relative to the mixer's corner.
            const auto local = [channel] (const Bounds& b) { return area (b.moved (-mixer.x, -mixer.y)); };
            // Grooves stand left of a channel, so the first one has none.
            if (channel > 0)
                drawGroove (g, local (name (channel)).getX() - 4.8f, 14, 356);
            const auto bars = local (meter (channel));
            // A meter has two bars, each 3 wide, at its left and right edges. The margin of 1.2
            // makes each well 5.4 wide.
            drawWell (g, bars.withWidth (3).expanded (1.2f), 1, 0.6f);
            drawWell (g, bars.withLeft (bars.getRight() - 3).expanded (1.2f), 1, 0.6f);
            for (int db = 0; db <= 60; db += 10)
            {
                // A linear scale from 0 at the top to 60 at the bottom, so 30 falls in the middle.
                // Marks 0, 30 and 60 are brighter.
                const float y = bars.getY() + bars.getHeight() * (float) db / 60.0f;
                g.setColour (Colour (db % 30 == 0 ? 0x66ffffff : 0x34ffffff));
                g.fillRect (bars.getX() + 6, y, 6.0f, 0.5f);
                g.fillRect (bars.getRight() - 12, y, 6.0f, 0.5f);
            }
        }
    });
}

juce::Image drawAmpBar (const Row& row)
{
    return drawFrames (row, [] (Graphics& g, int) {
        g.setGradientFill (juce::ColourGradient::vertical (Colour (0xff3a3e41), 0, Colour (0xff1b1d1f), 50));
        g.fillRect (0, 0, 1280, 50);
        g.setColour (Colour (0xff0b0c0d));
        g.fillRect (0.0f, 0.0f, 1280.0f, 0.5f);
        g.setColour (Colour (0x50ffffff));
        g.fillRect (0.0f, 0.5f, 1280.0f, 0.5f);
        // Two wells per meter, one above the other. Only x follows the bounds; heights and width
        // are fixed here.
        for (const auto& meter : { norx::CabinetBounds::inputMeter, norx::CabinetBounds::outputMeter })
            for (const float y : { 10.0f, 28.0f })
                drawWell (g, { (float) meter.x, y, 153, 12 }, 1, 0.5f);
        // A corner of 13, half the height, makes the ends fully round.
        drawWell (g, { 765, 12, 120, 26 }, 13, 0.4f);
    });
}

juce::Image drawChannel (const Row& row)
{
    // Any other argument gives the plug.
    const bool room = row.argument (0) == "room";
    return drawFrames (row, [room] (Graphics& g, int) {
        g.setGradientFill (juce::ColourGradient::vertical (Colour (0xff46494c), 0, Colour (0xff202224), 56));
        g.fillRoundedRectangle (0.5f, 0.5f, 55, 55, 4);
        g.setColour (Colour (0x34ffffff));
        g.drawRoundedRectangle (0.5f, 0.5f, 55, 55, 4, 1);
        g.setColour (Palette::text);
        const juce::PathStrokeType pen (1.8f, juce::PathStrokeType::curved, juce::PathStrokeType::rounded);
        juce::Path p;
        if (room) // two microphones high in a corner
        {
            // The rectangle is the far wall, and lines from its four corners towards the tile's
            // edges give the depth.
            p.addRectangle (17, 14, 22, 18);
            p.startNewSubPath (17, 32);
            p.lineTo (9, 44);
            p.startNewSubPath (39, 32);
            p.lineTo (47, 44);
            p.startNewSubPath (17, 14);
            p.lineTo (9, 9);
            p.startNewSubPath (39, 14);
            p.lineTo (47, 9);
            g.setColour (Palette::dim);
            g.strokePath (p, juce::PathStrokeType (1.1f));
            g.setColour (Palette::text);
            for (const float x : { 21.5f, 29.5f })
            {
                g.fillRoundedRectangle (x, 21, 5, 9, 2.5f);
                // The offset of 1.8 centres a stem 1.4 wide under a body 5 wide.
                g.fillRect (x + 1.8f, 30.0f, 1.4f, 12.0f);
            }
            g.fillRect (20.0f, 41.4f, 16.0f, 1.6f);
        }
        else // a jack plug and its cable
        {
            g.fillRoundedRectangle (8, 25, 12, 6, 1);
            g.fillRect (20.0f, 23.5f, 1.6f, 9.0f);
            g.fillRoundedRectangle (22.4f, 21.5f, 15, 13, 2.4f);
            p.startNewSubPath (37.5f, 28);
            p.cubicTo (52, 28, 50, 44, 38, 43);
            p.cubicTo (30, 42, 30, 46, 24, 46);
            g.strokePath (p, pen);
            // Painted last in the tile's dark colour, this cuts a ring into the plug's tip.
            g.setColour (Colour (0xff202224));
            g.fillRect (12.0f, 25.0f, 1.0f, 6.0f);
        }
    });
}
