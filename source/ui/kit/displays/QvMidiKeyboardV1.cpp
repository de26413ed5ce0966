#include "ui/kit/displays/QvMidiKeyboardV1.h"

#include "ui/kit/FrameStrip.h"
#include "ui/kit/Pictures.h"
#include "ui/kit/looks/Palette.h"
#include "ui/kit/looks/QvLookAndFeelV1.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

namespace
{

enum Skin { controlKeys, seaboardKeys, darkKeys, numSkins };

constexpr const char* skinPrefixes[] { "KB2", "KB3", "KB4" };
constexpr const char* typeColours[] { "Blue", "White", "Yellow", "Green", "Red", "Black" };

// By pitch class, C first.
constexpr const char* keyShapes[] { "W1", "B1", "W2", "B1", "W3", "W1", "B1", "W5", "B1", "W6", "B1", "W3" };
constexpr int keyOffsetsControl[] { 0, 11, 20, 35, 40, 60, 71, 80, 93, 100, 115, 120 };
constexpr int keyOffsetsDark[] { 0, 12, 20, 36, 40, 60, 72, 80, 94, 100, 116, 120 };

constexpr int octaveWidth = 140;
constexpr size_t whiteKey = 0, blackKey = 1;        // C and C sharp stand for their kinds

bool isBlack (int note) { return juce::MidiMessage::isMidiNoteBlack (note); }

juce::Image loadKeyImage (int skin, size_t type, int pitch)
{
    const auto* shape = skin == seaboardKeys && ! isBlack (pitch) ? keyShapes[whiteKey] : keyShapes[pitch];
    const auto name = juce::String (skinPrefixes[skin]) + typeColours[type] + shape + "_png";

    ImageData file;
    file.data = BinaryData::getNamedResource (name.toRawUTF8(), file.size);
    return getCachedImage (file);
}

}

QvMidiKeyboardV1::QvMidiKeyboardV1 (QvMidiKeyboardState& keyboardState, const int& skinSetting)
    : MidiKeyboardComponent (keyboardState, horizontalKeyboard), keys (keyboardState), skin (skinSetting)
{
    setKeyWidth (20.0f);
    setScrollButtonsVisible (false);
    setAvailableRange (QvMidiKeyboardState::lowNote, QvMidiKeyboardState::highNote);

    for (const auto id : { whiteNoteColourId, keySeparatorLineColourId, shadowColourId })
        setColour (id, juce::Colours::transparentBlack);

    applySkin();
    setSize ((int) getTotalKeyboardWidth(), 102);
}

QvMidiKeyboardV1::~QvMidiKeyboardV1() { keys.allNotesOff (getMidiChannel()); }

void QvMidiKeyboardV1::applySkin()
{
    repaint();

    if (! juce::isPositiveAndBelow (skin, (int) numSkins))
    {
        keyImages = {};
        return;
    }

    for (size_t type = 0; type < keyImages.size(); ++type)
        for (int pitch = 0; pitch < 12; ++pitch)
            keyImages[type][(size_t) pitch] = loadKeyImage (skin, type, pitch);

    const auto white = keyImages[0][whiteKey].getBounds().toFloat();
    const auto black = keyImages[0][blackKey].getBounds().toFloat();

    setBlackNoteLengthProportion (black.getHeight() / white.getHeight());
    setBlackNoteWidthProportion (skin == controlKeys ? 0.65f : black.getWidth() / white.getWidth());
    setSize ((int) getTotalKeyboardWidth(), keyImages[0][whiteKey].getHeight() / 4);
}

juce::Range<float> QvMidiKeyboardV1::getKeyPosition (int note, float widthOfKey) const
{
    const auto& offsets = skin == darkKeys ? keyOffsetsDark : keyOffsetsControl;
    auto start = (float) (note / 12 * octaveWidth + offsets[note % 12]);

    if (skin == darkKeys)
        return { start, start + (isBlack (note) ? 10.0f : 20.0f) };

    if (! isBlack (note))
        return { start, start + widthOfKey };

    if (skin == seaboardKeys)       // astride the gap between its neighbours
        start =
            getKeyPosition (note - 1, widthOfKey).getEnd() - (float) ((keyImages[0][blackKey].getWidth() / 2 + 1) / 2);

    return { start, start + widthOfKey * getBlackNoteWidthProportion() };
}

void QvMidiKeyboardV1::drawKey (int note, juce::Graphics& g, juce::Rectangle<float> area, bool isDown) const
{
    const auto type = keys.keyTypeAt (note);
    const FrameStrip strip (keyImages[(size_t) type][(size_t) (note % 12)], 2);
    const auto size = strip.getShownSize();
    const auto x = skin == darkKeys ? area.getX() : area.getCentreX() - (float) size.getWidth() / 2.0f;
    const auto y = skin == seaboardKeys && ! isBlack (note) ? 2 : 0;

    g.setOpacity (1.0f);
    strip.draw (g, isDown && type != QvMidiKeyboardState::noType ? 1 : 0, size.withPosition ((int) x, y));
}

void QvMidiKeyboardV1::drawWhiteNote (int note, juce::Graphics& g, juce::Rectangle<float> area, bool isDown, bool,
                                      juce::Colour, juce::Colour)
{
    drawKey (note, g, area, isDown);
}

void QvMidiKeyboardV1::drawBlackNote (int note, juce::Graphics& g, juce::Rectangle<float> area, bool isDown, bool,
                                      juce::Colour)
{
    drawKey (note, g, area, isDown);
}

void QvMidiKeyboardV1::mouseMove (const juce::MouseEvent& e)
{
    MidiKeyboardComponent::mouseMove (e);
    hoveredNote = getNoteAndVelocityAtPosition (e.position).note;
}

juce::String QvMidiKeyboardV1::getTooltip()
{
    return hoveredNote < 0 ? juce::String() : juce::translate (keys.keyCaption (hoveredNote));
}

//==============================================================================
QvMidiKeyboardComponentV1::QvMidiKeyboardComponentV1 (QvMidiKeyboardState& state, const int& skinSetting)
    : keyboard (state, skinSetting)
{
    setLookAndFeel (&getLookAndFeelV1());
    setViewedComponent (&keyboard, false);
    setScrollBarsShown (false, true, true, true);
}

void QvMidiKeyboardComponentV1::refreshSkin()
{
    constexpr int firstC = 24;

    keyboard.applySkin();
    setViewPosition ((int) keyboard.getKeyStartPosition (firstC), 0);
    repaint();
}

void QvMidiKeyboardComponentV1::paintOverChildren (juce::Graphics& g)
{
    g.setFont (baseFontSpec.createFont().withHeight (14.0f));
    g.setColour (Palette::strongOutline);

    for (int note = (keyboard.getRangeStart() + 11) / 12 * 12; note <= keyboard.getRangeEnd(); note += 12)
        g.drawText (juce::String (note / 12 - 2), (int) keyboard.getKeyStartPosition (note) - getViewPositionX(), 105,
                    (int) keyboard.getKeyWidth(), 15, juce::Justification::centred);
}

}
