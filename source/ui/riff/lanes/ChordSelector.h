#pragma once

#include "ui/riff/common/RiffEditorContext.h"

namespace norx
{

/** Chooses a chord for a chord block. It works on a copy and changes nothing in the riff; it sizes itself, and hides
    itself when it is done. */
class ChordSelector final : public juce::Component
{
public:
    ChordSelector (RiffEditorContext&, const ChordBlockPtr&);
    ~ChordSelector() override;

    void setChordBlock (const ChordBlockPtr&);
    const ChordBlockPtr& getChordBlock() const;
    void refreshFromBlock();

    const ChordShape& getChord() const;
    bool chordChanged() const;

    std::function<void()> onConfirm, onTranspose;
};

}
