#include "core/application.h"
#include "net/socketcontroller.h"
#include "net/timerglobal.h"
#include "platform/values/numbers.h"
#include "testing/run.h"

// Words that let time pass.

namespace tour {

namespace {

/// Reads a duration such as "90", "30m", "2h" or "1d".
double Seconds(const std::string& text)
{
    const std::map<char, double> units { { 's', 1 }, { 'm', 60 }, { 'h', 3600 }, { 'd', 86'400 } };
    const auto unit = units.find(text.back());
    return unit == units.end() ? values::ParseDouble(text) : values::ParseDouble(text.substr(0, text.size() - 1)) * unit->second;
}

/// Acts as if the device had been asleep: no frame passes, but the clocks of the client and the servers go on. The client learns the time
/// from a reply of the server.
void Jump(Run& run, double seconds)
{
    Client& client = run.TheClient();
    client.Settle();
    client.world.clock.WallNow(client.world.clock.WallNow() + seconds);
    const int64_t then = TimerGlobal::SEVER_TIME() + int64_t(seconds) - 1;
    const auto isKnown = [then] { return TimerGlobal::SEVER_TIME() >= then; };
    for (int tries = 5; tries > 0 && !isKnown(); --tries) {
        // The client waits only for replies that have a handler.
        SocketController::api("Main.socket_hold_link", {}, [](const json::object&) { }, {}, Curtain::Hide);
        client.PassUntil(isKnown, 1);
    }
    run.Settle();
}

/// Jumps to the next moment at which the server's clock shows a time such as "12:00".
void At(Run& run, const Args& args)
{
    const size_t colon = std::min(args[0].find(':'), args[0].size() - 1);
    const double wanted = values::ParseInt(args[0].substr(0, colon)) * 3600 + values::ParseInt(args[0].substr(colon + 1)) * 60;
    const double now = run.TheClient().world.clock.WallNow() - double(run.TheClient().game.Find(run.Account()).DayZero());
    Jump(run, wanted > now ? wanted - now : wanted - now + 86'400);
}

/// Acts as if the phone showed another app, during which the game sleeps: one long frame passes.
void LookAway(Run& run, const Args& args)
{
    Client& client = run.TheClient();
    Application& application = client.world.Get<Application>();
    application.Focus(/*isOurs=*/false);
    application.paused(true);
    client.Settle();
    client.world.Frame(Seconds(args[0]));
    application.paused(false);
    application.Focus(/*isOurs=*/true);
    run.Settle();
}

/// Acts as if the laptop were closed. The game isn't notified of that, so a single frame lasts until it is opened again.
void Sleep(Run& run, const Args& args)
{
    Client& client = run.TheClient();
    client.Settle();
    client.world.Frame(Seconds(args[0]));
    run.Settle();
}

/// Acts as if another window had the keyboard focus, while the game goes on and stays visible.
void LoseFocus(Run& run, const Args& args)
{
    Client& client = run.TheClient();
    Application& application = client.world.Get<Application>();
    application.Focus(/*isOurs=*/false);
    client.Pass(Seconds(args[0]));
    application.Focus(/*isOurs=*/true);
    run.Settle();
}

const Words words {
    { "step SECONDS", "game time passes, frame by frame", [](Run& run, const Args& args) { run.TheClient().Pass(args.Number(0)); } },
    { "later TIME", "the clock jumps by 90 (seconds), 30m, 2h or 1d", [](Run& run, const Args& args) { Jump(run, Seconds(args[0])); } },
    { "away TIME", "a call comes in: the player can't see the game for so long, and the device lets it sleep", LookAway },
    { "asleep TIME", "the laptop is closed for so long, and the game learns nothing of it", Sleep },
    { "unfocused TIME", "another window has the keyboard for so long", LoseFocus },
    { "at TIME", "the clock jumps to the next time that it is 12:00 at the server", At },
};

}

}
