#pragma once

#include "core/EditorState.h"

namespace norx
{

/** Lets a page turn to another one. The window implements it. Message thread. */
class PageNavigator
{
public:
    virtual ~PageNavigator() = default;

    /** As a click on the page's tab. The page that calls is hidden, not destroyed. */
    virtual void showPage (EditorState::Page) = 0;
};

}
