#include "ui/kit/values/QvMultipleSlidersV1.h"

#include "ui/kit/looks/Typefaces.h"

namespace norx
{

namespace
{
constexpr int handleSize = 15, highestFirstValue = 125;

constexpr BinaryData::Picture handlePictures[] = { BinaryData::WhitePoint01_png, BinaryData::WhitePoint02_png,
                                                   BinaryData::WhitePoint03_png, BinaryData::WhitePoint04_png };

std::vector<int> getDefaultValues (int count)
{
    if (count == 4)
        return { 95, 63, 47, 31 };

    std::vector<int> spread;
    for (int i = 1; i <= count; ++i)
        spread.push_back (127 - i * (128 / (count + 1)));
    return spread;
}
}

QvMultipleSlidersV1::QvMultipleSlidersV1 (const ControlSpec& spec, std::vector<int> initialValues)
{
    for (const auto picture : handlePictures)
        handles.push_back (ImageStrip::fromMemory (picture));

    applySpec (*this, spec);
    setValues (std::move (initialValues));
}

void QvMultipleSlidersV1::setValues (std::vector<int> newValues)
{
    jassert (newValues.size() <= handles.size());
    newValues.resize (std::min (newValues.size(), handles.size()));

    if (newValues.size() != values.size())
        setHovered ({});

    values = std::move (newValues);
    repaint();
}

void QvMultipleSlidersV1::change (std::vector<int> newValues)
{
    if (newValues == values)
        return;

    setValues (std::move (newValues));
    juce::NullCheckedInvocation::invoke (onChange);
}

int QvMultipleSlidersV1::getHandleX (int value) const noexcept
{
    return (getWidth() - handleSize) * (127 - value) / 127;
}

void QvMultipleSlidersV1::setHovered (std::optional<size_t> handle)
{
    if (std::exchange (hovered, handle) == handle)
        return;

    for (size_t i = 0; i < handles.size(); ++i)
        handles[i].selected = hovered == i;

    setMouseCursor (hovered ? juce::MouseCursor::PointingHandCursor : juce::MouseCursor::NormalCursor);
    repaint();
}

void QvMultipleSlidersV1::mouseMove (const juce::MouseEvent& e)
{
    for (size_t i = 0; i < values.size() && isEnabled(); ++i)
    {
        grabOffset = e.x - getHandleX (values[i]);

        if (juce::isPositiveAndNotGreaterThan (grabOffset, handleSize))
            return setHovered (i);
    }

    setHovered ({});
}

void QvMultipleSlidersV1::mouseExit (const juce::MouseEvent&) { setHovered ({}); }

void QvMultipleSlidersV1::mouseDown (const juce::MouseEvent& e)
{
    if (isEnabled() && e.mods.isCtrlDown())
        change (getDefaultValues ((int) values.size()));

    mouseMove (e);
}

void QvMultipleSlidersV1::mouseDrag (const juce::MouseEvent& e)
{
    if (! hovered || ! isEnabled() || e.x < 0 || e.x > getWidth() || e.x == e.getMouseDownX())
        return;

    const auto i = *hovered;
    const auto above = i > 0 ? values[i - 1] : highestFirstValue + 1;
    const auto below = i + 1 < values.size() ? values[i + 1] : 0;

    auto moved = values;
    moved[i] = 127 + (grabOffset - e.x) * 126 / std::max (1, getWidth() - handleSize);

    if (below < moved[i] && moved[i] < above)
        change (std::move (moved));
}

void QvMultipleSlidersV1::paint (juce::Graphics& g)
{
    g.setColour (juce::Colour (0xbf808080));
    g.fillRect (0, handleSize / 2, std::max (0, getWidth() - 3), 1);

    g.setColour (juce::Colours::black);
    g.setFont (baseFontSpec.createFont());

    for (size_t i = 0; i < values.size(); ++i)
    {
        const auto x = getHandleX (values[i]);
        const auto numberArea = juce::Rectangle (x, handleSize, handleSize, 9).expanded (8, 0);     // three digits

        handles[i].draw (g, { x, 0 });
        g.drawText (juce::String (values[i]), numberArea, juce::Justification::centred, false);
    }
}

}
