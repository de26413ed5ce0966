#pragma once

#include "amp/models/wdf/WdfNodes.h"

#include <concepts>
#include <limits>
#include <string_view>

#include <juce_core/juce_core.h>

/** What is done to a whole circuit now and then, while it is built or brought to rest: never once a sample. */
namespace norx::wdf
{

template <class Node>
concept Adaptor = requires (Node node) {
    node.child1;
    node.child2;
};
template <class Node>
concept Source = requires (Node node) { node.Vs; };
template <class Node>
concept Capacitor = std::same_as<Node, WdfCapacitor>;

template <class First, class Second>
constexpr bool isSeries (const WdfSeriesAdaptor<First, Second>&)
{
    return true;
}
constexpr bool isSeries (const WdfNode&) { return false; }

/** The first node of that name, or null. The tree must stay where it is while the result is used. */
template <class Node>
const WdfNode* find (const Node& node, std::string_view name)
{
    if (name == node.name)
        return &node;

    if constexpr (Adaptor<Node>)
    {
        const auto* found = find (node.child1, name);
        return found != nullptr ? found : find (node.child2, name);
    }
    else
    {
        return nullptr;
    }
}

/** Reads the waves of a tree from a state document: by position, whatever the elements are called. A node without
    an element keeps what it has. */
template <class Node>
void readState (Node& node, const juce::XmlElement* element)
{
    if (element == nullptr)
        return;

    node.a = element->getDoubleAttribute ("a", node.a);
    node.b = element->getDoubleAttribute ("b", node.b);

    if constexpr (Source<Node>)
        node.Vs = element->getDoubleAttribute ("Vs", node.Vs);

    if constexpr (Adaptor<Node>)
    {
        const auto* first = element->getFirstChildElement();
        readState (node.child1, first);
        readState (node.child2, first != nullptr ? first->getNextElement() : nullptr);
    }
}

/** What a direct current meets: infinite behind a capacitor. */
template <class Node>
double directResistance (const Node& node)
{
    if constexpr (Capacitor<Node>)
        return std::numeric_limits<double>::infinity();
    else if constexpr (! Adaptor<Node>)
        return node.R;
    else if (isSeries (node))
        return directResistance (node.child1) + directResistance (node.child2);
    else
    {
        const auto conductance = 1.0 / directResistance (node.child1) + 1.0 / directResistance (node.child2);
        return conductance > 0.0 ? 1.0 / conductance : std::numeric_limits<double>::infinity();
    }
}

/** Charges the capacitors as they are after a constant voltage has stood at the tree's port for ever. */
template <class Node>
void charge (Node& node, double voltage)
{
    if constexpr (Capacitor<Node>)
    {
        node.a = node.b = voltage;
    }
    else if constexpr (Adaptor<Node>)
    {
        if (! isSeries (node))
        {
            charge (node.child1, voltage);
            charge (node.child2, voltage);
        }
        else
        {
            const auto first = directResistance (node.child1), second = directResistance (node.child2);
            const auto share = first > std::numeric_limits<double>::max() ? 1.0 : first / (first + second);
            charge (node.child1, -voltage * share);
            charge (node.child2, -voltage * (1.0 - share));
        }
    }
}

}
