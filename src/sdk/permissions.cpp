#include "sdk/permissions.h"

#include "core/device/phone.h"
#include "platform/gameobject.h"

DESCRIBE(ZephykPermissionListener, onGranted, onDenied)

void ZephykPermissionListener::request(const std::vector<std::string>& permissions)
{
    Phone::Here().Call("com.qn.permission.api.ZephykReqestPermission", "request", { json::value_from(permissions), object->name });
}

void ZephykPermissionListener::onGranted(const std::string& permissions)
{
    if (onGrantedAction)
        onGrantedAction(permissions);
}

void ZephykPermissionListener::onDenied(const std::string& permissions)
{
    if (onDeniedAction)
        onDeniedAction(permissions);
}
