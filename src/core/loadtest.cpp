#include "core/loadtest.h"

#include "core/log.h"
#include "core/scenes.h"
#include "core/theworld.h"
#include "net/socketserver.h"
#include "sdk/uservo.h"

DESCRIBE(ST)

namespace {

const bool known = OnFreshStart([] { ST::isOpen = false; });

}

bool ST::T(const std::string&)
{
    if (isOpen)
        KeepOnLoad(*TheWorld().Create("ST")->Add<ST>()->object);
    return isOpen;
}

void ST::OnStart() { Start(TestLogin()); }

Routine ST::TestLogin()
{
    constexpr int32_t first = 200040, last = 202601;
    for (int32_t uid = first + 1;; uid = uid == last ? first : uid + 1) {
        co_await RealSeconds(0.01);
        SocketServer::Call("Main.test", { { "uid", std::to_string(uid) }, { "openid", "0" }, { "channelid", UserVO::channelid },
            { "sessionkey", UserVO::sessionkey }, { "zoneid", UserVO::zoneid }, { "dsessionkey", UserVO::dsessionkey } });
        spdlog::info("load test: login of {}", uid); // never the request itself: it holds the session key
    }
}
