#include "testing/client.h"

#include "assets/packs/builtin.h"
#include "assets/packs/programfiles.h"
#include "boot/program/program.h"
#include "boot/program/serversettings.h"
#include "core/application.h"
#include "core/gamevo.h"
#include "core/globaldata.h"
#include "core/uservo.h"
#include "data/base/build.h"
#include "net/codec/msgcoder.h"
#include "net/socketcontroller.h"
#include "net/socketserver.h"
#include "platform/machinetime.h"
#include "platform/store/folder.h"
#include "platform/text/library.h"
#include "platform/underway.h"
#include "ui/framework/views/adaptivescreensetting.h"
#include "ui/framework/views/uicontroller.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/udp.hpp>

#include <chrono>
#include <random>
#include <thread>

namespace {

/// Loads the theme once for the whole program. With plain fonts, all texts use the same font, which opens faster.
void LoadTheme(bool hasPlainFonts)
{
    theme::Current().onlyFace = hasPlainFonts ? "wqy-microhei.ttc" : "";
    static const bool isLoaded = (theme::Current().Load(theme::Theme::FilesBelow("src")), true);
    (void)isLoaded;
}

/// Chooses the servers' ports. They must still be free when a test starts its servers again, so they are below the range from which the
/// system takes ports for connections. As several test programs run at the same time, each reserves a block of ports by keeping the first
/// one open.
class SteadyPorts {
public:
    SteadyPorts()
    {
        std::random_device chance;
        do
            first_ = uint16_t(10'000 + chance() % 200 * count);
        while (!Take(sign_, first_));
    }

    uint16_t Next()
    {
        while (true) {
            next_ = next_ % (count - 1) + 1;
            const auto port = uint16_t(first_ + next_);
            if (udp::socket room(nobody_); Take(room, port) && tcp::IsFree(port))
                return port;
        }
    }

private:
    using udp = boost::asio::ip::udp;
    static constexpr int count = 50;

    static bool Take(udp::socket& socket, uint16_t port)
    {
        boost::system::error_code error;
        socket = udp::socket(socket.get_executor(), udp::v4());
        socket.bind({ boost::asio::ip::address_v4::loopback(), port }, error);
        return !error;
    }

    boost::asio::io_context nobody_;
    udp::socket sign_ { nobody_ };
    uint16_t first_ = 0;
    int next_ = 0;
};

/// Chooses free ports for the servers whose port isn't set.
server::Local::Settings WithPorts(server::Local::Settings servers)
{
    static SteadyPorts steady;
    for (uint16_t* port : { &servers.web, &servers.world, &servers.game, &servers.rooms.rooms, &servers.rooms.master })
        if (*port == 0)
            *port = steady.Next();
    return servers;
}

}

Client::Client(const Settings& settings)
    : servers([this] { return static_cast<int64_t>(world.clock.WallNow()); }, WithPorts(WithPacks(settings)))
    , isRemote_(!settings.remote.empty())
{
    setenv("SDL_NO_SIGNAL_HANDLERS", "1", 0); // otherwise SDL turns SIGTERM into an event of the window, which nobody reads here
    if (!settings.packs.empty())
        without_.emplace();
    running_.emplace(world);
    world.clock.WallNow(1'700'000'000); // the same day in every test
    if (!settings.folder.empty())
        world.Get<store::Folder>().Use(settings.folder);
    if (isRemote_) {
        world.clock.WallNow(static_cast<double>(std::time(nullptr)));
        world.random.Seed(std::random_device()()); // so that several clients don't do the same at the same time
        UseServers(settings.remote);
    } else {
        GlobalData::Configure(servers.ClientSettings());
        world.Get<ProgramFiles>().packs.clear(); // tests need only the packs that their servers offer
    }
    if (!settings.isBare)
        LoadContent(settings);
}

/// Returns the settings of the servers. If the client uses built packs, the servers offer these for download.
server::Local::Settings Client::WithPacks(const Settings& settings)
{
    server::Local::Settings servers = settings.servers;
    if (!settings.packs.empty())
        servers.content = settings.packs / "AssetBundles";
    return servers;
}

/// Loads the content, from built packs or from the source tree, and opens the first screen.
void Client::LoadContent(const Settings& settings)
{
    LoadTheme(settings.hasPlainFonts);
    if (settings.packs.empty()) {
        sourcepacks::Use();
        tables::UseSource();
    } else {
        world.Get<ProgramFiles>().folder = settings.packs / "app";
        BuiltInPack();
    }
    ui = BeginGame(world, settings.width);
    ui->h = Sheet::height = settings.height;
    Sheet::margin = AdaptiveScreenSetting::Margin(int(settings.width), int(settings.height));
}

Client::~Client()
{
    world.Get<Application>().closing();
    SocketServer::UnInit();
}

void Client::Pass(double seconds, double frame)
{
    if (isRemote_)
        return PassReally(seconds, frame);
    for (double left = seconds; left > 1e-6; left -= frame) {
        Settle();
        world.Frame(std::min(left, frame));
    }
}

/// Lets real time pass. If a frame takes longer than it should, the game's frame is longer, too.
void Client::PassReally(double seconds, double frame)
{
    for (double last = MachineTime(), end = last + seconds; last < end - 1e-6;) {
        std::this_thread::sleep_for(std::chrono::duration<double>(std::min(frame, end - last)));
        const double next = MachineTime();
        world.Frame(next - std::exchange(last, next));
    }
}

bool Client::PassUntil(const std::function<bool()>& condition, double atMost)
{
    for (const double end = world.clock.RealNow() + atMost; world.clock.RealNow() < end && !condition();)
        Pass(0.02);
    return condition();
}

void Client::SignIn(const std::string& account)
{
    const json::object login = servers.accounts.LogIn(account, "secret");
    UserVO::openid = json::value_to<std::string>(login.at("uid"));
    UserVO::sessionkey = json::value_to<std::string>(login.at("sessionkey"));
    UserVO::zoneid = "1";
    GameVO::Port = servers.game.Port();
}

bool Client::Connect()
{
    const auto isThere = std::make_shared<bool>(false);
    SocketController::connectGame([isThere](const json::object& event) { *isThere = event.at("state").as_bool(); });
    if (!PassUntil([&] { return *isThere; }))
        return false;
    GameVO::status = GameVO::GameStatus::InGame;
    return true;
}

void Client::Settle()
{
    if (isRemote_)
        return;
    using Clock = std::chrono::steady_clock;
    const Underway& underway = world.Get<Underway>();
    servers.Poll();
    for (const auto begun = Clock::now(); underway.Any(); servers.Poll()) {
        const auto waited = Clock::now() - begun;
        if (servers.KeepsSilent(underway.Count()) && waited > std::chrono::microseconds(500))
            return; // other requests and loads get a little real time in each frame
        if (waited > std::chrono::seconds(120))
            throw std::runtime_error("something has been under way for two minutes of real time");
        std::this_thread::sleep_for(std::chrono::microseconds(50));
        world.Frame(0);
    }
}
