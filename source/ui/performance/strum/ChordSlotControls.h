#pragma once

#include "ui/kit/buttons/IndexButtons.h"
#include "ui/kit/buttons/StateButtons.h"

namespace norx
{

/** The ground and the captions behind the detected chord. */
class DetectBgComponent : public juce::Component
{
public:
    explicit DetectBgComponent (const ControlSpec&);

    void paint (juce::Graphics&) override;

private:
    const juce::Image ground, captions;
};

/** A chord's root, type or position. Outlined while its menu is open. */
class ChordPopupIndexButton : public QvPopUpIndexButton
{
public:
    ChordPopupIndexButton (ControlContext, const ControlSpec&, const juce::StringArray& names);

protected:
    void paintButton (juce::Graphics&, bool highlighted, bool down) override;
};

/** A chord's number. Outlined while that chord is the one that is strummed. */
class ChordSelectButton : public QvRadioButton
{
public:
    ChordSelectButton (ControlContext, const ControlSpec&, QvRadioGroup&, int slot);

protected:
    void paintButton (juce::Graphics&, bool highlighted, bool down) override;
};

}
