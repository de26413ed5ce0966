#include "InstrumentWindow.h"

#include <set>

namespace norx
{

/** Panel and editor, one above the other; follows the editor when it changes its size. */
class InstrumentWindow::Content : public juce::Component
{
public:
    Content (juce::AudioProcessor& plugin, juce::Component* panelToUse)
        : panel (panelToUse), editor (plugin.createEditorIfNeeded())
    {
        if (panel != nullptr)
            addAndMakeVisible (*panel);
        if (editor != nullptr)
            addAndMakeVisible (*editor);
        arrange();
    }

    bool hasEditor() const noexcept { return editor != nullptr; }

    /** Not while the window manager still has another size in mind. */
    bool fitsEditor() const noexcept
    {
        return editor != nullptr && getWidth() == editor->getWidth() && getHeight() == editor->getBottom();
    }

    void childBoundsChanged (juce::Component*) override { arrange(); }

private:
    void arrange()
    {
        const auto top = panel != nullptr ? panel->getHeight() : 0;

        if (editor != nullptr)
        {
            editor->setTopLeftPosition (0, top);
            setSize (editor->getWidth(), top + editor->getHeight());
        }
        if (panel != nullptr)
            panel->setSize (getWidth(), top);
    }

    juce::Component* panel;
    std::unique_ptr<juce::AudioProcessorEditor> editor;
};

InstrumentWindow::InstrumentWindow (juce::AudioProcessor& plugin, juce::Component* panel)
    : DocumentWindow (plugin.getName(), juce::Colours::black, minimiseButton | closeButton, false)
{
    setUsingNativeTitleBar (true);
    setContentOwned (new Content (plugin, panel), true);
    centreWithSize (getWidth(), getHeight());
    middle = getPosition();
    addToDesktop();     // only now: a window manager may keep the size and place with which it first saw a window
    setVisible (true);
}

InstrumentWindow::~InstrumentWindow() = default;

void InstrumentWindow::broughtToFront()
{
    DocumentWindow::broughtToFront();
    centreWithFrame();
}

void InstrumentWindow::moved()
{
    DocumentWindow::moved();
    centreWithFrame();
}

/** The window manager adds a frame, which belongs in the middle, too. Most put its corner where the window was to be. */
void InstrumentWindow::centreWithFrame()
{
    if (const auto* peer = getPeer())
        if (const auto frame = peer->getFrameSizeIfPresent())
            if (const juce::Point corner (frame->getLeft(), frame->getTop());
                getPosition() == middle || getPosition() == middle + corner)
                setTopLeftPosition (middle + (corner - juce::Point (frame->getRight(), frame->getBottom())) / 2);
}

/** An editor that grows beyond the screen moves its window up and to the left. */
void InstrumentWindow::childBoundsChanged (juce::Component* child)
{
    const auto before = getLocalBounds();
    DocumentWindow::childBoundsChanged (child);

    if (const auto* peer = getPeer(); peer != nullptr && isVisible() && getLocalBounds() != before)
    {
        const auto frame = peer->getFrameSizeIfPresent();
        const auto room = (frame ? *frame : juce::BorderSize<int>()).subtractedFrom (getParentMonitorArea());
        setTopLeftPosition (getBounds().constrainedWithin (room).getPosition());
    }
}

bool InstrumentWindow::hasEditor() const { return dynamic_cast<Content*> (getContentComponent())->hasEditor(); }

bool InstrumentWindow::usePointer (juce::Line<int> path)
{
    juce::StringArray command { "xdotool" };
    const auto moveTo = [&] (juce::Point<float> position) {
        const auto pixel = juce::Desktop::getInstance().getDisplays().logicalToPhysical (localPointToGlobal (position));
        command.addTokens ("mousemove " + pixel.roundToInt().toString().removeCharacters (",") + " sleep 0.03", false);
    };

    const juce::Line line (path.getStart().toFloat(), path.getEnd().toFloat());
    const auto steps = path.getStart() == path.getEnd() ? 0 : 8;

    moveTo (line.getStart());
    command.addTokens ("mousedown 1 sleep 0.03", false);

    for (int step = 1; step <= steps; ++step)
        moveTo (line.getPointAlongLineProportionally ((float) step / (float) steps));

    command.addTokens ("mouseup 1", false);

    // The editor must see each event while the pointer is still there. The shell says how it went: the framework
    // forgets the exit code of a process that it has seen end.
    command.insert (0, "sh");
    command.insert (1, "-c");
    command.insert (2, "\"$0\" \"$@\" && echo done");
    juce::ChildProcess xdotool;

    if (! xdotool.start (command))
        return false;

    while (xdotool.isRunning())
        juce::MessageManager::getInstance()->runDispatchLoopUntil (5);

    return xdotool.readAllProcessOutput().trim().endsWith ("done");
}

/** A window that is still to be painted has one colour, or two where it has grown. */
static bool showsAnything (const juce::Image& picture)
{
    std::set<juce::uint32> colours;
    for (int y = 0; y < picture.getHeight(); y += 4)
        for (int x = 0; x < picture.getWidth(); x += 4)
            colours.insert (picture.getPixelAt (x, y).getARGB());

    return colours.size() > 10;
}

bool InstrumentWindow::waitUntilPainted()
{
    const juce::TemporaryFile picture (".png");
    const auto start = juce::Time::getMillisecondCounter();

    while (juce::Time::getMillisecondCounter() - start < 60000)
    {
        juce::MessageManager::getInstance()->runDispatchLoopUntil (20);

        if (dynamic_cast<Content*> (getContentComponent())->fitsEditor() && savePicture (picture.getFile())
            && showsAnything (juce::ImageFileFormat::loadFrom (picture.getFile())))
            return true;
    }
    return false;
}

bool InstrumentWindow::savePicture (const juce::File& file) const
{
    file.deleteFile();

    if ((juce::SystemStats::getOperatingSystemType() & juce::SystemStats::Linux) != 0)
    {
        // With X11 the framework's own snapshot ends the process when the picture is deleted.
        juce::ChildProcess import;
        const juce::String window (reinterpret_cast<juce::pointer_sized_int> (getWindowHandle()));
        return import.start (juce::StringArray { "import", "-screen", "-window", window, "+repage",
                                                 "png24:" + file.getFullPathName() })
            && import.waitForProcessToFinish (-1) && file.getSize() > 0;
    }

    juce::FileOutputStream stream (file);
    const auto picture = juce::createSnapshotOfNativeWindow (getWindowHandle())
                             .getClippedImage (getLocalBounds()); // without the frame around it
    return picture.isValid() && stream.openedOk() && juce::PNGImageFormat().writeImageToStream (picture, stream);
}

void InstrumentWindow::closeButtonPressed() { juce::MessageManager::getInstance()->stopDispatchLoop(); }

}
