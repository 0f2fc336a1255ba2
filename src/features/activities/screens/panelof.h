#pragma once

#include "platform/ui/widget.h"

/// Returns the panel in which a cell stands, or null.
template <class Panel>
Ref<Panel> PanelOf(const Widget& cell)
{
    for (Ref<Widget> each = cell.Parent(); each; each = each->Parent())
        if (const auto panel = each->object->Find<Panel>())
            return panel;
    return nullptr;
}
