#pragma once

#include "platform/ui/widget.h"

/// Returns the nearest component of class T on the parents of a widget, such as the page that a row belongs to, or null.
template <class T>
Ref<T> Above(const Widget& widget)
{
    for (Ref<Widget> each = widget.Parent(); each; each = each->Parent())
        if (const Ref<T> found = each->object->template Find<T>())
            return found;
    return nullptr;
}
