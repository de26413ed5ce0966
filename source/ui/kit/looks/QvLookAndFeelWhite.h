#pragma once

#include "ui/kit/looks/QvLookAndFeelV1.h"

namespace norx
{

/** The look of the white windows: black on light greys, with title buttons, table headers and shadows of its own. */
class QvLookAndFeelWhite : public QvLookAndFeelV1
{
public:
    QvLookAndFeelWhite();

    juce::Font getValueFont() override;
    juce::Colour getValueTextColour() override;
};

QvLookAndFeelWhite& getLookAndFeelWhite();

/** Some controls draw themselves differently in a white window. */
inline bool hasWhiteLook (const juce::Component& component)
{
    return dynamic_cast<QvLookAndFeelWhite*> (&component.getLookAndFeel()) != nullptr;
}

}
