/*
 * Turns a score document into a song. The text is first stripped of sections that aren't needed,
 * then parsed, and its flat lists are stored in maps by id. Tracks are read before master bars,
 * because each master bar adds a measure to every track and uses the number of staves to find the
 * track's bar. From there the ids are followed from bar to voice to beats to notes and rhythms,
 * and ties are linked last, when all measures exist.
 */
#include "tab/readers/ScoreReader.h"

#include "base/files/UntrustedXml.h"
#include "tab/readers/TabStream.h"

#include <ranges>

namespace norx
{

namespace
{
// Each list gets a budget of its own. When an id occurs twice, emplace keeps the first record; an
// element without an id is stored under 0.
template <typename Record, typename Read>
void readList (ScoreElement list, std::unordered_map<int, Record>& records, Read readRecord)
{
    TabBudget budget;
    for (const auto element : list)
    {
        budget.spend (1);
        records.emplace (element.getIntAttribute ("id"), readRecord (element));
    }
}

// Null for an unknown id, which callers treat as a gap in the document. The pointer stays valid
// because the maps no longer change once the lists are read.
template <typename Record>
const Record* findRecord (const std::unordered_map<int, Record>& records, int id)
{
    const auto found = records.find (id);
    return found != records.end() ? &found->second : nullptr;
}

/** Most of a document tells how notes are spelt and printed, and parsing takes most of the time. */
juce::String withoutNotation (TabBytes document)
{
    const std::string_view text (reinterpret_cast<const char*> (document.data()), document.size());
    const bool hasTrills = text.find ("Trill>") != text.npos;        // only these need a note's pitch

    // A kept section is still copied, but the search jumps over it as a whole: a title in CDATA
    // that contains "<Elements>" isn't cut.
    struct Section
    {
        std::string_view opening, closing;
        bool isKept = false;
    };
    // clang-format off
    const Section sections[]
    {
        { "<![CDATA[", "]]>", true },
        { "<Property name=\"Midi\">", "</Property>", hasTrills },
        { "<Property name=\"ConcertPitch\">", "</Property>" },
        { "<Property name=\"TransposedPitch\">", "</Property>" },
        { "<Property name=\"PrimaryPickup", "</Property>" },
        { "<InstrumentArticulation>", "</InstrumentArticulation>" },
        { "<ConcertPitchStemOrientation>", "</ConcertPitchStemOrientation>" },
        { "<TransposedPitchStemOrientation>", "</TransposedPitchStemOrientation>" },
        { "<Elements>", "</Elements>" },
    };
    // clang-format on

    std::vector<std::uint8_t> kept;
    kept.reserve (text.size());
    size_t copied = 0;

    for (size_t tag = 0; (tag = text.find ('<', tag)) != text.npos; ++tag)
    {
        const auto rest = text.substr (tag);
        // Comparing the character behind "<" first rejects most tags cheaply. An opening only has
        // to match as a prefix, so one without its final quote covers every property name that
        // begins that way.
        const auto section = std::ranges::find_if (sections, [rest] (auto& s) {
            return rest.size() > 1 && rest[1] == s.opening[1] && rest.starts_with (s.opening);
        });
        if (section == std::end (sections))
            continue;

        // A section that never closes ends the search, and everything from the last cut on is
        // copied as it stands.
        const auto closing = text.find (section->closing, tag);
        if (closing == text.npos)
            break;

        const auto end = closing + section->closing.size();
        // Copies what lies between the previous cut and this one. With a section from 100 to 150
        // and nothing cut before, bytes 0 to 99 are kept and copied becomes 150. For a kept
        // section copied doesn't move, so its text goes along with the next piece.
        if (! section->isKept)
            kept.insert (kept.end(), document.data() + std::exchange (copied, end), document.data() + tag);
        // The loop's increment then lands exactly behind the section.
        tag = end - 1;
    }

    kept.insert (kept.end(), document.data() + copied, document.data() + document.size());
    return tabBytesToText (kept);
}

// An empty text stays empty, without the marker, so that TabFile.cpp can still see that a title is
// missing and use the file name.
juce::String withMarker (const juce::String& text) { return text.isEmpty() ? text : "t" + text; }

/** The document only marks both ends of a tie: a tied note belongs to the latest beginning. */
void linkTies (QvTabTrack& track)
{
    // One origin serves the whole track, whatever the string, and it carries over bar lines.
    struct
    {
        int measure = 0, beat = 0;
        bool letRing = false;
    } origin;

    for (int measure = 0; measure < (int) track.measures.size(); ++measure)
    {
        auto& beats = track.measures[(size_t) measure].beats;
        for (int beat = 0; beat < (int) beats.size(); ++beat)
        {
            auto& notes = beats[(size_t) beat].voices[0].notes;
            // Tied notes take the origin before this beat may replace it; otherwise a note in the
            // middle of a chain would refer to itself. With beats 0, 1 and 2 tied together, beat 1
            // points to 0 and beat 2 to 1, and letRing is handed along the chain.
            for (auto& note : notes)
                if (note.tied)
                {
                    note.tieOriginMeasure = origin.measure;
                    note.tieOriginBeat = origin.beat;
                    note.effect.letRing |= origin.letRing;
                }
            for (const auto& note : notes)
                if (note.tieContinues)
                    origin = { measure, beat, note.effect.letRing };
        }
    }

    // A beginning that nothing continues is none: its note would never end.
    constexpr int none = -2;
    // Walking backwards, each entry holds the fret of the following note on that string if that
    // note is tied, else none. Strings count from 1, so entry 0 is unused.
    std::vector<int> tiedFrets (track.strings.size() + 1, none);
    for (auto& measure : track.measures | std::views::reverse)
        for (auto& beat : measure.beats | std::views::reverse)
            for (auto& note : beat.voices[0].notes)
            {
                auto& tiedFret = tiedFrets[(size_t) note.string];
                // Must be compared before the entry is overwritten with this note. A beginning on
                // fret 5 whose next note on the string is tied on fret 5 stays; if that note is on
                // fret 7 or isn't tied, the flag is cleared.
                note.tieContinues &= tiedFret == note.fret;
                tiedFret = note.tied ? note.fret : none;
            }
}
}

void ScoreReader::read (TabBytes document)
{
    constexpr size_t piecesOfALargeBand = 1 << 21;
    const auto xml = parseUntrustedXml (withoutNotation (document), 32, piecesOfALargeBand);
    requireOfTab (xml != nullptr);
    const ScoreElement root (xml.get());

    // The order of these five lists is free, since no record looks up another while it is read;
    // all must be complete before the master bars.
    readList (root["Rhythms"], rhythms, readScoreRhythm);
    readList (root["Notes"], notes, [this] (ScoreElement note) { return readScoreNote (note, dialect); });
    readList (root["Beats"], beats, [this] (ScoreElement beat) { return readScoreBeat (beat, dialect); });
    readList (root["Voices"], beatsOfVoice, [] (ScoreElement voice) { return voice["Beats"].getInts(); });
    readList (root["Bars"], firstVoiceOfBar, [] (ScoreElement bar) { return bar["Voices"].getInt(); });

    readInfo (root);
    for (const auto track : root["Tracks"])
        readTrack (track);
    for (const auto bar : root["MasterBars"])
        readMasterBar (bar);
    // Ties may cross bar lines, so this has to wait for the last measure.
    for (auto& track : song.tracks)
        linkTies (track);
}

void ScoreReader::readInfo (ScoreElement root)
{
    const auto score = root["Score"];
    song.title = withMarker (score["Title"].getText());
    song.subtitle = score["SubTitle"].getText();
    song.artist = score["Artist"].getText();
    song.album = score["Album"].getText();
    song.words = score["Words"].getText();
    song.music = score["Music"].getText();
    song.copyright = score["Copyright"].getText();
    song.tab = withMarker (score["Tabber"].getText());

    // The first tempo above 0 wins and later changes are ignored. If none is found, readTabSong
    // fills in a default.
    for (const auto automation : root["MasterTrack"]["Automations"])
        if (song.tempo <= 0 && automation["Type"].getText() == "Tempo")
            song.tempo = automation["Value"].getInt();
}

void ScoreReader::readTrack (ScoreElement element)
{
    requireOfTab (song.tracks.size() < (size_t) QvTabSong::maxTracks);
    auto& track = song.tracks.emplace_back();
    track.number = element.getIntAttribute ("id");

    size_t staves = 0;
    if (dialect == ScoreDialect::gpx)
    {
        const auto instrument = juce::String::fromUTF8 (element["Instrument"].getAttribute ("ref").data());
        staves = instrument.endsWithIgnoreCase ("-gs") ? 2 : 1;
        track.percussion = element["GeneralMidi"].getAttribute ("table") == "Percussion";
    }
    else
    {
        for (const auto staff : element["Staves"])
            staves += staff.getName() == "Staff" ? 1 : 0;
        track.percussion = element["InstrumentSet"]["Type"].getText().contains ("drum");
    }
    // At least one staff is stored even if none was listed, so that the next track doesn't read
    // this track's bar.
    track.twoStaff = staves > 1;
    numStaves.push_back (std::max (staves, size_t { 1 }));

    // In a gp document the properties belong to a staff, and only the first staff's are read.
    for (const auto property : (dialect == ScoreDialect::gpx ? element : element["Staves"]["Staff"])["Properties"])
    {
        const auto name = property.getAttribute ("name");
        if (name == "CapoFret")
            track.capo = std::clamp (property["Fret"].getInt(), 0, maxTabFret);
        else if (name == "FretCount")
            track.fretCount = property["Number"].getInt();
        else if (name == "Tuning")
            for (auto pitches = property["Pitches"].getInts(); ! pitches.empty(); pitches.pop_back())
                track.strings.push_back ({ (int) track.strings.size() + 1, std::clamp (pitches.back(), 0, 127) });
    }
}

void ScoreReader::readMasterBar (ScoreElement element)
{
    QvTabMeasureHeader header;
    if (const auto time = element["Time"])
    {
        // "6/8" gives 8 here, while getInt stops at the slash and gives 6. A bar without a time
        // element keeps the header's defaults.
        const auto denominator = time.getText().fromLastOccurrenceOf ("/", false, false);
        header.timeSignature.numerator = time.getInt();
        header.timeSignature.denominator.value = ScoreElement::toInt (denominator.toRawUTF8());
    }

    const auto repeat = element["Repeat"];
    header.repeatOpen = repeat.isAttributeTrue ("start");
    // A count of 2 is stored as 1.
    if (repeat.isAttributeTrue ("end"))
        header.repeatClose = repeat.getIntAttribute ("count") - 1;
    // One bit for each ending: "1 2" gives 3. Numbers outside 1 to 31 are skipped, as the shift
    // would leave the int's value bits.
    for (const auto ending : element["AlternateEndings"].getInts())
        if (ending >= 1 && ending <= 31)
            header.repeatAlternative |= 1 << (ending - 1);

    if (const auto section = element["Section"])
        header.markerTitle = "t" + section["Text"].getText();
    if (const auto feel = element["TripletFeel"]; feel && feel.getText() != "NoTripletFeel")
        header.tripletFeel = feel.getText() == "Triplet16th" ? 2 : 1;

    // Spent before anything is added, because one short element makes a header and a measure in
    // every track.
    budget.spend (1 + 2 * song.tracks.size());
    appendMeasureHeader (song, std::move (header));

    const auto barIds = element["Bars"].getInts();
    // The staff index runs ahead of the track index. With tracks of 1, 2 and 1 staves the bars at
    // 0, 1 and 3 are used, and the second staff's bar at 2 is passed over. A track whose bar is
    // missing still gets a measure, so all tracks stay equally long.
    for (size_t index = 0, staff = 0; index < song.tracks.size(); staff += numStaves[index++])
    {
        auto& track = song.tracks[index];
        auto& measure = track.measures.emplace_back();
        measure.header = song.measureHeaders.back();
        if (staff < barIds.size())
            fillMeasure (measure, track, barIds[staff]);
        measure.endFirstVoice (false);
    }
}

void ScoreReader::fillMeasure (QvTabMeasure& measure, const QvTabTrack& track, int barId)
{
    // Only the first voice of a bar is followed. An unknown bar, a negative voice id or an unknown
    // voice leaves the measure without beats.
    const auto* voiceId = findRecord (firstVoiceOfBar, barId);
    const auto* beatIds = voiceId != nullptr && *voiceId >= 0 ? findRecord (beatsOfVoice, *voiceId) : nullptr;
    if (beatIds == nullptr)
        return;

    requireOfTab (beatIds->size() <= (size_t) maxBeatsInVoice);
    budget.spend (beatIds->size());
    measure.beats.reserve (beatIds->size());

    auto tick = measure.header.start;
    std::optional<QvTabGrace> grace;         // a beat of its own here; in the song it belongs to the next note
    for (const auto id : *beatIds)
    {
        const auto* source = findRecord (beats, id);
        // An unknown beat becomes a default one, which still takes its time in the bar.
        auto beat = source != nullptr ? linkBeat (*source, track) : QvTabBeat();
        auto& played = beat.voices[0].notes;

        // The exchange clears the grace at every beat, so it reaches only the beat right behind
        // it, and is lost if that has no notes or the bar ends. Of two grace beats in a row the
        // second one counts.
        if (const auto before = std::exchange (grace, {}); before.has_value() && ! played.empty())
        {
            played.front().effect.hasGrace = true;
            played.front().effect.grace = *before;
        }

        if (source != nullptr && source->isGrace)
        {
            if (! played.empty())
                grace = QvTabGrace { .dynamic = source->velocity, .fret = played.front().fret, .transition = 1 };
            // Leaves before the tick moves: a grace beat takes no time and isn't stored.
            continue;
        }

        beat.start = tick;
        tick += tabBeatTicks (beat);
        measure.beats.push_back (std::move (beat));
    }
}

QvTabBeat ScoreReader::linkBeat (const ScoreBeat& source, const QvTabTrack& track)
{
    auto beat = source.beat;
    auto& voice = beat.voices[0];
    if (const auto* rhythm = findRecord (rhythms, source.rhythmId))
        voice.duration = *rhythm;

    budget.spend (source.noteIds.size());
    const auto numStrings = (int) track.strings.size();

    for (const auto id : source.noteIds)
    {
        const auto* found = findRecord (notes, id);
        // Checked while the string still counts from 0, so that the number computed below stays
        // within 1 to numStrings. A track without strings thus gets no notes.
        if (found == nullptr || ! juce::isPositiveAndBelow (found->string, numStrings))
            continue;

        requireOfTab (voice.notes.size() < 128);
        auto& note = voice.notes.emplace_back (*found);
        auto& effect = note.effect;
        // With six strings, 0 becomes 6 and 5 becomes 1.
        note.string = numStrings - note.string;
        note.velocity = source.velocity;
        effect.hasTremoloPicking = source.beat.anyTremoloPicking;
        effect.tremoloPicking.duration = source.beat.tremoloPickingDuration;

        // Turns the trill's pitch into a fret by taking off the pitch of the open string. In a gp
        // document a note of pitch 67 on fret 3 has an open string of 64, so a trill to 69 becomes
        // fret 5. The pitch comes from the Midi property, which withoutNotation keeps for this. In
        // a gpx document the track's tuning gives the open string, looked up by the number already
        // turned round.
        if (effect.hasTrill)
        {
            const auto openString = dialect == ScoreDialect::gp ? note.midiNumber - note.fret
                                                                : track.strings[(size_t) note.string - 1].value;
            effect.trill.fret -= openString;
        }

        beat.tapping |= note.tapped;
        beat.addNoteSummary (note);
    }
    return beat;
}

}
