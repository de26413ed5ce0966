#pragma once

#include "ui/riff/maps/RiffMapBase.h"
#include "ui/riff/maps/panes/PianoRollViewLeftPane.h"

namespace norx
{

/** The riff by pitch: a row for each semitone, then the legato and FX lanes. */
class PianoRollMap final : public RiffMapBase
{
public:
    PianoRollMap (RiffEditorContext&, PianoRollViewLeftPane&);
    ~PianoRollMap() override;

    MapRows getRows() const override;

private:
    int getPaneHeight() const override { return leftPane.getHeight(); }
    void paintRows (juce::Graphics&) const override;

    const PianoRollViewLeftPane& leftPane;
};

}
