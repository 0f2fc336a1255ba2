#include "game/debug/loadtest.h"

#include "core/above/publisher.h"
#include "core/deviceinfo.h"
#include "core/log.h"
#include "core/prefs.h"
#include "core/scenes.h"
#include "core/theworld.h"
#include "net/socketserver.h"
#include "net/timerglobal.h"
#include "core/uservo.h"

#include <fmt/format.h>

DESCRIBE(ST)

namespace {

const bool registered = OnFreshStart([] { ST::isOpen = false; });

/// Returns the parameters that every request of a test player has.
json::object Identity(int32_t uid)
{
    json::object identity = DeviceInfo::deviceInfo().Facts();
    identity["name"] = Prefs().Get("GameAccount", "");
    identity["uid"] = std::to_string(uid);
    identity["openid"] = "0";
    identity["channelid"] = UserVO::channelid;
    identity["sessionkey"] = UserVO::sessionkey;
    identity["zoneid"] = UserVO::zoneid;
    identity["dsessionkey"] = UserVO::dsessionkey;
    identity["RSize"] = TimerGlobal::SEVER_TIME();
    identity["acid"] = above::publisher->Number();
    return identity;
}

}

/// A request that is repeated endlessly for all test players from `first` to `last`.
struct ST::Flood {
    std::string api;
    int32_t first, last;
    double wait;
    json::object more {};
};

/// Returns the requests that the test can send, each with the first and the last uid of its test players, the seconds between two requests,
/// and its parameters.
const std::vector<ST::Flood>& ST::Floods()
{
    constexpr int32_t endless = std::numeric_limits<int32_t>::max();
    static const std::vector<Flood> floods {
        { "Main.test", 200041, 202601, 0.01 },
        { "Main.register", 202745, endless, 0.05, { { "roleId", 1001 } } },
        { "W.B2", 200041, 202601, 0.05, { { "d", "2|-13|-1.8|1.6||,,,|4" } } },
        { "Copy.goFight", 202745, 212743, 0.05, { { "cid", 1011 } } },
        { "Copy.endFight", 202745, 212743, 0.05, { { "cid", 1011 }, { "star", "1,1,1" }, { "awards", "1,2,0,0" }, { "win", 1 } } },
    };
    return floods;
}

bool ST::T(const std::string& api)
{
    if (!isOpen)
        return false;
    const auto flood = std::ranges::find(Floods(), api.empty() ? "Main.test" : api, &Flood::api);
    if (flood == Floods().end())
        throw std::invalid_argument("no load test sends " + api);
    const auto test = TheWorld().Create("ST")->Add<ST>();
    KeepOnLoad(*test->object);
    test->Start(test->Run(*flood));
    return true;
}

/// Repeats a request for one test player after the other.
Routine ST::Run(Flood flood)
{
    for (int32_t uid = flood.first;; uid = uid == flood.last ? flood.first - 1 : uid + 1) {
        co_await RealSeconds(flood.wait);
        json::object parms = flood.api == "W.B2" ? json::object { { "uid", std::to_string(uid) } } : Identity(uid);
        if (flood.api == "Main.register")
            parms["name"] = fmt::format("Player{}", uid);
        for (const auto& [key, value] : flood.more)
            parms[key] = value;
        if (flood.api == "W.B2")
            SocketController::api2(flood.api, std::move(parms));
        else
            SocketServer::Call(flood.api, std::move(parms));
        spdlog::info("load test: {} of {}", flood.api, uid); // the request isn't logged, because it contains the session key
    }
}
