#pragma once

#include "tab/readers/QvGP4Reader.h"

namespace norx
{

/** Guitar Pro 5 adds a page setup, a second voice, and many blocks about its own sound that are skipped here. */
class QvGP5Reader : public QvGP4Reader
{
public:
    /** Versions after 5.00 hold more of those blocks. */
    QvGP5Reader (TabBytes body, QvTabSong& songToFill, bool isAfterFirstVersion)
        : QvGP4Reader (body, songToFill), isLater (isAfterFirstVersion)
    {
    }

private:
    void readPreamble() override;
    void readMeasureHeader (QvTabMeasureHeader&) override;
    void readTracks (int count) override;
    void readMeasure (QvTabTrack&) override;
    void readEndOfBeat() override;
    void readChord (size_t stringCount, QvTabBeat&) override;
    void readStroke (QvTabBeat&) override;
    void readMixTableChange (QvTabMeasure&, QvTabMixTableChange&) override;
    void readNote (QvTabNote&, QvTabTrack&) override;
    void readGrace (QvTabGrace&) override;
    TabSlide toSlide (int code) const override;
    QvTabHarmonic readHarmonic() override;

    void readPageSetup();
    void skipEffectNames();

    const bool isLater;
};

}
