#pragma once

#include "support/ui/PageDriver.h"
#include "support/ui/ScriptedUser.h"

namespace norx
{

/** Uses an open window at random. It knows where controls, notes, blocks and points lie, so that it hits them more
    often than chance would, and nothing of what they mean. */
class Monkey
{
public:
    enum class Range { riffPage, wholeWindow };      // on the riff page it loads no file

    /** The function is called between the steps, and in the middle of some. */
    Monkey (juce::Component& window, ScriptedUser&, juce::Random&, Range, std::function<void()> letTimePass);

    /** It can't go on in a window that has closed, or that is fading away and takes no clicks. */
    bool hasWindow() const;

    /** A whole gesture, a key or a turn of the wheel; afterwards nothing is held and no question is open. */
    void act();

    /** Presses and drags, and keeps the button down. */
    void beginDrag();

    void answerQuestions();

    /** Its answer to a file chooser. Without one it cancels. */
    std::function<juce::File (const ScriptedUser::Question&)> pickFile = [] (auto&) { return juce::File(); };

    /** What it did, a line for each step. */
    juce::StringArray diary;

    PageDriver hand;

private:
    using Point = PageDriver::Point;
    using Keys = PageDriver::Keys;

    bool oneIn (int n) { return dice.nextInt (n) == 0; }
    int around (int reach) { return dice.nextInt (2 * reach + 1) - reach; }

    template <typename List>
    auto oneOf (const List& list)
    {
        return list[(size_t) dice.nextInt ((int) std::size (list))];
    }

    Keys pickKeys();
    Point pickPlace();
    Point pickPlaceIn (juce::Component&);
    std::optional<Point> pickElement();
    bool mayPress (Point) const;
    void note (const juce::String& what, Point, Keys);

    void click();
    void pressKey();
    void turnWheel();

    const juce::Component::SafePointer<juce::Component> window;
    ScriptedUser& user;
    juce::Random& dice;
    const Range range;
    const std::function<void()> letTimePass;
    Point lastPlace;
};

}
