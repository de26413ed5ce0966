#pragma once

#include "tab/readers/QvGP3Reader.h"

namespace norx
{

/** Guitar Pro 4 adds lyrics, and a second byte of effects for beats and notes. */
class QvGP4Reader : public QvGP3Reader
{
public:
    using QvGP3Reader::QvGP3Reader;

protected:
    void readPreamble() override;
    void readChord (size_t stringCount, QvTabBeat&) override;
    void readBeatEffects (QvTabBeat&, QvTabNoteEffect& forEveryNote) override;
    void readMixTableChange (QvTabMeasure&, QvTabMixTableChange&) override;
    void readNoteEffects (QvTabNoteEffect&) override;

    void readLyrics();
    juce::String readNewChord (size_t stringCount, QvTabBeat&);      // returns its name
    void readAllTracksFlags (QvTabMixTableChange&);
    virtual void readStroke (QvTabBeat&);
    virtual TabSlide toSlide (int code) const;
    virtual QvTabHarmonic readHarmonic();
};

}
