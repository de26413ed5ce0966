#include "ui/presets/PresetWindows.h"

#include "ui/kit/Screen.h"
#include "ui/kit/windows/WindowFamily.h"
#include "ui/presets/PresetActions.h"
#include "ui/presets/PresetSaveDialog.h"
#include "ui/presets/browser/QvPresetLoadingWindow.h"

namespace norx
{

namespace
{
void present (juce::Component& window, juce::Component& opener, bool alwaysOnTop)
{
    joinWindowFamily (window, opener);
    window.setAlwaysOnTop (alwaysOnTop);
    centreOnMainDisplay (window);
    showOnDesktop (window);
}

juce::Component* ifVisible (juce::Component* window)
{
    return window != nullptr && window->isVisible() ? window : nullptr;
}
}

PresetWindows::PresetWindows (juce::Component& ownerToUse, const PresetContext& contextToUse, PresetKind presetKind)
    : owner (ownerToUse), context (contextToUse), kind (presetKind)
{
    joinWindowFamily (asker, owner);
}

PresetWindows::~PresetWindows() = default;

juce::Component* PresetWindows::getBrowser() const { return ifVisible (browser.get()); }
juce::Component* PresetWindows::getSaveDialog() const { return ifVisible (saveDialog.get()); }

void PresetWindows::showBrowser()
{
    if (browser == nullptr)
        browser = std::make_unique<QvPresetLoadingWindow> (context.libraries, kind, context.parameters.settings,
                                                           [this] { loaded(); });

    browser->rescan();
    present (*browser, owner, context.parameters.settings.alwaysOnTop);
}

void PresetWindows::showSaveDialog (std::function<void()> goOn)
{
    finishTyping();         // a number that is still being typed is saved, too
    saveDialog = std::make_unique<PresetSaveDialog> (context.libraries, kind, context.parameters.settings,
                                                     [this, goOn] (bool isSaved) {
                                                         if (isSaved)
                                                             saved();
                                                         juce::NullCheckedInvocation::invoke (goOn);
                                                     });
    present (*saveDialog, owner, true);
}

void PresetWindows::saveInPlace (std::function<void()> goOn)
{
    auto& library = getLibrary();
    const auto held = context.libraries.getContents().describe (kind);
    auto record = held;

    if (kind == PresetKind::Global)
    {
        record = library.getCurrentPresetRecord();      // the file keeps what it says of itself
        record.library = held.library;
    }

    // A riff that is new, imported or a song's may have the name of a file that it never came from.
    // Another guitar or program may have written the file since, or one that was moved there has its place.
    if (const auto current = library.getCurrent(); ! record.file.existsAsFile() || record.file != current.file
                                                   || record.name != current.name || ! library.isFileUntouched())
        return showSaveDialog (std::move (goOn));

    if (! library.save (record))
        return showFailedToSaveWarning (getAsker(), std::move (goOn));

    saved();
    juce::NullCheckedInvocation::invoke (goOn);
}

void PresetWindows::step (int direction)
{
    const auto workOf = [this] { return context.libraries.getContents().getUnsavedWork (kind); };

    // Meanwhile a key may choose another strum pattern: of that one nobody was asked.
    confirmDiscard ([this, direction, workOf, asked = workOf()] {
        if (workOf() == asked && loadNeighbouringPreset (getLibrary(), direction))
            loaded();
    });
}

void PresetWindows::confirmDiscard (std::function<void()> proceed)
{
    showPresetUnsavedWarning (getAsker(), context.libraries, kind, std::move (proceed));
}

/** It is never seen, but questions appear in its middle. */
juce::Component& PresetWindows::getAsker()
{
    asker.setBounds (owner.getTopLevelComponent()->getScreenBounds());
    return asker;
}

void PresetWindows::loaded() const
{
    if (onLoaded != nullptr)
        onLoaded();
}

void PresetWindows::saved() const
{
    if (onSaved != nullptr)
        onSaved();
}

}
