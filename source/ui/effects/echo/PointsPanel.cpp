/*
 * Shows the echo's taps as points and turns mouse gestures into parameter changes. The parameters
 * decide what is seen: refresh() takes positions, visibility and selection from them, and a drag
 * writes time and pan without moving the point itself. A selection by mouse goes through select(),
 * which refreshes the panel and then calls onSelection. A selection that refresh() changes is not
 * reported, so the owner has to ask for it afterwards.
 */
#include "ui/effects/echo/PointsPanel.h"

#include "amp/fx/QvDelayV1.h"

namespace norx
{

PointsPanel::PointsPanel (EffectParameters& parameters) : values (parameters)
{
    setBounds (area);
    const auto icons = getFxEditorImages();

    // The points start hidden; refresh() shows those whose taps are activated.
    for (size_t tap = 0; tap < QvDelayV1::numTaps; ++tap)
        addChildComponent (points.add (new FXRoundPoint (icons[tap])));
}

void PointsPanel::refresh()
{
    if (selected < 0 || ! values.isOn (TapParameter::activated + selected))
    {
        // A drag belongs to the selected tap, so it ends when that tap goes; otherwise it would
        // move the tap selected in its place.
        selected = values.findLastOn (TapParameter::activated, points.size());
        isDragging = false;
    }

    for (int tap = 0; tap < points.size(); ++tap)
    {
        points[tap]->setCentrePosition (TapGeometry::positionFor (getPlace (tap)));
        points[tap]->setVisible (values.isOn (TapParameter::activated + tap));
        points[tap]->setSelected (tap == selected);
    }
}

juce::String PointsPanel::getTapName (int tap) const
{
    return (getPlace (tap).pan > 0.0f ? "R" : "L") + juce::String (tap + 1);
}

TapGeometry::Place PointsPanel::getPlace (int tap) const
{
    return { (int) values.get (TapParameter::time + tap), values.get (TapParameter::pan + tap) };
}

void PointsPanel::setPlace (int tap, TapGeometry::Place place)
{
    const auto before = getPlace (tap);

    if (place.time != before.time)
        values.set (TapParameter::time + tap, (float) place.time);

    if (place.pan != before.pan)
        values.set (TapParameter::pan + tap, place.pan);
}

int PointsPanel::findTapAt (juce::Point<int> position) const
{
    // Where points overlap, the lowest tap number wins.
    for (int tap = 0; tap < points.size(); ++tap)
        if (points[tap]->isVisible() && points[tap]->getBounds().contains (position))
            return tap;

    return -1;
}

void PointsPanel::select (int tap)
{
    if (tap < 0 || tap == selected)
        return;

    selected = tap;
    refresh();
    // onSelection must be set by now, as calling an empty std::function throws.
    onSelection();
}

//==============================================================================
void PointsPanel::mouseMove (const juce::MouseEvent& e) { select (findTapAt (e.getPosition())); }

void PointsPanel::mouseDown (const juce::MouseEvent& e)
{
    const auto tap = findTapAt (e.getPosition());
    select (tap);
    isDragging = tap >= 0;

    if (isDragging)
        values.hold ({ TapParameter::time + tap, TapParameter::pan + tap });
}

void PointsPanel::mouseDrag (const juce::MouseEvent& e)
{
    // A press beside the point's exact centre must not move the tap, so nothing is written until
    // the mouse has moved.
    if (! isDragging || e.getOffsetFromDragStart().isOrigin())
        return;

    // Places are compared by their rounded pixel, since slightly different pans can put the point
    // on the same one. Below the base line there is no place, and the tap stays where it was.
    if (const auto place = TapGeometry::map (e.getPosition()))
        if (TapGeometry::positionFor (*place) != TapGeometry::positionFor (getPlace (selected)))
            setPlace (selected, *place);
}

void PointsPanel::mouseUp (const juce::MouseEvent&)
{
    isDragging = false;
    values.letGo();
}

void PointsPanel::mouseDoubleClick (const juce::MouseEvent& e)
{
    const auto tap = values.findFirstOff (TapParameter::activated, points.size());
    const auto place = TapGeometry::map (e.getPosition());

    if (tap < 0 || ! place.has_value() || findTapAt (e.getPosition()) >= 0)
        return;

    // Feedback, volume and filters are those that the tap had before.
    setPlace (tap, *place);
    values.setOn (TapParameter::enabled + tap, true);
    // Must come before select(), whose refresh() drops a selected tap that is not activated.
    values.setOn (TapParameter::activated + tap, true);
    select (tap);
}

}
