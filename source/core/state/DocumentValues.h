#pragma once

#include <juce_core/juce_core.h>

namespace norx
{

/** What pages set and the state document keeps, though it is no parameter. Message thread; a host may save meanwhile
    on a thread of its own. */
class DocumentValues
{
public:
    virtual ~DocumentValues() = default;

    /** The file of the tab player's song. Setting it loads nothing. A song from another computer may name one that isn't
        here: then there is its name alone. */
    virtual juce::File getTabFile() const = 0;
    virtual juce::String getTabFileName() const = 0;
    virtual void setTabFile (const juce::File&) = 0;

    /** The riff's metronome; it ticks with the new values at once. */
    struct Metronome
    {
        int sound = 0, velocity = 100;
    };

    virtual Metronome getMetronome() const = 0;
    virtual void setMetronome (Metronome) = 0;
};

}
