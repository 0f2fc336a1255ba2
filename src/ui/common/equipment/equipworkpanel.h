#pragma once

#include "platform/data.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User_equip;

/// The base class for pages of the equipment screen that work on one piece, such as strengthening or gems. The screen's `obj_pref` names
/// their templates. It creates a page when it is first opened, and sets its data to the selected piece.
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
