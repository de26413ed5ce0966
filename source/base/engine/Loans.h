#pragma once

#include <array>
#include <atomic>
#include <optional>

namespace norx
{

/** Who may change the user's settings for as long as it plays. The lanes are all that a riff's events change. */
enum class Borrower { riff, controllerLanes, tab, chordPreview, strumPreview, audition };
inline constexpr int numBorrowers = 6;

/** What an editor lets sound, a riff's notes as they are written. */
constexpr bool isPreview (Borrower who) { return who >= Borrower::chordPreview; }

/** What players have borrowed of one setting. In force is what was asked for last; when that player leaves, the others
    are still there, in any order. Any thread, no lock. */
template <typename Value>
class Loans
{
public:
    void add (Borrower who, Value value) noexcept
    {
        values[(size_t) who] = value;
        turns[(size_t) who] = ++lastTurn;
    }

    /** False: there was nothing to give back. */
    bool remove (Borrower who) noexcept
    {
        auto& turn = turns[(size_t) who];
        return turn != 0 && turn.exchange (0) != 0;          // most have borrowed nothing, and ask in every block
    }

    /** The user has chosen, which ends all of them. */
    void clear() noexcept
    {
        for (auto& turn : turns)
            turn = 0;
    }

    /** Whose value is in force; none: the user's own. */
    std::optional<Borrower> getLatestBorrower() const noexcept
    {
        std::optional<Borrower> latest;
        for (unsigned who = 0, latestTurn = 0; who < turns.size(); ++who)
            if (const unsigned turn = turns[who]; turn > latestTurn)
            {
                latestTurn = turn;
                latest = (Borrower) who;
            }
        return latest;
    }

    std::optional<Value> getLatest() const noexcept
    {
        const auto who = getLatestBorrower();
        return who ? std::optional<Value> (values[(size_t) *who]) : std::nullopt;
    }

private:
    std::array<std::atomic<Value>, numBorrowers> values {};
    std::array<std::atomic<unsigned>, numBorrowers> turns {};    // 0: has borrowed nothing
    std::atomic<unsigned> lastTurn { 0 };
};

}
