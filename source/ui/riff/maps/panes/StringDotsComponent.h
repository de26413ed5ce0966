#pragma once

#include "ui/riff/common/RiffEditorContext.h"
#include "ui/riff/maps/panes/RowLayouts.h"

namespace norx
{

/** For each string the name of its open pitch and a dot in its colour, which selects its notes. It sizes itself. */
class StringDotsComponent final : public juce::Component
{
public:
    explicit StringDotsComponent (RiffEditorContext&);

    void setRowScale (float);
    const StringRowLayout& getLayout() const { return layout; }

    void paint (juce::Graphics&) override;

private:
    struct Dot final : juce::Component
    {
        Dot (RiffEditorContext&, int stringToShow);

        void paint (juce::Graphics&) override;
        void mouseDown (const juce::MouseEvent&) override;

        RiffEditorContext& context;
        const int string;
    };

    RiffEditorContext& context;
    StringRowLayout layout;
    juce::OwnedArray<Dot> dots;
};

}
