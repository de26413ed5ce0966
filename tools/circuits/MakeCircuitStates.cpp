/*  make_circuit_states FOLDER    writes the state documents of the rectifier amplifier's tube stages
    make_circuit_states           computes them and compares them with those that the build carries */

#include "amp/models/rectifier/Ch1Schematics.h"
#include "amp/models/rectifier/Ch3Schematics.h"
#include "amp/models/wdf/WdfTriodeCircuit.h"
#include "base/Program.h"

#include <embedded/circuits.h>

#include <cmath>
#include <iostream>

namespace
{

using namespace norx;

/** Writes a document as people read it: an element a line, two spaces a level. */
class Writer
{
public:
    // The writer keeps the pointer and no copy, so the text of the line end has to outlive it; a
    // literal does.
    explicit Writer (const char* lineEnd) : newLine (lineEnd)
    {
        text << R"(<?xml version="1.0" encoding="UTF-8"?>)" << newLine;
    }

    // What is written next stands one level deeper, until a close with the same tag takes the
    // level back.
    void open (const juce::String& tag)
    {
        indent() << "<" << tag << ">" << newLine;
        ++depth;
    }
    void close (const juce::String& tag)
    {
        // The depth falls before the line is written, so that the end tag lines up with its start
        // tag.
        --depth;
        indent() << "</" << tag << ">" << newLine;
    }

    // Walks a tree depth first. An adaptor writes its own values, then both children one level
    // deeper, and close() takes that level back; any other node ends its element at once. The
    // choice has to be made at compile time, because only adaptors are asked for child1 and
    // child2, and only sources for Vs.
    template <class Node>
    void node (const Node& element)
    {
        indent() << "<" << element.name << attribute ("a", element.a) << attribute ("b", element.b);
        if constexpr (wdf::Source<Node>)
            text << attribute ("Vs", element.Vs);

        if constexpr (wdf::Adaptor<Node>)
        {
            text << ">" << newLine;
            ++depth;
            node (element.child1);
            node (element.child2);
            close (element.name);
        }
        else
        {
            text << "/>" << newLine;
        }
    }

    void triode (const char* name, const WdfTriodeRoot& root)
    {
        indent() << "<" << name;
        // In the order of the letters in "gkp": one port index picks the letter and the value,
        // giving ag, ak, ap, then bg, bk, bp, then Vg, Vk, Vp.
        const double voltages[] { root.solver.Vg, root.solver.Vk, root.solver.Vp };
        const auto group = [&] (const char* letter, const double* values) {
            for (int port = 0; port < 3; ++port)
                text << attribute (juce::String (letter) + "gkp"[port], values[port]);
        };
        group ("a", root.a);
        continueLine();
        group ("b", root.b);
        continueLine();
        group ("V", voltages);
        text << "/>" << newLine;
    }

    juce::String text;

private:
    juce::String& indent() { return text << juce::String::repeatedString ("  ", depth); }
    // The three spaces and the one that begins each attribute put continued attributes four
    // columns to the right of their element.
    void continueLine()
    {
        text << newLine;
        indent() << "   ";
    }

    static juce::String attribute (const juce::String& name, double value)
    {
        // Fixed notation with twenty decimals. A negative zero, or a value such as -1e-25, prints
        // as a minus and nothing but zeros; it loses the sign here, so that it reads like any
        // other zero.
        auto digits = juce::String::formatted ("%.20f", value);
        if (! digits.containsAnyOf ("123456789"))
            digits = digits.trimCharactersAtStart ("-");
        return " " + name + "=\"" + digits + "\"";
    }

    const char* newLine;
    int depth = 0;
};

template <class Schematic>
juce::String makeDocument (float sampleRate, const char* lineEnd)
{
    WdfTriodeCircuit<Schematic> circuit (sampleRate);
    // The document holds the waves and voltages that the circuit has after this call, so nothing
    // may be read from it earlier.
    circuit.settle();

    // The part before the first dot names the outer element, while handle() uses the whole text
    // for the file name.
    const auto stage = juce::String (Schematic::document).upToFirstOccurrenceOf (".", false, false);
    const auto& networks = circuit.getNetworks();
    Writer writer (lineEnd);
    writer.open (stage);
    writer.triode (Schematic::tube, circuit.getRoot());
    writer.open ("subtrees");
    writer.node (networks.grid);
    writer.node (networks.cathode);
    writer.node (networks.plate);
    writer.close ("subtrees");
    writer.close (stage);
    return writer.text;
}

/** Same elements, same attributes, same values but for the last digits, which differ between mathematics libraries. */
bool agree (const juce::XmlElement& one, const juce::XmlElement& other)
{
    // Equal counts keep the indexes below valid for both elements. They also make it enough to
    // look up the names of one in the other: if each is found, neither has an attribute of its
    // own.
    if (one.getTagName() != other.getTagName() || one.getNumAttributes() != other.getNumAttributes()
        || one.getNumChildElements() != other.getNumChildElements())
        return false;

    for (int i = 0; i < one.getNumAttributes(); ++i)
    {
        const auto name = one.getAttributeName (i);
        // An absolute tolerance, the same for large and small values. A missing attribute reads as
        // 1.0e9 and so fails against any ordinary value. The test is a negated "less than" because
        // a difference that is not a number must count as a mismatch; "greater or equal" would let
        // it pass.
        if (! (std::abs (one.getDoubleAttribute (name) - other.getDoubleAttribute (name, 1.0e9)) < 1.0e-7))
            return false;
    }

    // Children are compared by position, so the same elements in another order don't agree.
    for (int i = 0; i < one.getNumChildElements(); ++i)
        if (! agree (*one.getChildElement (i), *other.getChildElement (i)))
            return false;

    return true;
}

bool isCarried (const juce::String& name, const juce::String& text)
{
    // A name that the build doesn't carry ends in false, and is reported like a difference in
    // values.
    for (const auto& file : embedded::circuits())
        if (name == file.name)
        {
            // The size is passed along, so the data needs no zero at its end.
            const auto carried = juce::String::createStringFromData (file.data, (int) file.size);
            return agree (*juce::parseXML (text), *juce::parseXML (carried));
        }
    return false;
}

/** True when all went well. */
template <class Schematic>
bool handle (const char* lineEnd, const juce::File& folder)
{
    // An empty File stands for a call without a folder, and turns writing into comparing.
    const auto compares = folder == juce::File();
    auto fine = true;
    // A failure doesn't end the loop, so one run names each document that is at fault.
    for (const auto rate : { 44100, 48000, 88200, 96000 })
    {
        const auto name = juce::String (Schematic::document) + "." + juce::String (rate) + ".xml";
        const auto text = makeDocument<Schematic> ((float) rate, lineEnd);
        // The null pointer leaves the line ends as the writer put them.
        const auto done = compares ? isCarried (name, text)
                                   : folder.getChildFile (name).replaceWithText (text, false, false, nullptr);
        if (! done)
            std::cerr << name << (compares ? " differs from the one that the build carries\n" : " can't be written\n");
        fine &= done;
    }
    return fine;
}

}

int main (int argc, char** argv)
{
    using namespace norx::MesaDouble3CH;

    // Only the first argument counts. It may be relative to the working directory or absolute,
    // since getChildFile takes both.
    const auto arguments = norx::program::getArguments (argc, argv);
    const auto folder =
        arguments.isEmpty() ? juce::File() : juce::File::getCurrentWorkingDirectory().getChildFile (arguments[0]);
    // clang-format off
    const bool results[]
    {
        // The array is filled before the results are looked at, so a failing schematic doesn't
        // keep the later ones from running. The line ends matter to written files only; the
        // comparison works on parsed elements.
        handle<Ch1V1aSchematic<Ch1Voicing::clean>>  ("\r\n", folder),
        handle<Ch1V1aSchematic<Ch1Voicing::pushed>> ("\r\n", folder),
        handle<Ch1V2aSchematic<Ch1Voicing::clean>>  ("\r\n", folder),
        handle<Ch1V2aSchematic<Ch1Voicing::pushed>> ("\r\n", folder),
        handle<Ch3V1aSchematic>                     ("\n", folder),
        handle<Ch3V2aSchematic>                     ("\n", folder)
    };
    // clang-format on
    return std::all_of (std::begin (results), std::end (results), [] (bool fine) { return fine; }) ? 0 : 1;
}
