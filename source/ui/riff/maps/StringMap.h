#pragma once

#include "ui/riff/maps/RiffMapBase.h"
#include "ui/riff/maps/panes/StringViewLeftPane.h"

namespace norx
{

/** The riff as a guitarist reads it: a row for each string, then the legato and FX lanes. */
class StringMap final : public RiffMapBase
{
public:
    StringMap (RiffEditorContext&, StringViewLeftPane&);
    ~StringMap() override;

    MapRows getRows() const override;

private:
    int getPaneHeight() const override { return leftPane.getHeight(); }
    void paintRows (juce::Graphics&) const override;

    const StringViewLeftPane& leftPane;
};

}
