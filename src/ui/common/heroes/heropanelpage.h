#pragma once

#include "platform/data.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User_pet;

/// A page of the hero panel: a template whose root is a class derived from this one, named in the panel's `pages`. The panel
/// makes it when it is first shown, and sets its data whenever another hero is looked at or its record changes.
class HeroPanelPage : public UIDataController<User_pet> {
public:
    /// Set by the panel. Shows how the experience that a reply has brought the player rises from the widget that was pressed.
    std::function<void(const json::object& reply, const Widget& from)> flies;

protected:
    void Gained(const json::object& reply, const Widget& from) const
    {
        if (flies)
            flies(reply, from);
    }
};
