#pragma once

#include "ui/kit/ControlSet.h"
#include "ui/kit/EditorUpdateListener.h"
#include "ui/performance/TabContext.h"
#include "ui/performance/tab/QvTabViewer.h"

namespace norx
{

class TrackSelector;

/** The tab page: a Guitar Pro song as tablature, and a row of controls that open it, play it and turn it into a MIDI
    file, a riff or a strum pattern. The song is the player's, and every setting a parameter. Message thread. */
class QvTabPanelV1 : public juce::Component, public EditorUpdateListener
{
public:
    explicit QvTabPanelV1 (const TabContext&);

    void editorUpdated (EditorUpdate) override;
    void paint (juce::Graphics&) override;

private:
    void addControls();
    void refreshTabInfo();
    void refreshTrack();
    void updateEnablement();

    void chooseTab();
    bool loadTab (const juce::File&);
    void reloadTab();
    void post (ControlMessage::Type, TabPosition = { -1, -1 });
    void convertToRiff();
    void convertToStrumPattern (int slot);

    const TabContext context;
    const juce::Image background;
    std::vector<juce::Image> iconImages;

    QvTabViewer viewer;
    ControlSet controls;
    TrackSelector* trackSelector = nullptr;
    juce::Button *load = nullptr, *reload = nullptr, *play = nullptr, *followHost = nullptr, *sync = nullptr,
                 *toRiff = nullptr, *toStrum = nullptr, *strumTimeFixed = nullptr;
    juce::Component* strumTime = nullptr;
};

}
