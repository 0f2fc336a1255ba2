#pragma once

#include "platform/component.h"

/// Asks the phone's user what the game may do: `listener->setGrantedAction(...).setDeniedAction(...).request({ ... })`.
/// The answers come to the listener's scene object.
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
    /// Throws where there is nobody to ask.
    void request(const std::vector<std::string>& permissions);

private:
    void onGranted(const std::string& permissions);
    void onDenied(const std::string& permissions);

    Action onGrantedAction, onDeniedAction;
};
