#include "HostedPlugin.h"
#include "InstrumentWindow.h"
#include "LiveSound.h"
#include "OfflineRender.h"
#include "base/Program.h"
#include "base/files/ReplaceFile.h"

#include <csignal>
#include <cstdio>
#include <map>

#if JUCE_LINUX
#include <unistd.h>
#endif

namespace norx
{

namespace
{
constexpr const char* help = R"(norx_host PLUGIN [OPTION...]
Loads the built plug-in (its VST3 bundle or its VST2 library) as a workstation does,
then does what the options ask for, in this order:

  --state FILE        give it the document of a song (XML, root PYR_STATE) before it is prepared
  --sound FILE.wav    render to a 24-bit WAV file
  --sent FILE.mid     store the MIDI that it sends while it renders
  --song FILE.mid     the notes, tempo and time signature to render (default: nothing is played)
  --rate HZ           sample rate (48000)
  --block FRAMES      frames in a block (512)
  --tail SECONDS      time after the last event (2)
  --parameters        print index, name and value of every parameter
  --store FILE        store its document
  --picture FILE.png  open the editor and store a picture of its window
  --click X,Y         before the picture, click there in the window; may be repeated (Linux, with xdotool)
  --drag X,Y,X,Y      the same, but drag from one place to the other; clicks and drags keep their order
  --settle SECONDS    time after the editor was painted, and after each click or drag (1)
  --play              open the editor with live sound and MIDI until the window is closed
  --keep FOLDER       with --play: store its document and the chosen devices there, once a minute and at the end, and
                      begin with them the next time

norx_host --can-play  succeeds when there are a display and a sound output
)";

/** The options given, with their values; a flag's value is "". */
class Options
{
public:
    Options (const juce::StringArray& arguments, juce::String& error)
    {
        for (int i = 0; i < arguments.size(); ++i)
        {
            const auto& name = arguments[i];

            if (! name.startsWith ("--"))
                values["plugin"] = name;
            else if (isFlag (name))
                values[name] = {};
            else if ((name == "--click" || name == "--drag") && i + 1 < arguments.size())
                addGesture (name, arguments[++i], error);
            else if (needsValue (name) && i + 1 < arguments.size())
                values[name] = arguments[++i];
            else
                error = "What does " + name + " mean?";
        }
    }

    bool has (const char* name) const { return values.count (name) > 0; }

    double getNumber (const char* name, double otherwise) const
    {
        return has (name) ? values.at (name).getDoubleValue() : otherwise;
    }

    juce::File getFile (const char* name) const
    {
        return has (name) ? juce::File::getCurrentWorkingDirectory().getChildFile (values.at (name)) : juce::File();
    }

    std::vector<juce::Line<int>> gestures;      // from the press to the release

private:
    void addGesture (const juce::String& name, const juce::String& value, juce::String& error)
    {
        const auto numbers = juce::StringArray::fromTokens (value, ",", {});
        const auto count = name == "--click" ? 2 : 4;

        if (numbers.size() != count || numbers.contains ({}) || ! value.containsOnly ("0123456789,"))
            error = "What does " + name + " " + value + " mean?";
        else
            gestures.emplace_back (numbers[0].getIntValue(), numbers[1].getIntValue(), numbers[count - 2].getIntValue(),
                                   numbers[count - 1].getIntValue());
    }

    static bool isFlag (const juce::String& name)
    {
        return juce::StringArray { "--parameters", "--play", "--can-play", "--help" }.contains (name);
    }

    static bool needsValue (const juce::String& name)
    {
        return juce::StringArray { "--state", "--sound", "--sent",    "--song",   "--rate", "--block",
                                   "--tail",  "--store", "--picture", "--settle", "--keep" }
            .contains (name);
    }

    std::map<juce::String, juce::String> values;
};

int fail (const juce::String& message)
{
    std::fprintf (stderr, "%s\n", message.toRawUTF8());
    return 1;
}

/** Does everything again on a private display, and passes on what is said there. */
int runOnPrivateDisplay (const juce::StringArray& arguments)
{
    const auto host = juce::File::getSpecialLocation (juce::File::currentExecutableFile);
    juce::StringArray command { juce::String::fromUTF8 (NORX_WITH_DISPLAY), host.getFullPathName() };
    command.addArray (arguments);
    juce::ChildProcess process;

    if (! process.start (command))
        return fail ("Can't start a private display");

    char text[4096];

    while (const auto size = process.readProcessOutput (text, sizeof (text)))
        std::fwrite (text, 1, (size_t) size, stdout);

    process.waitForProcessToFinish (-1);
    return (int) process.getExitCode();
}

juce::Result takePicture (juce::AudioProcessor& plugin, const Options& options)
{
    InstrumentWindow window (plugin);

    if (! window.hasEditor())
        return juce::Result::fail ("The instrument has no editor");

    if (! window.waitUntilPainted())
        return juce::Result::fail ("The editor is never painted");

    const auto timeToSettle = juce::roundToInt (1000.0 * options.getNumber ("--settle", 1.0));
    juce::MessageManager::getInstance()->runDispatchLoopUntil (timeToSettle);

    for (const auto& gesture : options.gestures)
    {
        if (! window.usePointer (gesture))
            return juce::Result::fail ("Can't move the pointer: that needs X11 and xdotool");

        juce::MessageManager::getInstance()->runDispatchLoopUntil (timeToSettle);
    }

    const auto file = options.getFile ("--picture");
    return window.savePicture (file) ? juce::Result::ok()
                                     : juce::Result::fail ("Can't store a picture in " + file.getFullPathName());
}

/** Does the same thing every minute while it exists. */
struct EachMinute : private juce::Timer
{
    explicit EachMinute (std::function<void()> toDo) : task (std::move (toDo)) { startTimer (60000); }
    void timerCallback() override { task(); }

    const std::function<void()> task;
};

juce::Result playLive (HostedPlugin& instrument, const juce::File& folder)
{
    const auto recall = [&] (const char* name) {
        return folder != juce::File() ? juce::parseXML (folder.getChildFile (name)) : nullptr;
    };

    const auto keep = [&] (const char* name, const std::unique_ptr<juce::XmlElement>& document) {
        const auto file = folder.getChildFile (name);
        return folder == juce::File() || document == nullptr || file.loadFileAsString() == document->toString()
            || (folder.createDirectory().wasOk() && replaceFile (file, *document));
    };

    auto& plugin = *instrument.get();
    LiveSound sound (recall ("Devices.xml").get());

    if (sound.getError().isNotEmpty())
        return juce::Result::fail (sound.getError());

    plugin.releaseResources();
    plugin.setNonRealtime (false);

    if (const auto document = recall ("Song.xml"))
        instrument.setState (*document);

#if JUCE_LINUX
    // Whoever closes the terminal closes the guitar, too, and must not lose their work. The framework knows only Ctrl+C.
    for (const int ending : { SIGHUP, SIGTERM })
        if (std::signal (ending, SIG_IGN) != SIG_IGN)       // or else nohup has asked for it
            std::signal (ending, [] (int) { std::raise (SIGINT); });
#endif

    // A bare machine may have no other fonts than those that the build installs.
    juce::LookAndFeel::getDefaultLookAndFeel().setDefaultSansSerifTypefaceName ("Roboto");
    const auto panel = sound.createPanel();
    juce::Label warning ({}, "Can't keep your work in " + folder.getFullPathName() + ". Is the disk full?");
    warning.setColour (juce::Label::textColourId, juce::Colours::orange);
    warning.setBounds (180, 0, 1000, panel->getHeight());
    panel->addChildComponent (warning);
    InstrumentWindow window (plugin, panel.get());
    sound.play (plugin);

    const auto keepWork = [&] {
        return keep ("Song.xml", instrument.getState()) && keep ("Devices.xml", sound.getChoice());
    };

    // When the screen goes, its library ends the program at once.
    const EachMinute keeper ([&] { warning.setVisible (! keepWork()); });
    juce::MessageManager::getInstance()->runDispatchLoop();

    return keepWork() ? juce::Result::ok() : juce::Result::fail (warning.getText());
}

int useInstrument (const Options& options)
{
    RenderJob job;
    job.song = options.getFile ("--song");
    job.sound = options.getFile ("--sound");
    job.midi = options.getFile ("--sent");
    job.sampleRate = options.getNumber ("--rate", job.sampleRate);
    job.blockSize = juce::roundToInt (options.getNumber ("--block", job.blockSize));
    job.tail = options.getNumber ("--tail", job.tail);

    if (job.sampleRate < 8000.0 || job.blockSize < 1 || job.tail < 0.0)
        return fail ("The rate, block size or tail can't be used");

    juce::String error;
    HostedPlugin instrument (options.getFile ("plugin"), job.sampleRate, job.blockSize, error);
    auto* plugin = instrument.get();

    if (plugin == nullptr)
        return fail (error);

    if (options.has ("--state"))
    {
        const auto document = juce::parseXML (options.getFile ("--state"));

        if (document == nullptr || ! document->hasTagName ("PYR_STATE"))
            return fail ("There is no song's document in " + options.getFile ("--state").getFullPathName());

        instrument.setState (*document);
    }

    // Not in real time: then preparing takes until the sample library is read.
    plugin->setNonRealtime (true);
    plugin->prepareToPlay (job.sampleRate, job.blockSize);

    if (options.has ("--sound") || options.has ("--sent"))
    {
        juce::String report;

        if (const auto result = renderOffline (*plugin, job, report); result.failed())
            return fail (result.getErrorMessage());

        std::printf ("%s\n", report.toRawUTF8());
    }

    if (options.has ("--parameters"))
        std::printf ("%s", instrument.describeParameters().toRawUTF8());

    if (options.has ("--store"))
    {
        const auto document = instrument.getState();

        if (document == nullptr || ! document->writeTo (options.getFile ("--store")))
            return fail ("Can't store the instrument's document");
    }

    if (options.has ("--picture"))
        if (const auto result = takePicture (*plugin, options); result.failed())
            return fail (result.getErrorMessage());

    if (options.has ("--play"))
        if (const auto result = playLive (instrument, options.getFile ("--keep")); result.failed())
            return fail (result.getErrorMessage());

    return 0;
}

int run (const juce::StringArray& arguments)
{
    juce::String error;
    const Options options (arguments, error);

    if (error.isNotEmpty())
        return fail (error + "\n\n" + help);

    if (options.has ("--can-play"))
    {
        if (! program::hasDisplay())
            return fail ("There is no display");

        const juce::ScopedJuceInitialiser_GUI framework;
        const LiveSound sound;
        return sound.getError().isEmpty() ? 0 : fail (sound.getError());
    }

    if (! options.has ("plugin"))
        return fail (help);

    if (! options.gestures.empty() && ! options.has ("--picture"))
        return fail ("Clicks and drags need --picture");

    if (! program::hasDisplay() && options.has ("--play"))
        return fail ("There is no display");

    if (! program::hasDisplay() && options.has ("--picture"))
        return runOnPrivateDisplay (arguments);

    const juce::ScopedJuceInitialiser_GUI framework;   // this thread is the message thread
    return useInstrument (options);
}
}

}

int main (int argc, char** argv)
{
    // Tells the framework that this is an application, not a plug-in: only then it survives what an X server calls
    // an error, such as a question about a window that has just gone.
    juce::JUCEApplicationBase::createInstance = []() -> juce::JUCEApplicationBase* { return nullptr; };

#if JUCE_LINUX
    // A browser that is opened from here may outlive us, and must not hold on to what ./run has locked.
    close_range (3, ~0u, CLOSE_RANGE_CLOEXEC);
#endif
    norx::program::stayOffOthersScreens();
    return norx::run (norx::program::getArguments (argc, argv));
}
