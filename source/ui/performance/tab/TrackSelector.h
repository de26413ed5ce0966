#pragma once

#include "tab/song/QvTabSong.h"
#include "ui/kit/values/ComboBoxes.h"

namespace norx
{

/** Lists a song's tracks by their numbers and reads "Track 2". Those that this guitar can't play are disabled. */
class TrackSelector : public FXComboBox
{
public:
    TrackSelector (ControlContext, const ControlSpec&);

    void fillTrackList (const QvTabSong&);

    void paint (juce::Graphics&) override;
};

}
