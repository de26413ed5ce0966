#pragma once

#include "ui/editor/PageContexts.h"
#include "ui/editor/amp/CabinetMixer.h"
#include "ui/editor/amp/Carousel.h"

namespace norx
{

/** The cabinet view of the amp page: the cabinet with a microphone on each side, their selectors, and the mixer. */
class QvAmpCabPanel : public juce::Component
{
public:
    QvAmpCabPanel (const AmpPageContext&, ValueLabel&);

    /** The large ones that it will begin with. */
    static PicturePreloader::Pictures getPictures (const QvParameterList&);

    FXMeter& getMeter (int channel) const { return mixer->getMeter (channel); }

    void resized() override { cabinets.setBounds (getLocalBounds()); }

private:
    void addMicrophoneSelector (int channel, const char* tooltip, int parameter);
    void addCabinetSelector();
    juce::Label& addName (int channel, const juce::String& text = {});

    Carousel cabinets;
    std::array<juce::ImageComponent, 2> microphonePictures;
    ControlSet controls;
    std::optional<CabinetMixer> mixer;          // made last, to lie on top
};

}
