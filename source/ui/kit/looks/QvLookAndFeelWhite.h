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
    juce::Font getPopupMenuFont() override;
    juce::Font getComboBoxFont (juce::ComboBox&) override;
    juce::Font getLabelFont (juce::Label&) override;

    void preparePopupMenuWindow (juce::Component&) override;
    void drawPopupMenuBackground (juce::Graphics&, int width, int height) override;

    //==== windows
    std::unique_ptr<juce::DropShadower> createDropShadowerForComponent (juce::Component&) override;
    int getAlertBoxWindowFlags() override { return 0; }
    juce::Button* createDocumentWindowButton (int type) override;
    void positionDocumentWindowButtons (juce::DocumentWindow&, int x, int y, int width, int height,
                                        juce::Button* minimise, juce::Button* maximise, juce::Button* close,
                                        bool onLeft) override;

    /** The edges that resize a window lie in its shadow, where a frame would float. */
    void drawResizableFrame (juce::Graphics&, int, int, const juce::BorderSize<int>&) override {}

    //==== tables and trees
    void drawTableHeaderBackground (juce::Graphics&, juce::TableHeaderComponent&) override;
    void drawTableHeaderColumn (juce::Graphics&, juce::TableHeaderComponent&, const juce::String& name, int columnId,
                                int width, int height, bool isMouseOver, bool isMouseDown, int flags) override;
    void drawTreeviewPlusMinusBox (juce::Graphics&, const juce::Rectangle<float>&, juce::Colour, bool, bool) override {}
    void drawStretchableLayoutResizerBar (juce::Graphics&, int, int, bool, bool isMouseOver, bool isDragged) override;
};

QvLookAndFeelWhite& getLookAndFeelWhite();

/** Some controls draw themselves differently in a white window. */
inline bool hasWhiteLook (const juce::Component& component)
{
    return dynamic_cast<QvLookAndFeelWhite*> (&component.getLookAndFeel()) != nullptr;
}

}
