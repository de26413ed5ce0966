/*
 * Gives the pages access to chords and strum patterns by slot. Chords and patterns are returned by
 * value, so a change to one reaches the instrument only through the setters or editPattern().
 */
#pragma once

#include "core/StrumAccess.h"

namespace norx
{

struct Instrument;

/** The pages' way to the instrument's chords and patterns. */
class InstrumentStrumAccess final : public StrumAccess
{
public:
    explicit InstrumentStrumAccess (Instrument& i) : instrument (i) {}

    ChordShape getChord (int slot) const override;
    void setChord (int slot, const ChordShape&) override;
    ChordBankRef getChordBank() const override;

    QvSEQPattern getPattern (int slot) const override;
    void setPattern (int slot, const QvSEQPattern&) override;
    void editPattern (int slot, const QvSEQPattern&) override;

private:
    void patternWasEdited (const QvSEQPattern&);

    Instrument& instrument;
};

}
