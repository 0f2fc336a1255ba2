#pragma once

#include "platform/data.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User_pet;

/// The base class for pages of the hero panel. The panel's `pages` name their templates. It creates a page when it is first shown, and sets
/// its data whenever another hero is selected or the hero's record changes.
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
