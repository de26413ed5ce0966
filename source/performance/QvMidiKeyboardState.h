#pragma once

#include <juce_audio_basics/juce_audio_basics.h>

#include <array>
#include <atomic>
#include <functional>

namespace norx
{

/** The on-screen keyboard's notes, and what every key from 23 to 107 does in the current playing mode.

    The framework's keyboard state locks, so it belongs to the message thread: what the host plays reaches it through
    noteWasPlayed(), what the mouse plays leaves it through onScreenKey. The key types may change on any thread. */
class QvMidiKeyboardState : public juce::MidiKeyboardState, private juce::MidiKeyboardState::Listener
{
public:
    static constexpr int lowNote = 23, highNote = 107, noType = 5;

    enum DisplayMode { normal, strumming, harmonics, capoSet };

    QvMidiKeyboardState();
    ~QvMidiKeyboardState() override;

    /** Audio thread: a note of the host. */
    void noteWasPlayed (int note, bool isOn) noexcept;

    /** Message thread, while a keyboard is on screen: shows what was played since the last call. */
    void showPlayedNotes();

    /** Message thread: the mouse pressed a key, or let it go (velocity 0). */
    std::function<void (int note, int velocity)> onScreenKey;

    int getDisplayMode() const noexcept { return displayMode; }
    void setDisplayMode (int mode);
    void setZoneWidth (int width);                 // how far the hand may go in capoSet mode
    void refreshKeyTypes();

    int keyTypeAt (int note) const noexcept;       // colour of the key; noType outside every zone
    int keyTypeFor (int note) const noexcept;      // the same, worked out anew
    bool isInVariableZone (int note) const noexcept;
    const char* keyCaption (int note) const noexcept;

private:
    void handleNoteOn (juce::MidiKeyboardState*, int channel, int note, float velocity) override;
    void handleNoteOff (juce::MidiKeyboardState*, int channel, int note, float velocity) override;

    std::array<std::atomic<std::uint64_t>, 2> playedNotes {};        // one bit a note
    bool isShowing = false;

    std::atomic<int> displayMode { normal }, zoneWidth { 10 };
    std::array<std::atomic<int>, highNote - lowNote + 1> keyTypes {};
};

}
