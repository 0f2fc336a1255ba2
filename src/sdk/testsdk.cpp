#include "sdk/testsdk.h"

#include "core/device/zephykutil.h"
#include "core/uservo.h"

namespace sdk {

static json::object NoServer() { return { { "err", "1" }, { "msg", "HOST REQUEST ERROR" } }; }

void TestSDK::Init()
{
    UserVO::openid = ZephykUtil::GetDeviceId();
    onLogin(*Login(UserVO::openid, "", {}));
}

ISDK::Reply TestSDK::Login(const std::string& userName, const std::string&, Answered) { return json::object { { "uid", userName } }; }
ISDK::Reply TestSDK::Register(const std::string&, const std::string&, const std::string&, Answered) { return NoServer(); }
ISDK::Reply TestSDK::AddEmail(const std::string&, const std::string&, const std::string&, Answered) { return NoServer(); }
ISDK::Reply TestSDK::Register1() { return NoServer(); }

void TestSDK::onLogin(const json::object& data)
{
    if (onLoginF)
        onLoginF(data);
}

}
