#pragma once

#include "ui/kit/ParameterBinding.h"

namespace norx
{

/** What knobs, faders and text sliders share: range and value are the parameter's, every value that is set with a
    notification is written, and a drag is one gesture. Without a parameter it is a plain slider without a text box. */
class BoundSlider : public Bound<juce::Slider>
{
public:
    BoundSlider (ControlContext, const ControlSpec&);
    ~BoundSlider() override;

    /** The mouse travel that crosses the whole range, unless a control sets another. */
    static constexpr int fullDragExtent = 100;

    /** Sets a value that the user chose in one stroke; to page and host it is a whole drag. */
    void setValueAsDrag (double);

    void enablementChanged() override;

protected:
    /** The slider has another value, whoever set it. */
    virtual void valueShown() {}

    void valueChanged() override;
    void startedDragging() override { beginGesture(); }
    void stoppedDragging() override { endGesture(); }

    void showValue (float) override;
    void takeRange (const QvParam&) override;
    void resetTo (float defaultValue) override { setValueAsDrag (defaultValue); }

    const double wantedInterval;

    /** For sliders that follow the mouse themselves: filled while they do. Disabling empties it. */
    std::optional<ScopedDragNotification> ownDrag;
};

}
