#include "ui/riff/views/RiffViewerLayout.h"

#include "ui/riff/lanes/ChordComponent.h"
#include "ui/riff/views/MapHeadComponent.h"

namespace norx
{

RiffViewerLayout layoutRiffViewer (int width, int height, const UserSettings& settings)
{
    using Layout = RiffViewerLayout;
    constexpr int border = Layout::border;

    Layout layout;
    Layout::Area rest (width, height);

    if (settings.riffRightPanelVisible)
        layout.rightPane = rest.removeFromRight (160).withTrimmedRight (border).reduced (0, border);

    rest.removeFromTop (border);

    if (settings.riffTopPanelVisible)
    {
        constexpr int below = border + MapHeadComponent::preferredHeight + ChordComponent::preferredHeight
                            + Layout::leastMapHeight + border + Layout::footHeight;

        layout.instrument = rest.removeFromTop (std::min (Layout::guitarHeight, rest.getHeight() - below))
                                .withWidth (std::max (Layout::leastWidth, rest.getWidth()));
        rest.removeFromTop (border);
    }

    rest = rest.withTrimmedLeft (94).withTrimmedRight (31);
    layout.thumbnail = rest.removeFromBottom (Layout::footHeight).reduced (0, 5);
    rest.removeFromBottom (border);

    layout.ruler = rest.removeFromTop (MapHeadComponent::preferredHeight);
    layout.chordLane = rest.removeFromTop (ChordComponent::preferredHeight);
    layout.firstButton = { 13, layout.ruler.getY() + 38, 26, 26 };

    const int forLane = settings.riffControllerLaneVisible ? settings.riffControllerLaneHeight + border : 0;
    layout.map = rest.removeFromTop (std::max (Layout::leastMapHeight, rest.getHeight() - forLane));
    layout.verticalBar = layout.map.withX (layout.map.getRight() + 9).withWidth (9);

    if (settings.riffControllerLaneVisible)
    {
        layout.splitter = rest.removeFromTop (border).withX (0).withWidth (width);
        layout.controllerLane = rest;
    }

    return layout;
}

}
