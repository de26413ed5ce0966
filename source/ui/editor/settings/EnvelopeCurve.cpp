#include "ui/editor/settings/EnvelopeCurve.h"

#include "ui/kit/displays/Indicators.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

namespace
{

using namespace BinaryData;
using Kind = EnvelopeShape::Kind;

/** In the order of the kinds. */
// clang-format off
constexpr struct { const char* key; Picture picture; } stageLooks[] =
{
    { "EnvStart", WhitePoint05_png }, { "EnvAtt", WhitePoint03_png }, { "EnvHold", WhitePoint04_png },
    { "EnvDec",   WhitePoint02_png }, { "EnvSus", WhitePoint01_png }, { "EnvRel",  WhitePoint04_png }
};

constexpr EnvelopeCurve::Description vibratoEnvelope
{
    { { { Kind::start,   "S-Mod Start Time"_param },
        { Kind::attack,  "S-Mod Attack Time"_param },
        { Kind::hold,    "S-Mod Hold Time"_param },
        { Kind::decay,   "S-Mod Decay Time"_param },
        { Kind::sustain, "S-Mod Sustain"_param } } },
    EnvelopeShape::Scale::percent, 75, true
};

constexpr EnvelopeCurve::Description sampleEnvelope
{
    { { { Kind::start,   "M-Start Time"_param },
        { Kind::attack,  "M-Attack Time"_param },
        { Kind::decay,   "M-Decay Time"_param },
        { Kind::sustain, "M-Sustain DB"_param },
        { Kind::release, "M-Release Time"_param } } },
    EnvelopeShape::Scale::decibels, 95, false
};
// clang-format on

constexpr int bottomRow = 124, rowHeight = 16;
constexpr float plotLeft = 6.0f, axisRow = 106.0f;

juce::AffineTransform plotToCurve() { return { 1.0f, 0.0f, plotLeft, 0.0f, -1.0f, axisRow }; }
juce::Point<float> toPlot (const juce::MouseEvent& e) { return { (float) e.x - plotLeft, axisRow - (float) e.y }; }

}

/** A stage's handle and its way to the parameter. The curve finds it under the mouse and moves it. */
class ADSRPoint : public FXRoundPoint, public ParameterBinding
{
public:
    ADSRPoint (ControlContext context, const ControlSpec& spec)
        : FXRoundPoint (getCachedImage (spec.picture)), ParameterBinding (context, spec.parameter)
    {
        setInterceptsMouseClicks (false, false);
    }

    using ParameterBinding::beginGesture;
    using ParameterBinding::endGesture;

    void change (float value)
    {
        if (value != getParameterValue())
            writeParameter (value);
    }

    void reset() { change (getParameter()->defaultValue); }

private:
    void showValue (float) override {}
};

//==============================================================================
EnvelopeCurve::EnvelopeCurve (ControlContext context, const Description& description)
    : controls (*this, context),
      stageName (controls.add<QvSimpleLabel> ({ .bounds = { 7, bottomRow, description.fieldX - 7, rowHeight } }))
{
    setSize (515, bottomRow + rowHeight);
    stageName.setBorderSize ({});
    stageName.setFont (getBodyFont());
    shape.scale = description.scale;

    for (size_t i = 0; i < description.stages.size(); ++i)
    {
        const auto [kind, parameter] = description.stages[i];
        const auto& look = stageLooks[(int) kind];
        const auto inDecibels = kind == Kind::sustain && description.scale == EnvelopeShape::Scale::decibels;

        auto& point = controls.add<ADSRPoint> ({ .picture = look.picture, .parameter = parameter });
        point.onParameterChange = [this] { layoutPoints(); };
        points.push_back (&point);
        shape.stages[i] = { kind, { point.getParameter()->minValue, point.getParameter()->maxValue } };

        const Bounds place { description.fieldX, bottomRow, 57, rowHeight };
        auto& field = controls.add<QvTextSlider> ({ noPicture, place, nullptr, parameter, inDecibels ? 0.1 : 1.0 });
        field.setTextValueSuffix (kind != Kind::sustain ? "ms" : inDecibels ? "db" : "%");
        field.setTitle (juce::translate (look.key));
        field.shortcuts.assignment = description.fieldsOpenAssignment;
        fields.push_back (&field);
    }

    showField (0);
    layoutPoints();
}

QvAHDSCurve::QvAHDSCurve (ControlContext context) : EnvelopeCurve (context, vibratoEnvelope) {}
QvADSRCurve::QvADSRCurve (ControlContext context) : EnvelopeCurve (context, sampleEnvelope) {}

void EnvelopeCurve::layoutPoints()
{
    for (size_t i = 0; i < points.size(); ++i)
        shape.stages[i].value = points[i]->getParameterValue();

    for (int stage = 0; auto* point : points)
    {
        const auto corner = shape.getPoint (stage++).transformedBy (plotToCurve()).translated (-8.0f, -8.0f);
        point->setTopLeftPosition ((int) corner.x, (int) corner.y);
    }

    repaint();
}

void EnvelopeCurve::showField (int stage)
{
    const auto kind = shape.stages[(size_t) stage].kind;
    stageName.setText (juce::translate (stageLooks[(int) kind].key), juce::dontSendNotification);

    for (auto* field : fields)
        field->setVisible (field == fields[(size_t) stage]);
}

void EnvelopeCurve::setHovered (std::optional<int> stage)
{
    if (std::exchange (hovered, stage) == stage)
        return;

    for (int i = 0; auto* point : points)
        point->setSelected (stage == i++);

    if (stage)
        showField (*stage);

    setMouseCursor (stage ? juce::MouseCursor::PointingHandCursor : juce::MouseCursor::NormalCursor);
    repaint();
}

void EnvelopeCurve::paint (juce::Graphics& g)
{
    const juce::Colour guides (0xffd4d4d4);

    g.setColour (guides);
    g.fillRect (plotLeft, axisRow - 1.0f, 503.0f, 1.0f);

    g.setColour (juce::Colour (0xff00b0ee));
    g.strokePath (shape.createPath(), juce::PathStrokeType (2.0f, juce::PathStrokeType::beveled), plotToCurve());

    if (! hovered)
        return;

    // How far the point can go.
    const auto point = shape.getPoint (*hovered).transformedBy (plotToCurve());
    const auto travel = shape.getTravel (*hovered) + plotLeft;
    const auto level = EnvelopeShape::fullLevel;

    g.setColour (guides);
    g.drawRoundedRectangle (shape.stages[(size_t) *hovered].kind == Kind::sustain
                                ? juce::Rectangle (std::floor (point.x) - 2.5f, axisRow - level + 0.5f, 4.0f, level)
                                : juce::Rectangle (travel.getStart() + 0.5f, point.y - 2.5f, travel.getLength(), 4.0f),
                            2.0f, 1.0f);
}

//==============================================================================
void EnvelopeCurve::mouseMove (const juce::MouseEvent& e) { setHovered (shape.findStageAt (toPlot (e))); }

void EnvelopeCurve::mouseDown (const juce::MouseEvent& e)
{
    if (e.mods.isCtrlDown())
    {
        for (auto* point : points)
            if (! hovered || point->isSelected())
                point->reset();
    }
    else if (hovered && (e.mods.isRightButtonDown() || e.mods.isAltDown()))
    {
        points[(size_t) *hovered]->showAutomationWindow();
    }
    else if (hovered)
    {
        const auto offset = toPlot (e) - shape.getPoint (*hovered);
        grabOffset = juce::Point (std::trunc (offset.x), std::trunc (offset.y));
    }
}

void EnvelopeCurve::mouseDrag (const juce::MouseEvent& e)
{
    if (! hovered || ! grabOffset)
        return;

    auto& point = *points[(size_t) *hovered];
    point.beginGesture();
    point.change (shape.getValueAt (*hovered, toPlot (e) - *grabOffset));
}

void EnvelopeCurve::mouseUp (const juce::MouseEvent& e)
{
    grabOffset.reset();

    for (auto* point : points)
        point->endGesture();

    mouseMove (e);
}

}
