/*
 * Plays a random user against a window and keeps a diary of the steps. act rolls for one gesture,
 * key or wheel turn, hands it to the PageDriver, then answers whatever questions came up and lets
 * time pass. Gestures get their target from pickPlace, which proposes places until mayPress
 * accepts one, and their modifiers from pickKeys. The choices are drawn from the caller's random
 * generator, so an added or moved roll changes what follows for the same seed.
 */
#include "support/ui/Monkey.h"

#include "ui/editor/settings/AboutPage.h"
#include "ui/riff/lanes/chords/ChordSelector.h"
#include "ui/riff/page/QvRiffPanel.h"

namespace norx
{

namespace
{
using Key = juce::KeyPress;

template <typename Type>
Type* selfOrParent (juce::Component* part)
{
    auto* self = dynamic_cast<Type*> (part);
    return self != nullptr || part == nullptr ? self : part->findParentComponentOfClass<Type>();
}

bool isTyping()
{
    auto* focused = juce::Component::getCurrentlyFocusedComponent();
    return selfOrParent<juce::TextEditor> (focused) != nullptr || selfOrParent<NotePositionEditor> (focused) != nullptr;
}
}

// window is initialised from hand, which works because the class declares hand first. The user and
// the random generator are kept by reference and must outlive the monkey.
Monkey::Monkey (juce::Component& windowToUse, ScriptedUser& asked, juce::Random& random, Range whereToGo,
                std::function<void()> passTime)
    : hand (windowToUse), window (hand.getPage()), user (asked), dice (random), range (whereToGo),
      letTimePass (std::move (passTime))
{
}

bool Monkey::hasWindow() const
{
    return window != nullptr && window->getComponentAt (window->getLocalBounds().getCentre()) != nullptr;
}

void Monkey::act()
{
    // Of 100 rolls 35 drag, 30 click, 27 press a key and 8 turn the wheel.
    const int roll = dice.nextInt (100);

    if (roll < 35)
    {
        beginDrag();
        // beginDrag may have pressed nothing; the release then merely sends the pointer to where
        // it already is.
        hand.release();
    }
    else if (roll < 65)
    {
        click();
    }
    else if (roll < 92)
    {
        pressKey();
    }
    else
    {
        turnWheel();
    }

    answerQuestions();
    letTimePass();
}

void Monkey::note (const juce::String& what, Point place, Keys keys)
{
    // Called before the event goes out, while the part that will get it still exists.
    const auto* part = window->getComponentAt (place);
    diary.add (what + " at " + place.toString() + " with keys " + juce::String (keys.getRawFlags())
               + (part != nullptr ? " on " + juce::String (typeid (*part).name()) + " " + part->getName() : ""));
}

//==== where
Monkey::Point Monkey::pickPlaceIn (juce::Component& part)
{
    // nextInt needs a limit above zero, so a part without size yields its corner. A width of 200
    // gives x from 0 to 199.
    const int x = dice.nextInt (std::max (1, part.getWidth())), y = dice.nextInt (std::max (1, part.getHeight()));
    return window->getLocalPoint (&part, Point (x, y));
}

std::optional<Monkey::Point> Monkey::pickElement()
{
    const auto maps = hand.findAll<RiffMapBase>();

    if (maps.empty())
        return {};

    auto& map = *maps.front();
    auto& context = map.getContext();
    const auto& riff = context.riff;
    std::vector<Point> places;

    // Proposes four places along an element: just inside both ends, the middle and one third.
    // Ticks 0 to 960 give the x of tick 0 plus a pixel, of tick 960 minus a pixel, and of ticks
    // 480 and 320. A place counts if the pane itself is on top there, which drops what is covered.
    const auto add = [&] (juce::Component& pane, int begin, int end, int y) {
        for (const int x : { (int) map.tickToX (begin) + 1, (int) map.tickToX (end) - 1,
                             (int) map.tickToX ((begin + end) / 2), (int) map.tickToX ((2 * begin + end) / 3) })
            if (const auto place = window->getLocalPoint (&pane, Point (x, y)); window->getComponentAt (place) == &pane)
                places.push_back (place);
    };

    const auto middleOf = [] (RowSpan row) { return (int) (row.getStart() + row.getEnd()) / 2; };
    const auto rows = map.getRows();
    const auto lanes = hand.findAll<ControllerMap>();
    // In eighths: three for marks and tones, two for strum blocks, one for chord blocks and two
    // for the controller lane. Without such a lane the last two find nothing.
    const int kind = dice.nextInt (8);

    if (kind < 3)
    {
        for (const int lane : { RiffLane::legato, RiffLane::fx })
            for (const auto& mark : riff.getLane (lane))
                add (map, mark->begin, mark->end, middleOf (rows.laneBounds (lane)));

        for (int string = 0; string < numRiffStrings; ++string)
            for (const auto& tone : riff.getStringLane (string))
                add (map, tone->begin, tone->end, middleOf (rows.laneBounds (rows.laneOf (*tone))));
    }
    else if (kind < 5)
    {
        for (const auto& block : riff.getStrumBlocks())
            add (map, block->begin, block->end, middleOf (rows.boundsOf (*block)));
    }
    else if (kind < 6)
    {
        for (auto* lane : hand.findAll<ChordComponent>())
            for (const auto& block : riff.getChordBlocks())
                add (*lane, block->begin, block->end, lane->getHeight() / 2);
    }
    else if (! lanes.empty())
    {
        auto& lane = *lanes.front();
        const LaneGeometry view (context, context.getCurrentLane(), lane.getHeight());

        // The velocity lane takes its places from the notes, other lanes from their controller's
        // points. Begin and end are equal here, so the four proposals fall within about a pixel of
        // the point.
        if (view.isVelocity())
            for (const auto& struck : riff.collectNotes (true, true))
                add (lane, struck->begin, struck->begin, view.valueToY ((float) struck->velocity));
        else
            for (const auto& point : view.getController().getPoints())
                add (lane, point->tick, point->tick, view.valueToY (point->value));
    }

    return places.empty() ? std::optional<Point>() : oneOf (places);
}

Monkey::Point Monkey::pickPlace()
{
    // Goes round until a place is allowed, so the window must offer one. Without viewports, rolls
    // 35 to 54 fall through to lastPlace, which makes a repeat at the same spot likelier: 25 in
    // 100 instead of 5.
    for (;;)
    {
        const int roll = dice.nextInt (100);
        const auto viewports = hand.findAll<QvViewport>();
        const auto selectors = hand.findAll<ChordSelector>();
        std::optional<Point> place;

        if (roll < 35)
            place = pickElement();
        else if (roll < 55 && ! viewports.empty())
            place = pickPlaceIn (*oneOf (viewports));
        else if (roll < 60)
            place = lastPlace;
        else if (roll < 68)
            place = pickPlaceIn (selectors.empty() ? *window : *selectors[0]);
        else
            place = pickPlaceIn (*oneOf (hand.findAll()));

        if (place.has_value() && mayPress (*place))
            return lastPlace = *place;
    }
}

bool Monkey::mayPress (Point place) const
{
    auto* part = window->getComponentAt (place);

    // Its links would start a web browser.
    if (selfOrParent<juce::Button> (part) != nullptr && selfOrParent<AboutPage> (part) != nullptr)
        return false;

    if (range == Range::wholeWindow)
        return part != nullptr;

    // These two buttons would load another riff, which this range rules out. They are found by
    // their translated labels.
    for (const auto* loads : { "__prevRiff", "__nextRiff" })
        for (auto* button : hand.findAll (juce::translate (loads)))
            if (button == part)
                return false;

    return selfOrParent<QvRiffPanel> (part) != nullptr;
}

Monkey::Keys Monkey::pickKeys()
{
    // Half of the 14 entries hold nothing; alt alone stands twice, so it comes up in 1 of 7.
    constexpr int held[] { 0, 0, 0, 0, 0, 0, 0, shift, ctrl, alt, alt, shift | ctrl, ctrl | alt, shift | alt };
    return oneOf (held);
}

//==== what
void Monkey::click()
{
    const auto place = pickPlace();
    const auto keys = pickKeys();
    auto* part = window->getComponentAt (place);

    if (hand.findPartAt (place) == nullptr)     // a window that was left open lies there
        return;

    // The framework's own menus, of boxes and of text fields, need a display.
    if (auto* box = selfOrParent<juce::ComboBox> (part))
    {
        const int row = dice.nextInt (std::max (1, box->getNumItems()));
        note ("choose row " + juce::String (row), place, keys);

        // hand.select reports a test failure for a box or row that can't be used, so these are
        // left out here; the diary has the attempt all the same. An empty box gives row 0, which
        // fails the comparison with its 0 items.
        if (box->isEnabled() && ! box->isCurrentlyBlockedByAnotherModalComponent() && row < box->getNumItems()
            && box->isItemEnabled (box->getItemId (row)))
            hand.select (*box, box->getItemText (row));
    }
    else if (oneIn (4) && selfOrParent<juce::TextEditor> (part) == nullptr)
    {
        note ("right click", place, keys);
        hand.rightClick (place, keys);
    }
    else if (oneIn (3))
    {
        note ("double click", place, keys);
        hand.doubleClick (place, keys);
    }
    else
    {
        // Outside text fields half of the clicks end up here. A quarter are right clicks, and a
        // third of the remaining three quarters, another quarter, are double clicks.
        note ("click", place, keys);
        hand.click (place, keys);
    }

    if (isTyping())
    {
        constexpr const char* texts[] {
            "",  "0",   "1",   "3",   "7",     "64",   "-30",     "256",      "99999999999",
            "x", "nan", "3/4", "7/8", "1/128", "12/2", "1.1.1.0", "3.2.1.60", "999.9.9.999"
        };
        const juce::String text (oneOf (texts));
        diary.add ("type " + text);
        hand.type (text);

        // The text may have closed the field, and Return would then go to another control. One
        // time in four the field is left open for the next step.
        if (! oneIn (4) && isTyping())
            hand.pressKey (Key::returnKey);
    }
}

void Monkey::beginDrag()
{
    auto place = pickPlace();

    while (selfOrParent<juce::ComboBox> (window->getComponentAt (place)) != nullptr)
        place = pickPlace();

    if (hand.findPartAt (place) == nullptr)
        return;

    auto keys = pickKeys();

    // A button named in the keys replaces the left one that press would add. Text fields are
    // spared, as their menu needs a display.
    if (oneIn (10) && selfOrParent<juce::TextEditor> (window->getComponentAt (place)) == nullptr)
        keys = keys.withFlags (oneIn (2) ? Keys::rightButtonModifier : Keys::middleButtonModifier);

    note ("press", place, keys);
    hand.press (place, keys);

    for (int legs = 1 + dice.nextInt (3); --legs >= 0;)
    {
        // Places aren't clamped after the press, so the longest reach can lead far outside the
        // window. A reach of 40 moves x by -40 to 40 and y by -20 to 20.
        constexpr int reaches[] { 6, 40, 40, 150, 150, 400, 2000 };
        const int reach = oneOf (reaches), dx = around (reach), dy = around (reach / 2);
        place += { dx, dy };
        diary.add ("  drag to " + place.toString());
        hand.dragTo (place, 2);

        if (oneIn (5))
            pressKey();

        if (oneIn (6))
        {
            const auto others = pickKeys();
            diary.add ("  hold keys " + juce::String (others.getRawFlags()));
            hand.holdKeys (others);
        }

        if (oneIn (12))
        {
            diary.add ("  wheel");
            hand.turnWheel ((float) around (3) * 0.2f);
        }

        if (oneIn (3))
            letTimePass();
    }
}

// A key that is listed more often comes up more often: ctrl+Z stands there three times, ctrl+D
// once. One time in three an arrow with random modifiers takes the place of the listed key.
void Monkey::pressKey()
{
    const int arrows[] { Key::leftKey, Key::rightKey, Key::upKey, Key::downKey };

    // clang-format off
    const std::pair<int, int> others[]
    {
        { 'A', ctrl }, { 'A', ctrl }, { 'C', ctrl }, { 'D', ctrl }, { 'V', ctrl }, { 'V', ctrl }, { 'X', ctrl },
        { 'Z', ctrl }, { 'Z', ctrl }, { 'Z', ctrl }, { 'Z', ctrl | shift }, { 'Z', ctrl | shift },
        { 'Q', 0 }, { 'Q', alt }, { 'L', alt }, { 'V', shift }, { 'F', 0 }, { 'G', 0 }, { 'H', 0 }, { 'J', 0 },
        { 'P', 0 }, { 'O', ctrl }, { '1', 0 }, { '1', 0 }, { '1', 0 }, { '1', 0 }, { '2', 0 }, { '3', 0 }, { '4', 0 },
        { '5', 0 }, { '6', 0 }, { '7', 0 }, { Key::spaceKey, 0 }, { Key::deleteKey, 0 }, { Key::deleteKey, ctrl },
        { Key::backspaceKey, 0 }, { Key::escapeKey, 0 }, { Key::tabKey, 0 }, { Key::returnKey, 0 },
        { 'N', ctrl | shift }
    };
    // clang-format on

    auto [code, keys] = oneOf (others);

    if (oneIn (3))
    {
        code = oneOf (arrows);
        keys = pickKeys().getRawFlags();
    }

    // Return opens a box's menu, and presses a button that the mouse may have to leave alone.
    if (code == Key::returnKey && ! isTyping())
        code = Key::escapeKey;

    // Written after the swap above, so the diary names the key that is really sent.
    diary.add ("  key " + Key (code, keys, 0).getTextDescription());
    hand.pressKey (code, keys);
}

void Monkey::turnWheel()
{
    const auto place = pickPlace();
    const auto keys = pickKeys();
    const float sideways = oneIn (5) ? (float) around (3) * 0.2f : 0.0f;
    note ("wheel", place, keys);
    hand.wheel (place, (float) around (4) * 0.2f, keys, sideways);
}

void Monkey::answerQuestions()
{
    // Answering can open the next question, so this goes on until none is left, the newest first.
    while (user.getNumOpen() > 0)
    {
        // A box or a menu is open for a while, and the riff plays on.
        letTimePass();

        // Time passing may have closed the question by itself.
        if (user.getNumOpen() == 0)
            break;

        if (const auto question = user.getNewestQuestion(); question.kind == ScriptedUser::Kind::chooser)
        {
            const auto file = pickFile (question);
            diary.add ("  choose \"" + file.getFullPathName() + "\"");
            user.chooseFile (file);
            continue;
        }

        const auto choices = user.getEnabledChoices();
        // An empty string stands for dismissing: when no choice is enabled, and otherwise one time
        // in eight.
        const auto choice = choices.isEmpty() || oneIn (8) ? juce::String() : choices[dice.nextInt (choices.size())];
        diary.add ("  answer \"" + choice + "\"");
        choice.isEmpty() ? user.dismiss() : user.choose (choice);
    }
}

}
