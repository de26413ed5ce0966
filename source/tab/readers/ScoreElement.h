/*
 * Wraps a pointer to a JUCE XML element so that readers can chain lookups through a document
 * without checking each step. A child that is missing gives an empty wrapper, which again has no
 * children, empty attributes and an empty text, and whose numbers read as 0. Numbers from
 * attributes and texts all pass through toInt and so share its limits. The wrapper owns nothing:
 * the parsed document must outlive it and the string views it returns.
 */
#pragma once

#include <juce_core/juce_core.h>

#include <algorithm>
#include <string_view>
#include <vector>

namespace norx
{

/** An element of a score document, or the lack of one: what is missing has no children and an empty text. */
class ScoreElement
{
public:
    ScoreElement (const juce::XmlElement* e = nullptr) noexcept : element (e) {}

    explicit operator bool() const noexcept { return element != nullptr; }
    std::string_view getName() const noexcept { return element != nullptr ? element->getTagName().toRawUTF8() : ""; }

    /** The first child of that name. */
    ScoreElement operator[] (std::string_view name) const noexcept
    {
        for (const auto child : *this)
            if (child.getName() == name)
                return child;
        return {};
    }

    std::string_view getAttribute (const char* name) const noexcept
    {
        return element != nullptr ? element->getStringAttribute (name).toRawUTF8() : "";
    }

    // The view covers a whole zero-terminated string, so its data() can be parsed directly; a
    // missing attribute reads as 0.
    int getIntAttribute (const char* name) const { return toInt (getAttribute (name).data()); }
    bool isAttributeTrue (const char* name) const
    {
        return element != nullptr && element->getStringAttribute (name).equalsIgnoreCase ("true");
    }

    /** Some programs split a text in several pieces. */
    juce::String getText() const
    {
        juce::String first;
        // Starts without a buffer, so the usual text of one piece costs no extra allocation.
        juce::MemoryOutputStream others (0);
        for (const auto child : *this)
            if (child.element->isTextElement())
            {
                if (first.isEmpty())
                    first = child.element->getText();
                else
                    others << child.element->getText();
            }
        return others.getDataSize() == 0 ? first : first + others.toUTF8();
    }

    int getInt() const { return toInt (getText().toRawUTF8()); }

    std::vector<int> getInts() const
    {
        constexpr auto spaces = " \t\r\n";
        const auto text = getText();
        std::vector<int> numbers;
        // Skips spaces, stops at the final zero, then steps over one word. "3 -1 12" gives 3, -1,
        // 12; a word that is no number still counts, as 0, so later numbers keep their positions.
        for (auto* next = text.toRawUTF8(); *(next += std::strspn (next, spaces)) != 0;
             next += std::strcspn (next, spaces))
            numbers.push_back (toInt (next));
        return numbers;
    }

    /** The number that a text begins with; small enough to be calculated with. */
    static int toInt (const char* text)
    {
        // strtol stops at the first character that doesn't fit, so "6/8" gives 6, and it saturates
        // on overflow before the clamp narrows the result to int.
        return (int) std::clamp (std::strtol (text, nullptr, 10), -10'000'000L, 10'000'000L);
    }

    //==== its children
    struct Iterator
    {
        ScoreElement operator*() const noexcept { return child; }
        void operator++() noexcept { child = child->getNextElement(); }
        bool operator== (const Iterator&) const = default;

        const juce::XmlElement* child;
    };

    // Without an element both ends are null, so a loop over it runs zero times.
    Iterator begin() const noexcept { return { element != nullptr ? element->getFirstChildElement() : nullptr }; }
    Iterator end() const noexcept { return { nullptr }; }

private:
    const juce::XmlElement* element;
};

}
