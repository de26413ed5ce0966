#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

/** The framework lets a modal window block every other in the process. Ours block only their own family: the window
    of one instance and those that were opened from it. Message thread. */
namespace norx
{

/** Makes a component without a parent one of the family of its opener. */
void joinWindowFamily (juce::Component& member, juce::Component& opener);

/** All that are visible, also those that were opened from one of them. */
std::vector<juce::Component*> findWindowsOpenedFrom (const juce::Component&);

/** What a modal window answers in canModalEventBeSentToComponent(). The framework asks only the latest, so it speaks
    for all of them. One without a family blocks everything. */
bool isFreeOfModalWindows (const juce::Component*);

}
