#pragma once

#include "ui/kit/looks/Palette.h"
#include "ui/kit/looks/QvLookAndFeelWhite.h"
#include "ui/kit/looks/Typefaces.h"

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** For the framework's own file chooser, which is shown where the desktop has none: light like our windows, and in a
    typeface that has the user's language. */
class FileChooserLook : public juce::LookAndFeel_V4
{
public:
    FileChooserLook() : LookAndFeel_V4 (getLightColourScheme())
    {
        setColour (juce::TextEditor::highlightColourId, Palette::accent); // theirs is white on pale grey
    }

    juce::Font getTextButtonFont (juce::TextButton&, int) override { return getBodyFont(); }
    juce::Font getLabelFont (juce::Label&) override { return getBodyFont(); }
    juce::Font getComboBoxFont (juce::ComboBox&) override { return getBodyFont(); }

    /** Of two buttons there is one: whether an existing file is to be replaced. */
    juce::AlertWindow* createAlertWindow (const juce::String& title, const juce::String& message,
                                          const juce::String& button1, const juce::String& button2,
                                          const juce::String& button3, juce::MessageBoxIconType icon, int numButtons,
                                          juce::Component* chooser) override
    {
        auto& look = getLookAndFeelWhite();
        return numButtons == 2
                 ? look.createAlertWindow (TRANS ("Warning"), TRANS ("FileAlreadyExisted"), TRANS ("OK"),
                                           TRANS ("Cancel"), {}, icon, numButtons, chooser)
                 : look.createAlertWindow (title, message, button1, button2, button3, icon, numButtons, chooser);
    }

    juce::Button* createFileBrowserGoUpButton() override { return LookAndFeel_V2::createFileBrowserGoUpButton(); }

    void drawFileBrowserRow (juce::Graphics& g, int width, int height, const juce::File& file, const juce::String& name,
                             juce::Image* icon, const juce::String& size, const juce::String& time, bool isFolder,
                             bool isSelected, int index, juce::DirectoryContentsDisplayComponent& list) override
    {
        g.setFont (getBodyFont());
        LookAndFeel_V4::drawFileBrowserRow (g, width, height, file, name, icon, size, time, isFolder, isSelected, index,
                                            list);
    }
};

}
