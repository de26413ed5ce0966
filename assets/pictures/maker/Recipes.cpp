/*
 * Turns the name of a recipe into the routine that draws it. One fixed table pairs each name with
 * a free function from the included headers, and the lookup walks it from the top and hands back
 * the first match. Several names may share a routine: mode and modes both lead to drawModes,
 * toggle and smalltoggle to drawToggle, white and whiteicon to drawWhite. A new routine needs a
 * declaration in a header included here and an entry in the table before a row can use it.
 */
#include "Controls.h"
#include "Icons.h"
#include "Scenes.h"
#include "Signs.h"

/** Who draws what: the names stand in pictures.txt. */
Recipe findRecipe (const juce::String& name)
{
    // Holds plain pointers, so that the table can be constexpr and nothing is built at run time.
    // Each routine must therefore be a free function with just this signature; a lambda that
    // captures something wouldn't convert.
    struct Entry
    {
        // Compared whole, with upper and lower case kept apart: Knob doesn't find knob.
        const char* name;
        juce::Image (*draw) (const Row&);
    };

    // clang-format off
    static constexpr Entry entries[] =
    {
        { "toggle", drawToggle },          { "push", drawPush },              { "icon", drawIcon },
        { "power", drawPower },            { "letter", drawLetter },          { "tab", drawTab },
        { "articulation", drawArticulation }, { "filter", drawFilter },       { "effect", drawEffect },
        { "room", drawRoom },              { "library", drawLibrary },        { "modes", drawModes },
        { "mode", drawModes },             { "choice", drawChoice },          { "lane", drawLane },
        { "slot", drawSlot },              { "smalltoggle", drawToggle },     { "white", drawWhite },
        { "whiteicon", drawWhite },        { "whitetab", drawWhiteTab },      { "cursor", drawCursor },
        { "mark", drawMark },              { "marker", drawMarker },          { "spare", drawSpare },

        { "knob", drawKnob },              { "ampknob", drawAmpKnob },        { "fader", drawFader },
        { "wheel", drawWheel },            { "lever", drawLever },            { "rocker", drawRocker },
        { "slideswitch", drawSlideSwitch }, { "jewel", drawJewel },           { "led", drawLed },
        { "thumb", drawThumb },            { "meter", drawMeter },            { "point", drawPoint },
        { "pedal", drawPedal },            { "stringmarker", drawStringMarker }, { "arrow", drawArrow },
        { "bigarrow", drawBigArrow },      { "resizer", drawResizer },        { "eye", drawEye },
        { "padlock", drawPadlock },        { "detector", drawDetector },      { "key", drawKeyboardKey },
        { "dice", drawDice },              { "stepcircle", drawStepCircle },  { "stepsegments", drawStepSegments },
        { "stars", drawStars },            { "handle", drawHandle },          { "textbutton", drawTextButton },
        { "checkbox", drawCheckBox },      { "radiobutton", drawRadioButton }, { "makerlogo", drawMakerLogo },

        { "window", drawWindow },          { "stage", drawStage },            { "page", drawPage },
        { "effectpage", drawEffectPage },  { "captions", drawCaptions },      { "detectpanel", drawDetectPanel },
        { "chordboard", drawChordBoard },  { "stepgrid", drawStepGrid },      { "logo", drawLogo },
        { "mixer", drawMixer },            { "ampbar", drawAmpBar },          { "channel", drawChannel },

        { "guitar", drawGuitar },          { "headstock", drawHeadstock },    { "tuner", drawTuner },
        { "string", drawString },          { "harmonicinlays", drawHarmonicInlays }, { "selector", drawSelector },
        { "capo", drawCapo },              { "plectrum", drawPlectrum },

        { "faceplate", drawFaceplate },    { "cabinet", drawCabinet },        { "cabinetitem", drawCabinetItem },
        { "microphone", drawMicrophone },  { "microphoneitem", drawMicrophoneItem },
    };
    // clang-format on

    for (const auto& entry : entries)
        if (name == entry.name)
            return entry.draw;
    // An empty std::function throws std::bad_function_call when it is called, so the caller has to
    // test the result first.
    return {};
}
