#include "ui/presets/PresetSaveDialog.h"

#include "ui/kit/Questions.h"
#include "ui/kit/looks/QvLookAndFeelWhite.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/kit/values/ComboBoxes.h"
#include "ui/presets/PresetActions.h"

namespace norx
{

namespace
{
constexpr int dialogWidth = 520, captionX = 41, fieldX = 122;
constexpr Bounds pathBounds { fieldX, 72, 360, 26 };
constexpr auto* neverInNames = "/\\:*.?\"<>|";

void prepareEntry (juce::Label& entry, const juce::String& text)
{
    entry.setEditable (true);
    entry.setJustificationType (juce::Justification::centredLeft);
    entry.setText (text, juce::dontSendNotification);
    entry.onEditorShow = [&entry] {
        finishTyping();         // the framework leaves the last field open when tabs follow each other quickly
        entry.getCurrentTextEditor()->setEscapeAndReturnKeysConsumed (false);
    };
}

/** In the left margin, or right before a control of the second column. */
void drawCaption (juce::Graphics& g, const char* key, juce::Rectangle<int> control)
{
    g.drawText (juce::translate (key), captionX, control.getY(), control.getX() - captionX - 6, control.getHeight(),
                control.getX() == fieldX ? juce::Justification::centredLeft : juce::Justification::centredRight);
}
}

PresetSaveDialog::PresetSaveDialog (PresetLibraries& libraries, PresetKind kind, const UserSettings& settings,
                                    WhenClosed whenClosed)
    : WhiteComponent (nullptr, false), library (libraries.get (kind)), onClosed (std::move (whenClosed)),
      description (describeSaveDialog (kind)), held (library.describeHeld()),
      icon (getPresetIcon (kind == PresetKind::AmpPreset ? PresetKind::FxEq : kind)),
      pathText (getBodyFont(), juce::Colours::black, juce::Justification::centredLeft),
      nameField ({ .bounds = { fieldX, 108, 360, 26 }, .tooltip = "PresetNameLbl" }),
      authorField ({ .bounds = { fieldX, 182, 360, 26 }, .tooltip = "AuthorLbl" }),
      browseButton ({ BinaryData::WhiteControlButton01_png, { 392, 146, 90, 20 } }, TRANS ("__browse")),
      saveButton ({ BinaryData::WhiteControlButton01_png, { 392, description.height - 48, 90, 20 } }, TRANS ("__save")),
      closeButton ({ BinaryData::WhiteIconClose_png, { dialogWidth - 42, 22, 26, 26 }, "__close" }),
      tooltips (*this, settings)
{
    setName (library.getTitle());
    setLookAndFeel (&getLookAndFeelWhite());
    setWantsKeyboardFocus (true);
    setMouseClickGrabsKeyboardFocus (false);
    setSize (dialogWidth, description.height);

    pathText.setBounds (pathBounds);
    pathText.setInterceptsMouseClicks (false, false);
    prepareEntry (nameField, held.name.removeCharacters (neverInNames));       // a tab or a song may have given it
    prepareEntry (authorField, held.author);
    browseButton.setTextColour (Palette::darkPanel);
    saveButton.setTextColour (Palette::darkPanel);

    browseButton.onClick = [this] { browse(); };
    saveButton.onClick = [this] { checkAndSave(); };
    closeButton.onClick = [this] { close (false); };

    for (auto* part : std::initializer_list<Component*> { &pathText, &nameField, &authorField })
        addAndMakeVisible (part);

    for (const auto& field : description.fields)
        addAndMakeVisible (controls.add (createControl (field)));

    for (auto* part : std::initializer_list<Component*> { &browseButton, &saveButton, &closeButton })
        addAndMakeVisible (part);

    // Tab takes this order, not that of their places: "Browse" lies between name and author.
    for (auto* part : getChildren())
        part->setExplicitFocusOrder (getIndexOfChildComponent (part) + 1);

    // A song from another machine may name a folder that isn't here.
    const auto last = held.file.getParentDirectory();
    setFolder (held.file != juce::File() && last.isDirectory() ? last : library.getLibraryFolder());
}

/** Or the keys of a field that goes would come here, and on to one that has gone. */
PresetSaveDialog::~PresetSaveDialog() { setVisible (false); }

juce::Component* PresetSaveDialog::createControl (const SaveDialogDescription::Field& field) const
{
    const auto text = getFieldText (held, field.field);

    if (field.field == PresetField::tempo)
    {
        auto* entry = new FXLabelWhite ({ .bounds = field.bounds, .tooltip = field.tooltip });
        prepareEntry (*entry, text);
        return entry;
    }

    const auto choices = getFieldChoices (library.getKind(), field.field);
    auto* box = new QvSimpleComboBox ({ BinaryData::WhiteIconSelection_png, field.bounds, field.tooltip },
                                      FieldStyle::outlined);
    box->setLookAndFeel (&getLookAndFeelWhite());
    box->addItemList (choices, 1);
    box->setSelectedItemIndex (choices.indexOf (text), juce::dontSendNotification);
    return box;
}

PresetRecord PresetSaveDialog::readFields() const
{
    auto record = held;
    record.name = nameField.getText (true);
    record.author = authorField.getText (true);

    for (size_t i = 0; i < description.fields.size(); ++i)
    {
        const auto field = description.fields[i].field;

        if (const auto* entry = dynamic_cast<juce::Label*> (controls[(int) i]))
        {
            record.tempo = entry->getText (true).getIntValue();
        }
        else if (const auto* box = dynamic_cast<juce::ComboBox*> (controls[(int) i]))
        {
            // Only a global preset may leave a box empty.
            const auto takesFirst = box->getSelectedId() == 0 && library.getKind() != PresetKind::Global;
            record.*getTextMember (field) = takesFirst ? box->getItemText (0) : box->getText();
        }
    }

    return record;
}

juce::File PresetSaveDialog::getTarget (const juce::String& presetName) const
{
    // Without the dot in front, a name that begins with "~" would be somebody's home.
    return folder.getChildFile ("./" + presetName + "." + library.getExtensions()[0]);
}

void PresetSaveDialog::setFolder (const juce::File& newFolder)
{
    folder = newFolder;

    // Of a long path, the end tells the most.
    const auto font = getBodyFont();
    const auto path = folder.getFullPathName();
    auto shown = path;

    for (int cut = 1; font.getStringWidth (shown) > pathBounds.w; ++cut)
        shown = "..." + path.substring (cut);

    pathText.setTexts ("Path:", shown);
}

void PresetSaveDialog::browse()
{
    const auto typed = nameField.getText (true);
    const auto start = getTarget (juce::File::createLegalFileName (typed.isNotEmpty() ? typed : held.name));

    Questions::chooseFileToSave (*this, { "Save File As", start, "*." + library.getExtensions()[0] },
                                 [this] (const juce::File& file) {
                                     setFolder (file.getParentDirectory());
                                     nameField.setText (file.getFileNameWithoutExtension(), juce::dontSendNotification);
                                 });
}

void PresetSaveDialog::checkAndSave()
{
    auto record = readFields();

    if (const auto isEmpty = record.name.trim().isEmpty(); isEmpty || record.name.containsAnyOf (neverInNames))
    {
        const auto* complaint = isEmpty ? "EmptyNameWarning" : "InvalidNameWarning";
        Questions::ask (*this,
                        juce::MessageBoxOptions()
                            .withIconType (juce::MessageBoxIconType::InfoIcon)
                            .withTitle (TRANS ("Info"))
                            .withMessage (juce::translate (complaint))
                            .withButton (TRANS ("OK")),
                        {});
        return;
    }

    record.file = getTarget (record.name);

    if (record.file.existsAsFile())
        Questions::askOkCancel (*this, TRANS ("FileAlreadyExisted"), [this, record] (bool ok) {
            if (ok)
                save (record);
        });
    else
        save (record);
}

void PresetSaveDialog::save (const PresetRecord& record)
{
    if (library.save (record))
        close (true);
    else
        showFailedToSaveWarning (*this);
}

void PresetSaveDialog::close (bool isSaved)
{
    setVisible (false);
    onClosed (isSaved);
}

/** Not beneath its own question, which would then still save. */
void PresetSaveDialog::userTriedToCloseWindow()
{
    finishTyping();

    if (! isCurrentlyBlockedByAnotherModalComponent())
        close (false);
}

void PresetSaveDialog::visibilityChanged()
{
    if (! isShowing())
        block.reset();
    else if (! block.has_value())
        block.emplace (*this);          // before the name is typed into, or a click elsewhere wouldn't end that
}

/** The system may tell of the window's focus only after the name has taken it. */
void PresetSaveDialog::focusGained (FocusChangeType)
{
    nameField.showEditor();
    nameField.getCurrentTextEditor()->grabKeyboardFocus();
}

/** A field that is typed into is modal, too. The framework ends that only when the next window has the keys already, and
    would fetch them back from one that is blocked. */
void PresetSaveDialog::focusOfChildComponentChanged (FocusChangeType)
{
    if (! hasKeyboardFocus (true))
        for (auto* part : getChildren())
            if (auto* entry = dynamic_cast<juce::Label*> (part))
                entry->hideEditor (false);
}

bool PresetSaveDialog::keyPressed (const juce::KeyPress& key)
{
    if (! isShowing())          // it has been closed since
        return false;

    if (key.getTextCharacter() > ' ' && ! nameField.isBeingEdited())
    {
        nameField.showEditor();
        return nameField.getCurrentTextEditor()->keyPressed (key);
    }

    if (key.isKeyCode (juce::KeyPress::returnKey))
        saveButton.triggerClick();
    else if (key.isKeyCode (juce::KeyPress::escapeKey))
        closeButton.triggerClick();
    else
        return false;

    return true;
}

void PresetSaveDialog::paint (juce::Graphics& g)
{
    drawSheet (g, getLocalBounds(), Palette::field, 8.0f);
    drawTitleBar (g, getLocalBounds());
    drawPresetTitle (g, icon, library.getTitle(), 65);

    g.setFont (getBodyFont());
    g.setColour (juce::Colours::black);
    drawCaption (g, "Path", pathBounds);
    drawCaption (g, "Name", nameField.getBounds());
    drawCaption (g, "Author", authorField.getBounds());

    for (const auto& field : description.fields)
        drawCaption (g, field.caption, field.bounds);
}

}
