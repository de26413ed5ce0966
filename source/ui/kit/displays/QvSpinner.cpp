/*
 * Draws a ring of twelve white petals and sends a grey one round it. Becoming visible starts the
 * timer, and each tick moves the step on and lays a short-lived component over the ring, whose
 * destructor leaves the visible work to the desktop's animator. With a step of 75 ms and a fade of
 * 500 ms, six or seven grey petals overlap as a tail.
 */
#include "ui/kit/displays/QvSpinner.h"

#include "ui/kit/Screen.h"

namespace norx
{

namespace
{
constexpr int numPetals = 12, stepMilliseconds = 75, fadeMilliseconds = 500;
}

/** Lives for one step; what is seen of it is the fading picture that it leaves behind. */
class QvSpinner::ProgressPetal final : public juce::Component
{
public:
    explicit ProgressPetal (juce::Path petal) : shape (std::move (petal)) {}

    ~ProgressPetal() override
    {
        // The base class takes the petal from its parent only after this body has run, so the
        // animator can still picture it in its place over the spinner.
        if (isShowing() && hasDisplay())
            juce::Desktop::getInstance().getAnimator().fadeOut (this, fadeMilliseconds);
    }

    void paint (juce::Graphics& g) override
    {
        g.setColour (juce::Colour (0xcc808080));
        g.fillPath (shape);
    }

private:
    const juce::Path shape;
};

QvSpinner::QvSpinner (bool withRoundPetals) : hasRoundPetals (withRoundPetals) { setBufferedToImage (true); }

juce::Path QvSpinner::createPetal (int position) const
{
    const auto width = (float) getWidth(), height = (float) getHeight();
    const auto petalWidth = width / 11.0f, petalHeight = height / 3.8f;
    const auto x = (width - petalWidth) / 2.0f, diameter = 0.02f * width + petalWidth;

    juce::Path petal;

    if (hasRoundPetals)
        petal.addEllipse (x, height - petalHeight / 2.0f, diameter, diameter);
    else
        petal.addRoundedRectangle (x, height - petalHeight, petalWidth, petalHeight, height / 40.0f);

    const auto angle = juce::MathConstants<float>::twoPi * (float) position / numPetals;
    // Each petal is made at the bottom centre and turned about a point above it: position 3 of 12
    // is a quarter turn.
    petal.applyTransform (
        juce::AffineTransform::rotation (angle, width / 2.0f, height - petalHeight - petalHeight / 1.1f));
    return petal;
}

void QvSpinner::paint (juce::Graphics& g)
{
    g.setColour (juce::Colour (0xd4ffffff));

    for (int position = 0; position < numPetals; ++position)
        g.fillPath (createPetal (position));
}

void QvSpinner::visibilityChanged()
{
    if (isVisible())
        startTimer (stepMilliseconds);
    else
        stopTimer();
}

void QvSpinner::timerCallback()
{
    step = (step + 1) % numPetals;

    ProgressPetal petal (createPetal (step));
    petal.setBounds (getLocalBounds());
    addAndMakeVisible (petal);
}

}
