#pragma once

#include "core/DocumentValues.h"
#include "ui/riff/common/RiffEditorContext.h"

namespace norx
{

/** History, MIDI tools and options, one at a time. The page builds it when it is first wanted and lends it to the
    viewer, which places it. It keeps the wheel to itself, and its timer runs only while it shows. */
class RifferRightPane final : public juce::Component
{
public:
    RifferRightPane (RiffEditorContext&, DocumentValues&);
    ~RifferRightPane() override;

    /** The MIDI tools take the chord under the play position. */
    void refreshMidiTools();

    /** The options show what is set now. */
    void refreshOptions();

    std::function<void()> onHistoryMoved;
    std::function<void (int amount)> onSwingQuantize;
};

}
