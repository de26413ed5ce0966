#pragma once

#include "presets/PresetRecord.h"
#include "ui/kit/displays/Indicators.h"
#include "ui/kit/values/Labels.h"

namespace norx
{

/** A text of a browser's table, in line with its column's header. The mouse acts on the row. */
class PresetTextCell : public ReadonlyLabelAccessible
{
public:
    PresetTextCell();

    void paint (juce::Graphics&) override;
};

/** A preset's stars. The rating counts when the mouse is released, so that a drag writes the file once. */
class PresetRatingCell : public QvStarsV4
{
public:
    /** Answers whether the rating was stored; if not, the old stars come back. */
    using Rate = std::function<bool (const juce::File&, int rating)>;

    explicit PresetRatingCell (Rate rateToUse) : store (std::move (rateToUse)) {}

    void show (const PresetRecord&);
    void mouseUp (const juce::MouseEvent&) override;

private:
    const Rate store;
    juce::File file;
    int stored = 0;
};

}
