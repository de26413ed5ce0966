#include "ui/performance/strum/ChordArea.h"

#include "base/SharedTables.h"
#include "base/engine/ParameterIndex.h"
#include "core/strumming/ChordBank.h"
#include "performance/chords/ChordTables.h"
#include "performance/generators/StrumGrid.h"
#include "riff/player/QvRiffer.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/buttons/PlainToggles.h"
#include "ui/kit/values/ComboBoxes.h"
#include "ui/performance/StrummerBounds.h"
#include "ui/performance/strum/ChordSlotControls.h"
#include "ui/performance/strum/StrumPageParts.h"

namespace norx
{

namespace
{
using namespace BinaryData;
namespace At = StrummerBounds;

constexpr int slotsPerPage = 12, transposition = "S-Transpose"_param;

juce::StringArray getTypeLabels()
{
    juce::StringArray labels;
    for (const auto& type : chordTypes)
        labels.add (type.label);
    return labels;
}

void setAllVisible (const std::vector<juce::Component*>& components, bool visible)
{
    for (auto* component : components)
        component->setVisible (visible);
}

}

ChordArea::ChordArea (juce::Component& page, const StrummerContext& contextToUse)
    : context (contextToUse), chordMap (chord, [this] { return context.riffer.getOpenStringPitches(); }),
      controls (page, context.controls), bankWindows (page, context.presets, PresetKind::ChordBank)
{
    chordMap.onChange = [this] { context.strum.setChord (shownSlot, chord); };
    viewport.setOpaque (false);
    viewport.setBounds (At::chordMap);
    scrollBar.setBounds (At::chordMapScrollBar);
    scrollBar.scrollOver (chordMap);
    page.addAndMakeVisible (viewport);
    page.addAndMakeVisible (scrollBar);

    addDetectedChord();
    for (int slot = 0; slot < ChordBank::numSlots; ++slot)
        addSlot (slot);
    addBankControls();

    applyChordMode();
}

void ChordArea::addSlot (int slot)
{
    const auto font = getStrumPageFont (13.0f);
    auto& shownTogether = slotPages[(size_t) (slot / slotsPerPage)];

    const auto addField = [&] (Bounds bounds, int parameter, const juce::StringArray& names) {
        auto& field = controls.add<ChordPopupIndexButton> ({ noPicture, bounds, nullptr, parameter }, names);
        field.setFont (font);
        field.onParameterChange = [this] { showChord(); };
        shownTogether.push_back (&field);
        return &field;
    };

    auto& select = controls.add<ChordSelectButton> ({ noPicture, At::chordSelect (slot), nullptr, Param::chordIndex },
                                                    slotGroup, slot);
    select.setFont (font);
    select.onParameterChange = [this] { showChord(); };
    select.setTitle ("Chord " + juce::String (slot + 1));
    describeControl (select, "Switch to Chord " + juce::String (slot + 1) + "(Strum Mode Note "
                                 + noteNameTable[slot % 12] + juce::String (slot / 12 + 1) + ")");
    shownTogether.push_back (&select);

    auto* root = addField (At::chordRoot (slot), ChordBank::rootParameter (slot), toStringArray (noteNameTable));
    auto* type = addField (At::chordType (slot), ChordBank::typeParameter (slot), getTypeLabels());
    auto* position =
        addField (At::chordPosition (slot), ChordBank::positionParameter (slot), toStringArray (chordPositions));

    // Frets that were set by hand belong to the chord that they were set for. As "User" they may be any.
    for (auto* field : { root, type })
        field->writeInstead = [this, field, type, position] (float value) {
            const bool isOtherChord =
                value != field->getParameterValue() && ! (field == type && (int) value == ChordShape::userType);
            if (isOtherChord && (int) position->getParameterValue() == ChordShape::customPosition)
            {
                position->setIndex (0);
                context.parameters.setParameterFromControl (position->getParameterIndex(), 0.0f, position);
            }
            context.parameters.setParameterFromControl (field->getParameterIndex(), value, field);
        };
}

void ChordArea::addDetectedChord()
{
    const auto notes = toStringArray (noteNamesWithNone);
    // clang-format off
    const std::pair<ControlSpec, juce::StringArray> fields[]
    {
        { { noPicture, At::detectedRoot,     "strumDetectChordRoot", Param::detectedRoot },     notes },
        { { noPicture, At::detectedType,     "strumDetectChordType", Param::detectedType },     getTypeLabels() },
        { { noPicture, At::detectedBass,     "ChordBassNoteC",       Param::detectedBass },     notes },
        { { noPicture, At::detectedTreble,   "ChordTrebleNoteC",     Param::detectedTreble },   notes },
        { { noPicture, At::detectedPosition, "strumDetectChordPos",  Param::detectedPosition },
          toStringArray (chordPositions) }
    };
    // clang-format on

    whileDetecting.push_back (&controls.add<DetectBgComponent> ({ noPicture, At::detectPanel }));

    for (const auto& [row, names] : fields)
    {
        auto& field = controls.add<ChordPopupIndexButton> (row, names);
        field.setFont (getStrumPageFont (19.0f));
        field.setEnabled (false);
        field.setMouseCursor (juce::MouseCursor::NormalCursor);
        field.onParameterChange = [this] { showChord(); };
        whileDetecting.push_back (&field);
    }
}

void ChordArea::addBankControls()
{
    controls.add<FXStateButton> ({ StrummerButtonDetect_png, At::chordMode, "ChordModeC", Param::chordMode })
        .onParameterChange = [this] { applyChordMode(); };

    auto& transpose = controls.add<FXComboBox> ({ IconSelection_png, At::transpose, "TransposeC", transposition },
                                                toStringArray (transpositions));
    transpose.onParameterChange = [this] { showChord(); };

    auto& load = controls.add<FXClickButton> ({ TabButtonLoad_png, At::chordLoad, "ChordLoadC" });
    load.onClick = [this] { bankWindows.confirmDiscard ([this] { bankWindows.showBrowser(); }); };

    auto& save = controls.add<FXClickButton> ({ StrummerButtonSave_png, At::chordSave, "ChordSaveC" });
    save.onClick = [this] { bankWindows.showSaveDialog(); };
    bankWindows.onSaved = [this] { chordBankSaved(); };

    auto& turn = controls.add<QvIndexButton> ({ noPicture, At::chordPage, "ChordPageC", Param::chordPage },
                                              juce::StringArray (chordPageNames.data(), (int) chordPageNames.size()));
    turn.setFont (getStrumPageFont (16.0f));
    turn.setTextColour (Palette::accent);
    turn.enableHoverOverlay();
    turn.onParameterChange = [this] { applyChordMode(); };

    whileSelecting = { &transpose, &load, &save, &turn };
}

//==============================================================================
bool ChordArea::isDetecting() const { return context.parameters.parameterInt (Param::chordMode) != 0; }

void ChordArea::applyChordMode()
{
    const auto detects = isDetecting();

    for (size_t page = 0; page < slotPages.size(); ++page)
        setAllVisible (slotPages[page], ! detects && (int) page == context.parameters.parameterInt (Param::chordPage));
    setAllVisible (whileSelecting, ! detects);
    setAllVisible (whileDetecting, detects);
    chordMap.setEnabled (! detects);

    if (auto* browser = bankWindows.getBrowser(); browser != nullptr && detects)
        browser->setVisible (false);

    showChord();
}

void ChordArea::showChord()
{
    shownSlot = isDetecting() ? ChordBank::detectedSlot : context.parameters.parameterInt (Param::chordIndex);

    if (! std::exchange (chord, context.strum.getChord (shownSlot)).sameFrets (chord))
        chordMap.updateRowMarkers();
}

/** The chords are in the key under which they were saved: the box says so, and nothing is shifted. */
void ChordArea::chordBankSaved()
{
    const auto key = (float) context.strum.getChordBank().key;
    context.parameters[transposition].setValue (key);
    context.parameters.setParameterFromControl (transposition, key, nullptr);
}

}
