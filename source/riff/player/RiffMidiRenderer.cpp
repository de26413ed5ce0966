#include "riff/player/RiffMidiRenderer.h"

namespace norx
{

namespace
{
constexpr int keyLength = 30, keyVelocity = 30;

/** No key is released before it is pressed: it would stay down. */
void addPair (QvMidiEventList& list, const MessagePair& pair, int on, int off, int tag = -1)
{
    list.addNotePair (pair.on.withTimeStamp (on), pair.off.withTimeStamp (std::max (on + 1, off)), tag);
}

void addKey (QvMidiEventList& list, int key, int velocity, int offVelocity, int on, int off)
{
    addPair (list, { { 0x90, key, velocity }, { 0x80, key, offVelocity } }, on, off);
}

void addStrumControl (QvMidiTrack& track, int value, int tick)
{
    track.addEvent ({ 0xb0, StrumMark::controller, value & 127, (double) std::max (0, tick) });
}

//==== strums
struct Strum
{
    StrumSettings settings;
    int begin, end, velocity;
};

/** The pick's noises take turns, so that no two strokes in a row sound alike. */
class StrokeNoises
{
public:
    void add (const QvRiffStrumBlock& block, QvMidiEventList& list)
    {
        const int velocity = std::clamp (block.velocity, 0, 127), type = block.getStrumType();

        if (type == StrumType::silentStroke)
        {
            addKey (list, KeySwitch::silentStroke, velocity, 80, block.begin + 2, block.end);
        }
        else if (block.isStroke())
        {
            addKey (list, KeySwitch::silentPress, keyVelocity, keyVelocity, block.begin + 1,
                    block.begin + 1 + keyLength);
            addKey (list, KeySwitch::ofStrokeNoise (presses++), velocity, 80, block.begin + 3, block.end);
        }
        else if (block.getStrumTime() < 300)         // a slow strum doesn't scrape
        {
            const bool up = type == StrumType::up;
            const int key = KeySwitch::ofStrokeNoise ((up ? 1 : 0) + (upStrokes % 8 < 4 ? 0 : 2));
            addKey (list, key, velocity, 80, block.begin + 2, block.begin + keyLength);
            upStrokes += up ? 1 : 0;
        }
    }

private:
    int upStrokes = 0, presses = 0;
};

//==== tone notes
struct Key
{
    int note, tick;
    bool active;
};

struct PlayedNote
{
    explicit PlayedNote (const QvRiffToneNote& source) : note (&source), on (source.begin)
    {
        const auto messages = source.getMessageSet();
        const auto keyOf = [this] (const MessagePair& pair) {
            return Key { pair.on.getNoteNumber(), on, pair.on.getVelocity() != 0 };
        };
        articulation = keyOf (messages.articulation);
        legato = keyOf (messages.legato);
        string = keyOf (messages.string);
    }

    /** Inside a phrase the legato key comes just before the note that it leads to. */
    bool hasLateLegatoKey() const { return legato.tick > note->begin; }

    const QvRiffToneNote* note;
    int on;
    Key articulation, legato, string;
    int legatoTarget = -1, legatoSource = -1;        // on the same string
    bool slidesOut = false;
};

using PlayedNotes = std::vector<PlayedNote>;

void linkLegatoNotes (PlayedNotes& notes)
{
    std::array<int, numRiffStrings> latest;
    latest.fill (-1);

    for (int i = 0; i < (int) notes.size(); ++i)
    {
        const auto& note = *notes[i].note;
        const int before = std::exchange (latest[(size_t) note.string], i);
        if (before >= 0 && notes[before].note->legato != RiffLegato::none && note.begin < notes[before].note->end - 2)
        {
            notes[before].legatoTarget = i;
            notes[i].legatoSource = before;
        }
    }
}

/** Each mark belongs to the latest note that sounds under it. */
void markSlideOuts (PlayedNotes& notes, const std::vector<int>& marks)
{
    std::vector<PlayedNote*> begun;
    auto next = notes.begin();

    for (const int tick : marks)
    {
        for (; next != notes.end() && next->note->begin < tick; ++next)
            begun.push_back (&*next);
        while (! begun.empty() && begun.back()->note->end <= tick)
            begun.pop_back();
        if (! begun.empty())
            begun.back()->slidesOut = true;
    }
}

/** An articulation key inside a phrase would break it; a legato key is needed only where its kind changes. */
void shapeLegatoPhrases (PlayedNotes& notes)
{
    for (int i = 0; i < (int) notes.size(); ++i)
    {
        auto& played = notes[i];
        played.legato.active = played.legatoTarget >= 0;
        if (played.legatoSource < 0)
            continue;

        played.articulation.active = false;
        if (played.legato.active && played.note->legato != notes[played.legatoSource].note->legato)
            played.legato.tick = notes[played.legatoTarget].note->begin - 10;
        else
            played.legato.active = false;

        for (int between = i - 1; between > played.legatoSource && between >= i - 50; --between)
            if (auto& other = notes[between];
                other.note->legato == RiffLegato::none && other.articulation.note == KeySwitch::sustain)
                other.articulation.active = false;
    }
}

void dropRepeatedKeys (PlayedNote& before, PlayedNote& played)
{
    const int key = played.articulation.note;
    const bool isStillInForce = key >= KeySwitch::sustain && key <= KeySwitch::palmMute
                             && played.note->articulation == before.note->articulation && before.legatoSource < 0
                             && ! before.slidesOut;
    const bool slidesInTogether = key == KeySwitch::slideInOut && before.articulation.note == KeySwitch::slideInOut
                               && before.note->end > played.on + 2;
    if (isStillInForce || slidesInTogether)
        played.articulation.active = false;

    if (played.legato.active && before.legato.active && played.legato.note == before.legato.note
        && played.note->string != before.note->string)
    {
        if (played.hasLateLegatoKey() && before.hasLateLegatoKey())
            before.legato.active = false;
        else
            played.legato.active = played.articulation.active = false;
    }
}

/** Every key has a tick of its own before its note, which waits until there is room for them. */
void placeKeys (PlayedNotes& notes)
{
    int previous = -1;
    for (auto& played : notes)
    {
        const int legato = played.legato.active, string = played.string.active;
        previous = played.on = std::max (played.on, previous + 1 + played.articulation.active + legato + string);

        played.articulation.tick = played.on - 1 - legato - string;
        played.string.tick = played.on - 1;
        if (! played.hasLateLegatoKey())
            played.legato.tick = played.on - 1 - string;
    }
}

void emit (const PlayedNote& played, RiffMidiRenderer::Notes& result)
{
    for (const auto& key : { played.articulation, played.legato, played.string })
        if (key.active)
            addKey (result.events, key.note, keyVelocity, keyVelocity, key.tick, key.tick + keyLength);

    const auto& note = *played.note;
    addPair (result.events, note.getNoteMessages(), played.on, note.end > played.on + 2 ? note.end - 2 : note.end,
             note.string);

    if (note.cc118Value >= 0)
        addStrumControl (result.noteControl, note.cc118Value, played.on - 1);
    if (note.endsStrum)
        addStrumControl (result.noteControl, StrumMark::end, played.on + 2);

    const auto ifSent = [] (Key key) { return ResumeKeys::Key { key.active ? key.note : 0, key.tick }; };
    const ResumeKeys::Key articulation { played.articulation.note,
                                         played.articulation.active ? played.articulation.tick : -1 };
    result.resumeKeys.push_back ({ played.on, { articulation, ifSent (played.legato), ifSent (played.string) } });
}

void renderToneNotes (const std::vector<QvRiffToneNote>& copies, const std::vector<int>& slideOuts,
                      RiffMidiRenderer::Notes& result)
{
    PlayedNotes notes (copies.begin(), copies.end());
    std::ranges::stable_sort (notes, {}, &PlayedNote::on);

    linkLegatoNotes (notes);
    markSlideOuts (notes, slideOuts);
    shapeLegatoPhrases (notes);
    for (size_t i = 1; i < notes.size(); ++i)
        dropRepeatedKeys (notes[i - 1], notes[i]);
    if (! notes.empty())
        notes.front().articulation.active = true;
    placeKeys (notes);

    result.events.events.reserve (result.events.events.size() + 6 * notes.size());
    result.resumeKeys.reserve (notes.size());
    for (const auto& played : notes)
        emit (played, result);
}
}

RiffMidiRenderer::Notes RiffMidiRenderer::renderNotes() const
{
    std::vector<QvRiffToneNote> copies;
    std::vector<Strum> strums;
    std::vector<int> slideOuts;
    {
        const QvRiff::ScopedRead read (riff);
        // Of pegs that were turned the riff itself learns only when the message thread has time.
        for (int lane = 0; lane < RiffLane::numPitches; ++lane)
            for (const auto& note : riff.getLane (lane))
                if (! note->muted)
                    riff.fitToTuning (copies.emplace_back (*note->asToneNote()));

        for (const auto& block : riff.getStrumBlocks())
            if (! block->muted)
                strums.push_back ({ block->getSettings(), block->begin, block->end, block->velocity });

        for (const auto& mark : riff.getLane (RiffLane::legato))
            if (! mark->muted)
                slideOuts.push_back (mark->begin);
    }

    // The riff's own blocks learn of the host's tempo only when the message thread has time.
    Notes result;
    StrokeNoises noises;
    QvRiffStrumBlock block (riff.getContext(), {}, 0, 0);
    for (const auto& strum : strums)
    {
        block.begin = strum.begin;
        block.end = strum.end;
        block.velocity = strum.velocity;
        block.setSettings (strum.settings);

        noises.add (block, result.events);
        block.copyNotesForPlayback (copies);
        if (! block.isStroke() && block.getReleaseType() == 1)
            addStrumControl (result.noteControl, StrumMark::stopStrings, block.getPlayedEnd() - 1);
    }

    renderToneNotes (copies, slideOuts, result);
    result.events.sort();
    result.noteControl.sort();
    return result;
}

QvMidiEventList RiffMidiRenderer::renderLane (int lane) const
{
    QvMidiEventList list;
    {
        const QvRiff::ScopedRead read (riff);
        for (const auto& note : riff.getLane (lane))
            if (! note->muted)
                addPair (list, note->getNoteMessages(), note->begin, note->end);
    }
    list.sort();
    return list;
}

QvMidiTrack RiffMidiRenderer::renderChordMarkers() const
{
    constexpr int marker = 6;
    QvMidiTrack track;
    const QvRiff::ScopedRead read (riff);
    for (const auto& block : riff.getChordBlocks())
        track.addEvent (juce::MidiMessage::textMetaEvent (marker, block->chord.getName()).withTimeStamp (block->begin));
    return track;
}

std::shared_ptr<const MidiController> RiffMidiRenderer::copyControllerLane (int laneId) const
{
    ControlPointList points;
    {
        const QvRiff::ScopedRead read (riff);
        for (const auto& point : riff.getController (laneId)->getPoints())
            points.push_back (std::make_shared<ControlPoint> (
                ControlPoint { laneId, point->tick, point->value, point->curveType, point->curveTickProportion,
                               point->curveValueProportion }));
    }

    std::shared_ptr<MidiController> copy;
    if (laneId == ControllerLane::bend)
        copy = std::make_shared<BendController>();
    else
        copy = std::make_shared<CCController> (laneId);
    copy->insertPoints (points);
    return copy;
}

juce::MidiMessage RiffMidiRenderer::makeTempoEvent (float quarterNotesPerMinute)
{
    const float seconds = 1.0f / quarterNotesPerMinute * 60.0f;
    return juce::MidiMessage::tempoMetaEvent ((int) std::min ((double) seconds * 1.0e6, (double) 0xffffff));
}

juce::MidiMessage RiffMidiRenderer::makeTimeSignatureEvent (TimeSignature signature)
{
    return juce::MidiMessage::timeSignatureMetaEvent (signature.numerator, signature.denominator);
}

}
