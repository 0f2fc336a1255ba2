#pragma once

#include "platform/component.h"

namespace M::Settings {

/// Hears of changed settings while it is enabled.
class BaseSettingGlobal : public Component {
protected:
    void OnEnable() override;
    void OnDisable() override;
    virtual void UpdateSetting() { }
};

/// On a camera: the picture follows the player's settings while it looks.
class SettingGlobalCamera : public BaseSettingGlobal {
protected:
    void OnEnable() override;
    void OnDisable() override;
    void UpdateSetting() override;

private:
    Routine Apply();

    RoutineHandle applying_;
};

}
