#include "assets/packs/sourcepacks.h"
#include "core/gamevo.h"
#include "core/log.h"
#include "net/codec/frames.h"
#include "net/codec/msgcoder.h"
#include "net/socketserver.h"
#include "core/uservo.h"
#include "testing/client.h"

#include <benchmark/benchmark.h>

namespace {

class Listener : public Component {
public:
    void OnPush(const json::object&) { ++heard; }
    int heard = 0;
};

}

DESCRIBE(Listener)

/// Measures small pushes, from the connection through reader, queue and dispatch to a handler. The busiest town sends a few thousand a
/// second.
static void SmallPushes(benchmark::State& state)
{
    spdlog::set_level(spdlog::level::err);
    sourcepacks::Use();
    Client client;
    const json::object login = client.servers.accounts.LogIn("anna", "secret");
    UserVO::openid = json::value_to<std::string>(login.at("uid"));
    UserVO::sessionkey = json::value_to<std::string>(login.at("sessionkey"));
    UserVO::zoneid = "1";
    GameVO::Port = client.servers.game.Port();
    bool isThere = false;
    SocketController::connectGame([&](const json::object&) { isThere = true; });
    client.PassUntil([&] { return isThere; });
    // a first request, so that the server knows which player this is
    SocketController::api("Test.unknown", {}, [](const json::object&) { });
    client.Pass(0.1);
    const auto listener = client.world.Create("listener")->Add<Listener>();
    SocketServer::AddHandle("SN", *listener, &Listener::OnPush);

    const int many = 5000;
    const std::string frame = WriteFrame(WireMessage("SN", { { "uid", 100234 }, { "p", "12.5,0,-3.25" }, { "s", 1 } }));
    std::string burst;
    for (int i = 0; i < many; ++i)
        burst += frame;
    for (auto _ : state) {
        const int before = listener->heard;
        client.servers.game.Transmit("anna", burst);
        while (listener->heard < before + many)
            client.world.Frame(0);
    }
    state.SetItemsProcessed(state.iterations() * many);
}
BENCHMARK(SmallPushes)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
