#pragma once

#include "platform/gameobject.h"

/// A town as a whole: `<ControllerScene/>` on its scene.
class ControllerScene : public Component {
public:
    static Ref<ControllerScene> instance();

    /// Takes the town and all who are in it away while a screen fills the display. With `isSetRolePos` the place where
    /// the player's figure stood is remembered for the way back.
    void setShowHideScene(bool isShow, bool isSetRolePos);

private:
    void OnCreate() override;
    void OnBackground(bool isShown) { setShowHideScene(isShown, false); }
};
