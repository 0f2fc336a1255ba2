#pragma once

#include "platform/data.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User_equip;

/// A page of the equipment screen that works on one piece, such as strengthening or gems: a template whose root is a class
/// derived from this one, named in the screen's `obj_pref`. The screen makes it when it is first opened, and sets its data to
/// the chosen piece.
class EquipWorkPanel : public UIDataController<User_equip> {
public:
    /// Handler of the panel's back button. Returns to the overview.
    void OnClickBack()
    {
        Shown(false);
        if (onClickPanelBack)
            onClickPanelBack();
    }

    /// Set by the screen: shows the overview again.
    std::function<void()> onClickPanelBack;
    /// Set by the screen: moves the shared list of pieces into that widget, so that the panel can use it. With null, the screen takes the
    /// list back.
    std::function<void(Ref<Widget>)> setBagParent;
};
