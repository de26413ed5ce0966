#pragma once

#include "ui/kit/buttons/PlainButtons.h"

namespace norx
{

/** What all preset bars show: previous, name, next and save. A bar sizes itself; its page only places it. */
class PresetComponentBase : public juce::Component
{
public:
    /** What the name button says. */
    const juce::String& getShownName() const { return nameButton->getButtonText(); }

protected:
    enum class Look { dark, white };

    /** Between the first two buttons there is room for a control of this width. */
    PresetComponentBase (Look, std::unique_ptr<juce::TextButton> nameButtonToUse, int gap = 0);

    /** A translation key, such as "AmpLoad". */
    void setLoadTooltip (const char* key);

    FXClickButton previousButton, nextButton, saveButton;
    const std::unique_ptr<juce::TextButton> nameButton;
};

}
