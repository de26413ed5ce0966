#pragma once

#include <atomic>

namespace norx
{

/** What the window remembers while it is closed. It lasts as long as the instance: neither the host's song nor the
    user's settings keep it. Message thread, but for the atomic. */
struct EditorState
{
    enum class Page { main, riff, strum, tab, amp, fx };             // in the order of their tabs
    enum class AmpView { head, cabinet };
    enum class EffectEditor { compressor, equaliser, echo, reverb };

    Page page = Page::main;
    AmpView ampView = AmpView::head;
    EffectEditor effectEditor = EffectEditor::equaliser;

    std::atomic<bool> tuningSaved { true };      // the edits of the sample map were saved or discarded
    int defaultStepVelocity = 100;       // of a new step on the strum grid
};

}
