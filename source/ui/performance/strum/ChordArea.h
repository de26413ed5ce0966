#pragma once

#include "ui/kit/ControlSet.h"
#include "ui/kit/buttons/StateButtons.h"
#include "ui/performance/StrummerContext.h"
#include "ui/performance/strum/QvChordMap.h"
#include "ui/presets/PresetWindows.h"

namespace norx
{

/** The middle of the strummer page: the frets of the chord that is strummed, above the bank's chords or the one that
    is detected from the keys. Puts its controls on the page, which outlives it. Message thread. */
class ChordArea
{
public:
    ChordArea (juce::Component& page, const StrummerContext&);

private:
    using Components = std::vector<juce::Component*>;

    void addSlot (int slot);
    void addDetectedChord();
    void addBankControls();

    bool isDetecting() const;
    void applyChordMode();
    void showChord();
    void chordBankSaved();

    const StrummerContext context;

    ChordShape chord;                    // what the map shows and edits
    int shownSlot = 0;
    QvChordMap chordMap;
    ChordMapScrollBar scrollBar;
    QvViewport viewport { chordMap, &scrollBar, nullptr };

    QvRadioGroup slotGroup;
    ControlSet controls;
    std::array<Components, 2> slotPages;
    Components whileSelecting, whileDetecting;

    PresetWindows bankWindows;

    JUCE_DECLARE_NON_COPYABLE (ChordArea)
};

}
