/*
 * Lets a Monkey act at random in the editor and checks the riff after each step. On the riff page,
 * each round also ends with a check that no note hangs and that the history can undo and redo it
 * all. letLoose() runs the rounds: it calls begin() for a fresh riff and window when there is
 * none, and closeInMidDrag() in every fifth round or when the steps are used up. Riff, settings
 * and the passing of time draw on the same dice as the monkey, whose seed is fixed unless the
 * environment sets it.
 */
#include "riff/TestRiff.h"
#include "riff/files/RiffXmlWriter.h"
#include "support/ui/Monkey.h"
#include "support/ui/OpenEditor.h"

namespace norx
{

namespace
{
// Text that isn't a number gives 0, which for the steps means that no round is run.
int fromEnvironment (const char* name, int otherwise)
{
    return juce::SystemStats::getEnvironmentVariable (name, juce::String (otherwise)).getIntValue();
}

/** Nobody releases these, and here they are as endless as the notes. */
bool runsOutByItself (int groupId)
{
    static const auto groups = guitar::libraryGroups();

    return std::ranges::any_of (groups, [groupId] (const LibraryGroup& group) {
        using enum Articulation;
        const auto kind = group.articulation;
        return group.id == groupId && (kind == noise || kind == releaseNoise || kind == slideOut);
    });
}

/** The whole window, with samples that sound until they are released, and a riff that holds some of everything.
    For a longer hunt, best with a sanitizer: NORX_MONKEY_STEPS=20000 NORX_MONKEY_SEED=7. */
struct Monkeys : testing::Test, OpenEditor, PutsElements<Monkeys>
{
    Monkeys() : OpenEditor (endlessGuitar())
    {
        // letLoose() takes a missing window as the sign to call begin(), which prepares the riff
        // and the settings before it opens a new one.
        driver.click (driver.find<juce::Button> (TRANS ("Riffer")));
        closeEditor();
    }

    ~Monkeys() override
    {
        // The window goes first, as the monkey was made for it, and the settings are put back once
        // it can't change them any more.
        closeEditor();
        monkey.reset();
        settings = settingsBefore;
    }

    void fillRiff()
    {
        riffer.loadRiff (nullptr, {});
        riffer.setNumberOfMeasures (4);

        for (int bar = 0, tick = 0; bar < 4; ++bar, tick += 1920)
        {
            // A bar has 1920 ticks. In odd bars the chord ends at 1440, so the two strums, which
            // begin at 1440 and 1680, lie outside it; in even bars it covers them.
            putChord (bar % 2, 2 * bar, tick, tick + 1920 - 480 * (bar % 2));
            putStrum (bar % 2 == 0 ? StrumType::down : StrumType::up, tick + 1440, tick + 1680);
            putStrum (bar % 2 == 0 ? StrumType::up : StrumType::silentStroke, tick + 1680, tick + 1920);
            riff.addNote (bar % 2 == 0 ? NotePtr (riffer.makeFXNote (80, 0, tick + 960, tick + 1200))
                                       : NotePtr (riffer.makeLegatoNote (0, 80, tick + 960, tick + 1200)));

            for (int step = 0; step < 4; ++step)
            {
                // Notes of 330 ticks that begin 360 apart leave gaps of 30. The fourth ends at
                // 1080 + 330 = 1410, before the first strum.
                const int begin = tick + 360 * step, string = dice.nextInt (numRiffStrings);
                putNote (string, dice.nextInt (13), begin, begin + 330);
                putPoint (ControllerLane::bend, begin, 20.0f * (float) step);
                putPoint (ControllerLane::modulation, begin + 120, 30.0f * (float) step);
            }
        }

        riffer.requestRegeneration (RiffRegenerationFlag::everything);
    }

    /** Notes, blocks and points as a file would hold them. Of those that begin together, any may come first. */
    std::string describeRiff() const
    {
        const auto xml = writeRiffXml (riff);
        const auto format = juce::XmlElement::TextFormat().singleLine().withoutHeader();
        juce::StringArray lines;

        // With a StrumTime of 50 the limit is 11 + 2.4 * 50 = 131 ticks: a strum of 131 ticks
        // loses its End, one of 132 keeps it. This changes the XML alone and not the riff.
        for (auto* part : xml->getChildIterator())
        {
            // A strum that is too short for its stroke grows with the tempo, and that is no step of the history.
            if (constexpr double mostTicksInAMillisecond = 2.4; part->hasTagName ("Strum"))
                if (part->getIntAttribute ("End") - part->getIntAttribute ("Begin")
                    <= 11 + mostTicksInAMillisecond * part->getIntAttribute ("StrumTime"))
                    part->removeAttribute ("End");

            // Notes and points carry the tag and ID of their parent, since the sorted lines
            // wouldn't tell otherwise on which string or lane they lie.
            if (part->hasTagName ("String") || part->getTagName().startsWith ("cc-"))
                for (auto* element : part->getChildIterator())
                    lines.add (part->getTagName() + part->getStringAttribute ("ID") + element->toString (format));
            else
                lines.add (part->toString (format));
        }

        lines.sort (false);
        return lines.joinIntoString ("\n").toStdString();
    }

    void begin (Monkey::Range range)
    {
        monkey.reset();
        fillRiff();

        // The settings have to be in place before openEditor(), and the monkey comes after it
        // because it needs the new editor.
        settings.riffStringView = dice.nextBool();
        settings.riffControllerLaneVisible = dice.nextInt (4) != 0;
        settings.riffRightPanelVisible = dice.nextBool();
        settings.riffRightPanelIndex = dice.nextInt (3);
        settings.riffInfoBarFeedback = dice.nextBool();
        riff.topSlot = dice.nextInt (3);

        openEditor();
        monkey.emplace (*editor, user, dice, range, [this] { letTimePass(); });
        waitUntilReady();
    }

    void letTimePass()
    {
        render (1 + dice.nextInt (512));
        parameters().deliverPendingChanges();
        processor->getInstrument().controller.deliverUpdates();
        pumpMessages();

        // Without a display, a window of full size has thousands of pixels a side.
        if (dice.nextInt (25) == 0)
            monkey->hand.takePicture (std::min (1.0f, 1440.0f / (float) editor->getWidth()));
    }

    void closeInMidDrag()
    {
        monkey->beginDrag();
        const auto before = describeRiff();
        // The riff was described with the drag still held, so closing may neither take back what
        // the drag has done nor add to it.
        closeEditor();
        EXPECT_EQ (describeRiff(), before) << "after closing the window";
    }

    // Empty when it is quiet; otherwise the names also serve as the message of the failed check.
    juce::String listSoundingNotes()
    {
        juce::String notes;

        for (const auto* voice : processor->getInstrument().engine.getActiveVoices())
            if (voice->isActive() && ! runsOutByItself (voice->getZone()->group.groupId))
                notes << voice->getZone()->group.name << ":" << voice->parameters.note << " ";

        return notes;
    }

    void expectNoHangingNote()
    {
        set (Param::riffPlay, 0);
        // Voices may need time to fade after the stop, so it plays on until none is left or the
        // wait gives up.
        EXPECT_TRUE (waitUntil ([this] {
            play();
            return listSoundingNotes().isEmpty();
        })) << listSoundingNotes();
    }

    void expectHistoryToLeadBackTo (const std::string& start)
    {
        const auto end = describeRiff();
        const int position = commands.getHistoryPosition();
        juce::StringArray names;

        for (int i = 0; i < position; ++i)
            names.add (commands.getTransactionName (i));

        SCOPED_TRACE (names.joinIntoString (", "));

        while (commands.undo()) {}
        EXPECT_EQ (describeRiff(), start) << "after undoing everything";

        // Steps that the monkey itself has undone can still be redone beyond the old position: of
        // 7 steps with 2 undone, redoing must stop at 5.
        while (commands.getHistoryPosition() < position && commands.redo()) {}
        EXPECT_EQ (describeRiff(), end) << "after redoing everything";
    }

    /** In rounds, after each of which it is quiet and the history is tried. A window lasts for a few of them. */
    void letLoose (Monkey::Range range, int usualSteps)
    {
        // A round ends before the history may forget its beginning.
        constexpr int mostSteps = 150, mostTransactions = QvUndoManager::minTransactions - 8, roundsInAWindow = 5;
        int stepsLeft = fromEnvironment ("NORX_MONKEY_STEPS", usualSteps);

        for (int round = 0; stepsLeft > 0 && ! HasFailure(); ++round)
        {
            if (editor == nullptr)
                begin (range);

            monkey->diary.clear();
            // With the history emptied here, undoing everything has to lead to the riff that start
            // describes.
            commands.clearUndoHistory();
            // Every third round goes without playback: 2, 5, 8 and so on.
            set (Param::riffPlay, round % 3 != 2);
            const auto start = describeRiff();

            for (int i = 0; i < mostSteps && stepsLeft > 0 && commands.getNumTransactions() < mostTransactions; ++i)
            {
                monkey->act();
                --stepsLeft;
                ASSERT_TRUE (TestRiff::isConsistent (riff)) << monkey->diary.joinIntoString ("\n");
            }

            // Rounds 4, 9 and 14 close their window, and the round after them begins with a new
            // riff. The monkey is kept until then, as its diary is still printed below.
            if (stepsLeft == 0 || (round + 1) % roundsInAWindow == 0)
                closeInMidDrag();

            // The other pages have players of their own, and load files.
            if (range == Monkey::Range::riffPage)
            {
                expectNoHangingNote();
                expectHistoryToLeadBackTo (start);
            }

            EXPECT_FALSE (HasFailure()) << "Round " << round << ":\n" << monkey->diary.joinIntoString ("\n");
        }
    }

    juce::Random dice { fromEnvironment ("NORX_MONKEY_SEED", 1) };
    UserSettings& settings = parameters().settings;
    const UserSettings settingsBefore = settings;
    QvRiffer& riffer = processor->getInstrument().riffer;
    QvRiff& riff = riffer.getRiff();
    RiffEditCommands& commands = riffer.getEditCommands();
    std::optional<Monkey> monkey;
};
}

TEST_F (Monkeys, CannotBreakTheRiffPage) { letLoose (Monkey::Range::riffPage, 2000); }

TEST_F (Monkeys, CannotBreakTheWindow) { letLoose (Monkey::Range::wholeWindow, 400); }

}
