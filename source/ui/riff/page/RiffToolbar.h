#pragma once

#include "ui/kit/ControlSet.h"
#include "ui/kit/buttons/PlainToggles.h"
#include "ui/riff/RiffPageContext.h"
#include "ui/riff/page/RiffFileCommands.h"
#include "ui/riff/page/RiffSettingsControls.h"

namespace norx
{

/** The row at the foot of the riff page: files, tools, velocity and quantize, transport, and the riff's timing. Its
    controls are children of the page. Message thread. */
class RiffToolbar
{
public:
    RiffToolbar (juce::Component& page, const RiffPageContext&, RiffViewer&, RiffFileCommands&);

    /** Shows the riff's settings, the transport and what suits the selection. */
    void refresh();
    void syncToolButtons();

    void layOut();
    void paint (juce::Graphics&) const;

    /** The keys that stand for its buttons. True if the key is used up. */
    bool keyPressed (const juce::KeyPress&);

private:
    template <typename Control, typename... Args>
    Control& add (const ControlSpec&, Args&&...);

    void addFileButtons (RiffFileCommands&);
    void addEditButtons();
    void addTransport();
    void playChanged();
    void hostPlaybackChanged();
    void setLoop (bool);
    int getLeftEdge() const;

    juce::Component& page;
    MoxParameterList& parameters;
    RiffViewer& viewer;
    RiffEditorContext& context;

    ControlSet controls;
    std::vector<std::pair<juce::Component*, int>> row;          // with the x from the left edge
    std::vector<std::pair<juce::Button*, EditTool>> toolButtons;
    juce::Button *dragButton {}, *fixedVelocityButton {}, *playButton {}, *loopButton {}, *snapButton {};
    RiffSettingsControls settingsControls;
};

}
