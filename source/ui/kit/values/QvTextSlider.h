#pragma once

#include "ui/kit/BoundSlider.h"

namespace norx
{

/** A slider that is a text, written as its look says unless the page has chosen otherwise. */
class QvTextSliderBase : public BoundSlider
{
public:
    using BoundSlider::BoundSlider;

    void setFont (const juce::Font&);
    void setTextColour (juce::Colour);

    juce::Font getFont() const;
    juce::Colour getTextColour() const;

private:
    std::optional<juce::Font> customFont;
    std::optional<juce::Colour> customColour;
};

class VLabel;

/** A number that is dragged up and down, turned with the wheel or, after a click, typed. Each of these reaches the
    page as onDragStart, onValueChange and onDragEnd. The picture, if any, is its ground. */
class QvTextSlider : public QvTextSliderBase
{
public:
    enum class Scale { linear, logarithmic };

    QvTextSlider (ControlContext, const ControlSpec&, Scale = Scale::linear, bool withHoverFrame = true);
    ~QvTextSlider() override;

    void setRange (double minimum, double maximum, double interval);
    void setTextValueSuffix (const juce::String&);
    void showValueWhenDisabled();       // instead of "--"
    void dragToEveryValue();            // a pixel is one step of the present range, which may be slow

    /** The value as it is shown, without its suffix. */
    juce::String getValueText() const;

    /** For pages that apply one drag to many things. The change since the press, in whole intervals and whether or
        not the range had room for it; on the logarithmic scale, the factor. */
    double getDragDelta() const;

    bool isEditing() const noexcept;
    bool isDragging() const noexcept;

    void paint (juce::Graphics&) override;
    void resized() override;
    void enablementChanged() override;
    void mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails&) override;

protected:
    void pressed (const juce::MouseEvent&) override;
    void dragged (const juce::MouseEvent&) override;
    void released (const juce::MouseEvent&) override;
    void valueChanged() override;
    void startedDragging() override;

private:
    enum class Change { dragged, stepped, typed };

    void beginChange (Change);
    void takeTypedText();
    double getValueAfterSteps (double steps) const;
    juce::String getTextWithSuffix() const;
    bool movesByFactors() const;
    void drawGround (juce::Graphics&) const;

    const std::unique_ptr<VLabel> entryLabel;
    const juce::Image ground;
    const Scale scale;
    const bool hoverFrame;

    Change lastChange = Change::dragged;
    double valueAtMouseDown = 0.0, dragChange = 0.0;
    float wheelTravel = 0.0f;
    bool valueWhenDisabled = false, held = false, takingText = false;
};

/** A text slider in a table's row or a bar of fields: without a parameter, called by its title. */
class RowTextSlider : public QvTextSlider
{
public:
    RowTextSlider (ControlContext, const ControlSpec&, const juce::String& accessibleTitle = {});
};

}
