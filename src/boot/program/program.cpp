#include "boot/program/program.h"

#include "assets/packs/assetbundle.h"
#include "assets/packs/builtin.h"
#include "assets/packs/programfiles.h"
#include "boot/cover/startscene.h"
#include "boot/program/gamefolder.h"
#include "boot/program/gamelog.h"
#include "core/application.h"
#include "core/display.h"
#include "core/globaldata.h"
#include "core/languagecoverdata.h"
#include "core/scenes.h"
#include "core/theworld.h"
#include "net/socketserver.h"
#include "sdk/sdk.h"
#include "boot/program/picture.h"
#include "platform/audio/mixer.h"
#include "platform/commandline.h"
#include "platform/store/folder.h"
#include "platform/ui/templates.h"
#include "platform/ui/theme.h"
#include "boot/program/serversettings.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/views/adaptivescreensetting.h"
#include "ui/framework/views/uicontroller.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdlib>
#include <fstream>
#include <random>
#include <thread>

#include <unistd.h>

namespace {

/// Returns the time in seconds. The clock also advances while the device sleeps, because the countdowns of the game must do so.
double Now()
{
#if defined(__linux__)
    timespec now {};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
#else
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
#endif
}

/// Ends the game if it uses far more memory than it can need. Data from a server could make it allocate any amount, and then the whole
/// computer would become unusable.
void WatchMemory(const std::stop_token& stop)
{
    constexpr int64_t gigabyte = 1 << 30;
    const int64_t page = sysconf(_SC_PAGESIZE);
    const int64_t most = std::clamp(page * sysconf(_SC_PHYS_PAGES) / 4 * 3, gigabyte, 3 * gigabyte);
    while (!stop.stop_requested()) {
        int64_t pages = 0, inMemory = 0;
        std::ifstream("/proc/self/statm") >> pages >> inMemory;
        if (inMemory * page > most) {
            std::fputs("The game ends, as it has taken too much memory.\n", stderr);
            GameLog::Crash("it has taken too much memory");
            _exit(1);
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
}

/// Offers the music that came with the program. It is heard during the first update, and on servers that have none. A server's own
/// recordings take its place.
void OfferMusic(const std::filesystem::path& pack)
{
    std::error_code none;
    if (std::filesystem::is_regular_file(pack, none))
        Guard(nullptr, "the program's own music", [&pack] { AssetBundle("music", PackFile::Open(pack)); });
}

/// Uses the language of the operating system, if the game supports it, until the player chooses one.
void SpeakAsTheComputer()
{
    for (const char* name : { "LC_ALL", "LC_MESSAGES", "LANG" }) {
        const char* language = std::getenv(name);
        if (!language || !*language)
            continue;
        const std::string_view spoken = language;
        const bool isTraditional = std::ranges::any_of(
            std::array { "zh_TW", "zh_HK", "zh_MO", "zh_Hant" }, [&](const char* place) { return spoken.starts_with(place); });
        if (spoken.starts_with("zh"))
            GlobalData::Configure({ { "DefalutLanguage", isTraditional ? "zh_TW" : "zh_CN" } });
        return; // the first variable that is set decides
    }
}

/// Sets the game's name for the desktop, which otherwise shows the program's file name in its dock and sound mixer. Must be called before
/// the window is opened.
void TellDesktopTheName()
{
    for (const char* name : { "SDL_VIDEO_X11_WMCLASS", "SDL_VIDEO_WAYLAND_WMCLASS", "SDL_APP_NAME" })
        setenv(name, GlobalData::I()->productName.c_str(), 0);
}

/// Connects the window with the game: its events, its frames, and the functions that save a picture of it.
void Connect(World& world, Picture& picture)
{
    Application& application = world.Get<Application>();
    picture.eases = true;
    picture.window.Present(GlobalData::I()->productName, "lantern");
    picture.window.match = AdaptiveScreenSetting::Match;
    picture.window.margin = AdaptiveScreenSetting::Margin;
    picture.window.hidden = [&](bool isHidden) { application.paused(isHidden); };
    picture.window.focused = [&](bool hasFocus) { application.Focus(hasFocus); };
    application.takePicture = [&](const std::filesystem::path& file) { picture.window.Save(file); };
    application.takePart = [&](const std::filesystem::path& file, const layout::Rect& part) { picture.window.Save(file, part); };
    world.phases.input.Add([&] {
        picture.window.ReadEvents();
        picture.window.FitSheet(); // an update of the assets can change the rules for the window's proportions
    });
    world.phases.drawing.Add([&] {
        if (picture.window.IsSeen())
            picture.Draw();
    });
}

/// Opens the developer tools that the command line asks for.
void OpenTools(const WindowSettings& settings, Ui& ui)
{
    std::vector<const char*> tools;
    if (settings.hasMeters)
        tools = { "DebugScreen", "ScreenShots" };
    if (settings.hasTools)
        tools.push_back("TestTools");
    if (settings.isTuningCover)
        tools.push_back("TestPerspective");
    for (const char* tool : tools)
        templates.Make(tool, ui);
}

/// Runs the main loop with the frame rate from the player's settings.
void Run(World& world, const Picture& picture)
{
    for (double last = Now(); !picture.window.IsClosed() && !Application::isQuitting;) {
        const double now = Now(), frame = 1.0 / std::max(10, world.Get<Display>().targetFrameRate);
        world.Frame(now - last);
        last = now;
        std::this_thread::sleep_for(std::chrono::duration<double>(frame - (Now() - now)));
    }
}

}

Ref<Ui> BeginGame(World& world, float width)
{
    const Ref<Ui> ui = UIController::Make(world, width);
    KeepOnLoad(*ui->object);
    MakeManagers();
    world.Frame(0.01); // calls OnStart of all these components
    return ui;
}

void WindowSettings::ReadFrom(CommandLine& line)
{
    line.Number("--width", width, 640, 4096).Number("--zoom", zoom, 0.25, 8);
    line.Switch("--meters", hasMeters).Switch("--tools", hasTools).Switch("--tune-cover", isTuningCover);
    line.Switch("--verbose", isVerbose);
}

void PlayInWindow(const WindowSettings& settings)
try {
    const GameLog log(settings.folder);
    const std::jthread memory(WatchMemory);
    // declared first, so that it is destroyed after the world, whose objects need it in their destructors
    std::optional<RunningWorld> running;
    World world;
    running.emplace(world);
    world.clock.WallNow(static_cast<double>(std::time(nullptr)));
    world.random.Seed(std::random_device()()); // otherwise all new players would be offered the same name
    world.Get<store::Folder>().Use(settings.folder, gamefolder::OfFirstWindow(settings.folder));
    for (const auto& other : gamefolder::OfOtherWindows(settings.folder))
        Guard(nullptr, "the accounts of another window", [&] { SDK::shareHistory(other); });
    auto& fonts = theme::Current().fontFolders;
    fonts.insert(fonts.begin(), world.Get<ProgramFiles>().folder / "fonts"); // the game's own fonts have priority over those of the system
    BuiltInPack();
    OfferMusic(world.Get<ProgramFiles>().Beside("music"));
    if (!settings.servers.empty())
        UseServers(settings.servers);
    else if (GlobalData::I()->requestEnterURL == GlobalData().requestEnterURL) // this build has no servers of its own
        throw std::runtime_error(
            "The file client.json is missing. Ask the host of your world for it, and put it beside this program, under "
            "exactly this name. / 缺少文件client.json。请向服主索取，放在本程序旁边，文件名不能改动。");
    SpeakAsTheComputer();
    TellDesktopTheName();
    const Ref<Ui> ui = BeginGame(world, settings.width);
    Picture picture(*ui, Screen::Shown, settings.zoom);
    Connect(world, picture);
    world.Get<audio::Mixer>().Open();
    StartScene::Open();
    OpenTools(settings, *ui);
    if (!log.crashed.empty())
        TipPort::ViewDialogTop(LanguageCoverData::GetCover(206, { log.crashed.string() })); // "The game crashed last time. If…"
    Run(world, picture);
    world.Get<Application>().closing();
    SocketServer::UnInit();
} catch (const std::exception& error) {
    GameLog::End(error.what());
    throw;
}
