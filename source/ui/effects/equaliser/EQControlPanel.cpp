/*
 * Draws the equaliser's bands and their summed response, and lets the mouse select, drag and add
 * bands. refresh() compares each band's settings and the history rate with those it saw last,
 * recomputes the curves that are affected and rebuilds the total from the stored responses. Mouse
 * actions write parameters and leave the curves to refresh(), which a double click calls itself so
 * that it can select the new band. Painting and hit testing work on the settings that refresh()
 * stored, not on the parameters.
 */
#include "ui/effects/equaliser/EQControlPanel.h"

#include "core/routing/FxRouting.h"
#include "ui/effects/common/EffectColours.h"

namespace norx
{

using namespace EqGeometry;

namespace
{

constexpr int curvePoints = 500;
constexpr float highestNewLowCutHz = 100.0f;

float getCurveX (size_t index)
{
    // Steps are even in x: index 0 lies at the lowest frequency and index 499 at the highest.
    return juce::jmap ((float) index / (curvePoints - 1), frequencyToX (EqBand::lowestHz),
                       frequencyToX (EqBand::highestHz));
}

/** With gaps where the response leaves the frame. */
juce::Path makeCurve (const std::vector<float>& responseDb)
{
    juce::Path curve;
    auto wasInside = false;

    for (size_t i = 0; i < responseDb.size(); ++i)
    {
        const juce::Point point (getCurveX (i), gainToY (responseDb[i]));
        // Half a pixel of tolerance keeps a curve that runs right along the edge of the frame.
        const auto isInside = point.y >= pointArea.y - 0.5f && point.y <= pointArea.bottom() + 0.5f;

        if (isInside && wasInside)
            curve.lineTo (point);
        else if (isInside)
            curve.startNewSubPath (point);

        wasInside = isInside;
    }

    return curve;
}

juce::Rectangle<int> getIconArea (const EqBand& band, const ImageStrip& icon)
{
    return juce::Rectangle (icon.displaySize, icon.displaySize).withCentre (getPointOf (band));
}

}

EQControlPanel::EQControlPanel (EffectParameters& parameters, FxDisplays rack) : values (parameters), displays (rack)
{
    setBounds (curveArea);
    const auto icons = getFxEditorImages();

    // Image 0 is skipped: band 0 takes image 1, and paint() shifts its colours by one in the same
    // way.
    for (size_t i = 0; i < bands.size(); ++i)
        bands[i].icon = ImageStrip::fromImage (icons[i + 1]);
}

void EQControlPanel::refresh()
{
    const auto rate = displays.getEqualiserHistory().getHistoryRate();
    // The exchange stores the new rate and returns the old one. Each response depends on the rate,
    // so a new one recomputes the bands even if their settings are the same.
    const auto isNewRate = std::exchange (sampleRate, rate) != rate;
    auto hasChanged = std::exchange (solo, displays.getSoloBand()) != displays.getSoloBand();

    for (int index = 0; index < numBands; ++index)
    {
        auto& band = bands[(size_t) index];

        if (const auto now = FxRouting::getEqBand (values.getAll(), index); isNewRate || now != band.settings)
        {
            band.settings = now;
            computeBandCurve (band);
            hasChanged = true;
        }
    }

    if (selected < 0 || ! getBand (selected).activated)
    {
        selected = values.findLastOn (BandParameter::activated, numBands);
        // A drag writes to the selected band, so it must not go on when another band takes that
        // place.
        drag.reset();
    }

    if (hasChanged)
    {
        rebuildTotalCurve();
        repaint();
    }
}

void EQControlPanel::computeBandCurve (Band& band) const
{
    auto settings = band.settings;
    settings.enabled = true;                // a band that is switched off still shows what it would do

    // A narrow peak may lie between two points: the nearer one is taken at the peak itself.
    auto grid = QvEQHistory::frequencyGrid (curvePoints, sampleRate);

    if (settings.type == FilterType::peak)
    {
        // The frequency has to lie between the two limits, or the index below would fall outside
        // the grid. A share of 0.25 gives 124.75, so point 125 is moved to the peak.
        const auto share = juce::mapFromLog10 (settings.frequency, EqBand::lowestHz, EqBand::highestHz);
        grid[(size_t) juce::roundToInt (share * (curvePoints - 1))] =
            juce::MathConstants<float>::twoPi * settings.frequency / sampleRate;
    }

    // Beyond half the rate, a response would repeat itself backwards.
    for (auto& angle : grid)
        angle = std::min (angle, 0.999f * juce::MathConstants<float>::pi);

    // The response is kept besides the path, because rebuildTotalCurve() adds it up without
    // computing the filters again.
    EqFilter (settings, sampleRate).getMagnitudeResponseDb (grid, band.responseDb);
    band.curve = makeCurve (band.responseDb);
}

void EQControlPanel::rebuildTotalCurve()
{
    // Starts at 0 dB throughout, so the total is a flat line when no band is heard. Adding
    // decibels multiplies the bands' gains.
    std::vector<float> totalDb (curvePoints);

    for (const auto& band : bands)
        if (band.settings.isHeard())
            juce::FloatVectorOperations::add (totalDb.data(), band.responseDb.data(), curvePoints);

    totalCurve = makeCurve (totalDb);
    totalArea.clear();
    totalArea.startNewSubPath (getCurveX (0), gainToY (0.0f));

    // The area is clamped to the frame instead of broken into pieces like the curve, as a fill
    // needs one closed outline. It starts and ends on the 0 dB line, so what is filled lies
    // between that line and the curve.
    for (size_t i = 0; i < totalDb.size(); ++i)
        totalArea.lineTo (getCurveX (i), std::clamp<float> (gainToY (totalDb[i]), pointArea.y, pointArea.bottom() - 1));

    totalArea.lineTo (getCurveX (totalDb.size() - 1), gainToY (0.0f));
    totalArea.closeSubPath();
}

void EQControlPanel::paint (juce::Graphics& g)
{
    // No band is placed then, and -1 must not reach the index into the bands further down.
    if (selected < 0)
        return;

    for (int index = 0; index < numBands; ++index)
    {
        g.setColour (pointColours[index + 1].withAlpha (index == selected ? 1.0f : 0.5f));

        if (getBand (index).activated)
            g.strokePath (bands[(size_t) index].curve, juce::PathStrokeType (1.0f));
    }

    g.setColour (Palette::accent.withAlpha (0.09f));
    g.fillPath (totalArea);
    g.setColour (Palette::accent);
    g.strokePath (totalCurve, juce::PathStrokeType (2.0f));

    // The range check comes first, since the solo value may name no band and is used as an index
    // here.
    if (juce::isPositiveAndBelow (solo, numBands) && getBand (solo).activated)
    {
        g.setColour (pointColours[solo + 1].withAlpha (0.2f));
        g.fillRect (getSoloRange (getBand (solo)));
    }

    // Images are drawn with the opacity of the current colour, so without this the icons would
    // take on the faint one of the fills.
    g.setOpacity (1.0f);

    for (auto& band : bands)
    {
        band.icon.selected = &band == &bands[(size_t) selected];

        if (band.settings.activated)
            band.icon.draw (g, getIconArea (band.settings, band.icon).getPosition());
    }
}

//==============================================================================
int EQControlPanel::findBandAt (juce::Point<int> position) const
{
    // Tests the same rectangle that paint() draws the icon in. Where icons overlap, the lowest
    // band wins.
    const auto found = std::ranges::find_if (bands, [position] (const Band& band) {
        return band.settings.activated && getIconArea (band.settings, band.icon).contains (position);
    });

    return found != bands.end() ? (int) (found - bands.begin()) : -1;
}

void EQControlPanel::select (int index)
{
    if (index < 0 || index == selected)
        return;

    selected = index;
    repaint();
    onSelection();
}

void EQControlPanel::mouseMove (const juce::MouseEvent& e)
{
    const auto index = findBandAt (e.getPosition());
    setMouseCursor (index >= 0 ? juce::MouseCursor::PointingHandCursor : juce::MouseCursor::NormalCursor);
    select (index);
}

void EQControlPanel::mouseDown (const juce::MouseEvent& e)
{
    const auto index = findBandAt (e.getPosition());

    if (index < 0)
        return;

    select (index);
    const auto& band = getBand (index);
    drag = EqGeometry::Drag { band };
    // Matches a press without movement, so that mouseDrag() writes nothing until the mouse has
    // really moved.
    lastDragOffset = {};

    // A band pass is described by its upper frequency where the other types use q, so one or the
    // other is held. Gain is held just for types that have it.
    values.hold ({ BandParameter::frequency + index,
                   (band.isBandPass() ? BandParameter::upperFrequency : BandParameter::q) + index });

    if (hasGain (band.type))
        values.hold ({ BandParameter::gain + index });
}

void EQControlPanel::mouseDrag (const juce::MouseEvent& e)
{
    const auto offset = e.getOffsetFromDragStart();

    // The offset is stored during a drag only, and an event that repeats the last one is dropped.
    if (! drag.has_value() || std::exchange (lastDragOffset, offset) == offset)
        return;

    // Read from the parameters and not from the stored settings, so that each step builds on what
    // the step before has written, even if no refresh() came between them.
    const auto before = FxRouting::getEqBand (values.getAll(), selected);
    const auto after = drag->apply (before, e.getPosition(), offset.y, e.mods, selected == solo);

    // Pairs the first band's parameter with its field in the settings. Values that the drag left
    // alone are not written.
    for (const auto& [first, value] : { std::pair (BandParameter::frequency, &EqBand::frequency),
                                        { BandParameter::upperFrequency, &EqBand::upperFrequency },
                                        { BandParameter::gain, &EqBand::gainDb },
                                        { BandParameter::q, &EqBand::q } })
        if (after.*value != before.*value)
            values.set (first + selected, after.*value);
}

void EQControlPanel::mouseUp (const juce::MouseEvent&)
{
    drag.reset();
    values.letGo();
}

void EQControlPanel::mouseDoubleClick (const juce::MouseEvent& e)
{
    if (! juce::Rectangle<int> (pointArea).contains (e.getPosition()) || findBandAt (e.getPosition()) >= 0)
        return;

    const auto added = addBand (xToFrequency (e.x), yToGain (e.y));
    // Has to come before select(), since addBand() writes parameters only and the stored settings
    // do not know the new band yet. If no band was free, the index is -1 and select() ignores it.
    refresh();
    select (added);
}

int EQControlPanel::addBand (float hz, float gainDb)
{
    const auto index = values.findFirstOff (BandParameter::activated, numBands);

    if (index < 0)
        return index;

    // A double click at 80 Hz adds a low cut at 0 dB if no activated band is a high pass yet, else
    // a peak with the gain that was clicked. At 200 Hz it is a peak in either case.
    const auto isLowCut = hz <= highestNewLowCutHz && std::ranges::none_of (bands, [] (const Band& band) {
                              return band.settings.activated && band.settings.type == FilterType::highPass;
                          });

    values.set (BandParameter::type + index, (float) (isLowCut ? FilterType::highPass : FilterType::peak));
    values.set (BandParameter::frequency + index, hz);
    values.set (BandParameter::gain + index, isLowCut ? 0.0f : gainDb);
    values.set (BandParameter::q + index, 1.0f);
    values.set (BandParameter::order + index, 2.0f);
    values.setOn (BandParameter::enabled + index, true);
    values.setOn (BandParameter::activated + index, true);      // last, so that it is never heard half made
    return index;
}

}
