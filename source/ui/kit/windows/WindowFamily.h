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

/** Takes over the text that is being typed anywhere. Its field counts as a modal window until then. */
void finishTyping();

/** Blocks the family of an open window, but for that window and what is opened from it. Whoever clicks on what is
    blocked is shown that window, and keys that are pressed there go to it. */
class FamilyBlock final : private juce::MouseListener
{
public:
    explicit FamilyBlock (juce::Component& openWindow);
    ~FamilyBlock() override;

    juce::Component& window;

private:
    void mouseDown (const juce::MouseEvent&) override;

    JUCE_DECLARE_NON_COPYABLE (FamilyBlock)
};

/** What a modal window answers in canModalEventBeSentToComponent(). The framework asks only the latest, so it speaks
    for all of them. One without a family blocks everything. */
bool isFreeOfModalWindows (const juce::Component*);

}
