#pragma once

#include "platform/data.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User_equip;

/// A page of the equipment screen that works on one piece, such as strengthening or gems: a template whose root is a class
/// derived from this one, named in the screen's `obj_pref`. The screen makes it when it is first opened, and sets its data to
/// the chosen piece.
class EquipWorkPanel : public UIDataController<User_equip> {
public:
    /// The panel's way back to the overview.
    void OnClickBack()
    {
        Shown(false);
        if (onClickPanelBack)
            onClickPanelBack();
    }

    /// Set by the screen: shows the overview again.
    std::function<void()> onClickPanelBack;
    /// Set by the screen: lends the panel the list of pieces, as a child of that element. Null takes it back.
    std::function<void(Ref<Widget>)> setBagParent;
};
