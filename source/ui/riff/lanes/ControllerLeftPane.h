#pragma once

#include "ui/riff/common/RiffEditorContext.h"

namespace norx
{

/** The five slots beside the controller lane. It writes what the user chooses into the riff and tells the host. */
class ControllerLeftPane final : public juce::Component
{
public:
    explicit ControllerLeftPane (RiffEditorContext&);
    ~ControllerLeftPane() override;

    /** Shows the slots as the riff has them now. */
    void refreshEyeToggles();
};

}
