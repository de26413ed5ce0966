#pragma once

#include <cstddef>

namespace norx
{

/** One change of a riff that knows its way back. It holds what it touches, with the old values and the new.

    apply() makes its changes inside a QvRiff::ScopedEdit, calls setters and callbacks outside it, and asks for the
    regeneration that the change needs. */
class QvUndoableAction
{
public:
    virtual ~QvUndoableAction() = default;

    void perform() { apply (false); }
    void undo() { apply (true); }

    /** Offered the action before it in its transaction, after both were performed. When both change the same thing,
        this one takes over the other's old values and says so; the other is then dropped. */
    virtual bool absorb (QvUndoableAction& /* earlier */) { return false; }

    /** Whether it would come to the same if this one had been performed first. It then looks past the other for the one
        to absorb. */
    virtual bool isIndependentOf (const QvUndoableAction& /* earlier */) const { return false; }

    /** Bytes that it keeps, near enough; what every action has isn't counted. */
    std::size_t size = 0;

    /** What becomes of a saved riff. It is kept by what no riff file holds, such as the guitar's tuning; and one that has
        just begun counts as saved, for nothing in it could be lost. */
    enum class SavedState { lost, kept, fresh };
    SavedState savedState = SavedState::lost;

protected:
    virtual void apply (bool undoing) = 0;
};

}
