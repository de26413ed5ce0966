#include "Stopwatch.h"
#include "base/SharedTables.h"
#include "ui/presets/browser/QvPresetLoadingWindow.h"

#include <cstdio>

/** A browser of 5,000 global presets should show its first picture within a third of a second, and the next one after
    a key in the search field long before the next key. */
namespace norx
{

struct NoContents : PresetContents
{
    bool load (PresetKind, const juce::File&) override { return false; }
    bool save (PresetKind, const PresetRecord&) override { return false; }
    PresetRecord describe (PresetKind) const override { return {}; }
    bool hasUnsavedChanges (PresetKind) const override { return false; }
};

static void writePresets (const juce::File& folder)
{
    const auto body = juce::String::repeatedString ("<Param Name=\"M-Pan\" Value=\"0.0\"/>\n", 475);

    for (int i = 0; i < 5000; ++i)
    {
        const auto file = folder.getChildFile (i < 1000 ? "" : "Set " + juce::String (i % 20))
                              .getChildFile ("Sound " + juce::String (i) + ".norxstate");
        file.create();
        file.appendText ("<State Author=\"Ann\" Category=\"" + juce::String (genres[i % 13])
                         + "\" Dist=\"Clean\" Type=\"Lead\" Lib=\"Neck\" Rating=\"3\">" + body + "</State>");
        file.setLastModificationTime (juce::Time::getCurrentTime() - juce::RelativeTime::hours (i + 1));
    }
}

template <typename Type>
static Type& findChild (juce::Component& parent)
{
    const auto& children = parent.getChildren();
    return dynamic_cast<Type&> (**std::find_if (children.begin(), children.end(),
                                                [] (auto* child) { return dynamic_cast<Type*> (child) != nullptr; }));
}

static void measure (const juce::File& folder)
{
    NoContents contents;
    const UserSettings settings;
    PresetLibraries libraries (contents, "User");
    libraries.get (PresetKind::Global).rescan (folder);
    libraries.get (PresetKind::FxEq).rescan (folder.getChildFile ("None"));
    std::optional<QvPresetLoadingWindow> window;

    const auto report = [&] (const juce::String& what, const std::function<void()>& work) {
        const auto time = processorMilliseconds ([&] {
            work();
            window->createComponentSnapshot (window->getLocalBounds());
        });
        std::printf ("%-20s %6.1f ms of processor time, %d rows\n", what.toRawUTF8(), time,
                     findChild<PresetContent> (*window).getRows().size());
    };

    // The instrument's window has loaded the typefaces by the time that a browser opens.
    report ("empty library", [&] { window.emplace (libraries, PresetKind::FxEq, settings, [] {}).rescan(); });
    report ("first opening", [&] { window.emplace (libraries, PresetKind::Global, settings, [] {}).rescan(); });
    report ("next opening", [&] { window->rescan(); });

    auto& content = findChild<PresetContent> (*window);

    for (const juce::String text : { "s", "so", "sound 4", "sound 49", "*" })
        report ("search " + text, [&] { findChild<juce::Label> (content).setText (text, juce::sendNotificationSync); });

    report ("sort by name", [&] {
        auto& table = findChild<juce::TableListBox> (content);
        table.getModel()->sortOrderChanged (1, false);
    });
}

}

int main()
{
    const juce::ScopedJuceInitialiser_GUI framework;
    const auto folder = juce::File::createTempFile ("");
    norx::writePresets (folder);
    norx::measure (folder);
    folder.deleteRecursively();
}
