#include "ui/kit/FrameStrip.h"

namespace norx
{

FrameStrip::FrameStrip (const juce::Image& picture, int numFrames)
{
    if (picture.isNull() || numFrames <= 0)
        return;

    if (picture.getHeight() % numFrames != 0)
    {
        jassertfalse;       // the picture doesn't hold this number of frames
        return;
    }

    image = picture;
    count = numFrames;
}

FrameStrip FrameStrip::forHeight (const juce::Image& picture, int controlHeight, std::initializer_list<int> allowed)
{
    if (picture.isNull() || controlHeight <= 0)
        return { {}, 0 };

    const auto numFrames = picture.getHeight() / (2 * controlHeight);
    const auto isKnown = allowed.size() == 0 || std::find (allowed.begin(), allowed.end(), numFrames) != allowed.end();
    const auto fits = isKnown && numFrames * 2 * controlHeight == picture.getHeight();

    jassert (fits);         // the picture wasn't drawn for a control of this kind and height
    return { picture, fits ? numFrames : 0 };
}

juce::Rectangle<int> FrameStrip::getShownSize() const noexcept
{
    return { image.getWidth() / 2, count > 0 ? image.getHeight() / count / 2 : 0 };
}

juce::Image FrameStrip::getFrame (int index) const
{
    if (! juce::isPositiveAndBelow (index, count))
        return {};

    const auto height = image.getHeight() / count;
    return image.getClippedImage ({ 0, index * height, image.getWidth(), height });
}

int FrameStrip::getFrameAt (double proportion) const noexcept
{
    return proportion > 0.0 ? (int) (std::min (proportion, 1.0) * std::max (count - 1, 0)) : 0;
}

void FrameStrip::draw (juce::Graphics& g, int index, juce::Rectangle<int> area) const
{
    g.drawImage (getFrame (index), area.toFloat());
}

}
