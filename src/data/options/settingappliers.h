#pragma once

#include "platform/component.h"

namespace M::Settings {

/// Base of components that receive changes of the player's settings while they are enabled.
class BaseSettingGlobal : public Component {
protected:
    void OnEnable() override;
    void OnDisable() override;
    virtual void UpdateSetting() { }
};

/// A component of a camera. It applies the player's display settings while the camera is enabled.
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
