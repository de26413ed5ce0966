#pragma once

#include "ui/riff/maps/panes/RowLayouts.h"

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** The icons of the legato lane and the FX lane, at the foot of a note map's left pane. It sizes itself. */
class AuxComponent : public juce::Component
{
public:
    AuxComponent() { setScale (1.0f); }

    void setScale (float);
    const AuxRowLayout& getLayout() const { return layout; }

    void paint (juce::Graphics&) override;

private:
    AuxRowLayout layout;
};

}
