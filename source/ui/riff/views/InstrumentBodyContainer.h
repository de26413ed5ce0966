#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** The top pane: the guitar, which it borrows, in the middle of a wide stage. */
class InstrumentBodyContainer final : public juce::Component
{
public:
    explicit InstrumentBodyContainer (juce::Component& bodyToShow);

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    juce::Component& body;
};

}
