#pragma once

#include "platform/component.h"

/// Asks the user of a phone for permissions: `listener->setGrantedAction(...).setDeniedAction(...).request({ ... })`. The phone sends the
/// answers to the listener's scene object.
class ZephykPermissionListener : public Component {
public:
    using Action = std::function<void(const std::string& permissions)>;

    ZephykPermissionListener& setGrantedAction(Action action)
    {
        onGrantedAction = std::move(action);
        return *this;
    }
    ZephykPermissionListener& setDeniedAction(Action action)
    {
        onDeniedAction = std::move(action);
        return *this;
    }
    /// Throws on devices without such permissions.
    void request(const std::vector<std::string>& permissions);

private:
    void onGranted(const std::string& permissions);
    void onDenied(const std::string& permissions);

    Action onGrantedAction, onDeniedAction;
};
