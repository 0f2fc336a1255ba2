#include "boot/cover/startscene.h"
#include "core/application.h"
#include "core/debug/loadtest.h"
#include "core/display.h"
#include "core/log.h"
#include "platform/audio/mixer.h"
#include "platform/tcp/tcp.h"
#include "platform/ui/templates.h"
#include "sdk/pushmessage.h"
#include "sdk/vessikarsdk.h"
#include "testing/gallery.h"
#include "testing/picture.h"
#include "testing/players.h"
#include "testing/tour.h"
#include "testing/tourwords.h"
#include "ui/framework/views/adaptivescreensetting.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewswitcher.h"

#include <chrono>
#include <fstream>
#include <random>
#include <thread>

#include <sys/resource.h>

namespace {

constexpr auto help = R"(play                             the game in a window, with servers of its own
play --tour FILE                 plays a tour as fast as it can; pictures go here
play --words                     lists the words that tours are written in
play --screen NAME --shot FILE   draws one screen, for looking at it
play --screen all --shot FOLDER  draws every screen that a tour reaches, with an index page
  --language zh-CN               of screens that are drawn
  --watch                        shows a tour in a window; tells how much memory the game took
  --player known|new|nobody      who plays: in a window, who has logged in last; a screen shows "known" otherwise
  --folder FOLDER                where the device and the servers keep what they keep (~/.local/share/lanterntide)
  --fresh                        forgets all that first
  --width 1560 --zoom 1.5        the sheet, which is always 720 high, and the points for one of its own
  --meters                       shows how fast the game runs, and a button that saves a picture
  --tools                        adds the tools of the game's makers: commands, scenes, the talk with the servers
  --tune-cover                   sets how the picture of the cover moves
  --load-test                    floods the servers with logins, after the player's own choice of a server
  --verbose                      more of the log
)";

struct Options {
    std::string tour, screen, shot, player, language;
    std::filesystem::path folder;
    float width = 1280, zoom = 1;
    bool fresh = false, meters = false, tools = false, loadTest = false, tuneCover = false, verbose = false, watch = false, help = false,
         words = false;
};

Options Read(int count, char** words)
{
    Options options;
    const std::map<std::string_view, std::function<void(std::string)>> values {
        { "--tour", [&](std::string value) { options.tour = value; } },
        { "--screen", [&](std::string value) { options.screen = value; } },
        { "--shot", [&](std::string value) { options.shot = value; } },
        { "--player", [&](std::string value) { options.player = value; } },
        { "--language", [&](std::string value) { options.language = value; } },
        { "--folder", [&](std::string value) { options.folder = value; } },
        { "--width", [&](std::string value) { options.width = std::stof(value); } },
        { "--zoom", [&](std::string value) { options.zoom = std::stof(value); } },
    };
    const std::map<std::string_view, bool*> switches { { "--fresh", &options.fresh }, { "--meters", &options.meters },
        { "--tools", &options.tools }, { "--load-test", &options.loadTest }, { "--tune-cover", &options.tuneCover },
        { "--watch", &options.watch }, { "--verbose", &options.verbose }, { "--help", &options.help }, { "--words", &options.words } };
    for (int i = 1; i < count; ++i) {
        if (const auto found = switches.find(words[i]); found != switches.end())
            *found->second = true;
        else if (const auto value = values.find(words[i]); value != values.end() && i + 1 < count)
            value->second(words[++i]);
        else
            throw std::invalid_argument(fmt::format("\"{}\" is no option, or lacks its value\n{}", words[i], help));
    }
    return options;
}

std::filesystem::path UsualFolder()
{
    const char* home = std::getenv("HOME");
    return std::filesystem::path(home ? home : ".") / ".local/share/lanterntide";
}

double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

/// As often as the player's settings ask for, in real time.
void Play(Client& client, Picture& picture)
{
    World& world = client.world;
    world.phases.input.Add([&] {
        picture.window.ReadEvents();
        picture.window.FitSheet(); // an update may bring other rules for the shape
    });
    world.phases.drawing.Add([&] { picture.Draw(); });
    for (double last = Now(); !picture.window.IsClosed() && !Application::isQuitting;) {
        const double now = Now(), frame = 1.0 / std::max(10, world.Get<Display>().targetFrameRate);
        client.servers.Poll();
        world.Frame(now - last);
        last = now;
        std::this_thread::sleep_for(std::chrono::duration<double>(frame - (Now() - now)));
    }
}

/// The same each time: a device takes up its last login only with the server that it knows. Another free one while a
/// second game runs.
uint16_t WorldPort()
{
    constexpr uint16_t usual = 6001;
    try {
        const tcp::Listener isFree(usual, {});
        return usual;
    } catch (const std::runtime_error&) {
        return 0;
    }
}

void OpenWindow(const Options& options)
{
    const std::filesystem::path folder = options.folder.empty() ? UsualFolder() : options.folder;
    if (options.fresh)
        std::filesystem::remove_all(folder);
    Client client({ .servers = { .players = folder / "servers", .world = WorldPort() },
        .folder = folder / "device",
        .packs = "build/content",
        .width = options.width,
        .hasPlainFonts = false });
    client.world.clock.WallNow(static_cast<double>(std::time(nullptr)));
    client.world.random.Seed(std::random_device()()); // or all new players are offered the same name
    Picture picture(*client.ui, Screen::Shown, options.zoom);
    client.world.Get<audio::Mixer>().Open();
    picture.eases = true;
    picture.window.match = AdaptiveScreenSetting::Match;
    picture.window.hidden = [&](bool now) { client.world.Get<Application>().paused(now); };
    picture.window.focused = [&](bool now) { client.world.Get<Application>().focused(now); };
    client.world.Get<Application>().takePicture = [&](const std::filesystem::path& file) { picture.window.Save(file); };
    if (!options.player.empty() && options.player != "nobody")
        tour::KeepLogin(client, options.player);
    StartScene::Open();
    ST::isOpen = options.loadTest;
    if (options.meters)
        for (const char* tool : { "DebugScreen", "ScreenShots" })
            templates.Make(tool, *client.ui);
    if (options.tools)
        templates.Make("TestTools", *client.ui);
    if (options.tuneCover)
        templates.Make("TestPerspective", *client.ui);
    Play(client, picture);
}

/// Every screen that a tour reaches, with an index page.
void DrawGallery(const Options& options)
{
    const std::vector<std::string> problems = Gallery(options.shot, { .width = options.width }).Draw();
    fmt::print("{}\n", (std::filesystem::path(options.shot) / "index.html").string());
    if (!problems.empty())
        throw std::runtime_error(fmt::format("{}", fmt::join(problems, "\n")));
}

/// Over the town, if there is a player; else over whatever the start shows.
void ShowScreen(const Options& options)
{
    const auto steps = std::filesystem::temp_directory_path() / fmt::format("screen-{}.tour", getpid());
    const std::string player = options.player.empty() ? "known" : options.player;
    std::ofstream lines(steps);
    if (!options.language.empty())
        lines << "player nobody\nlanguage " << options.language << "\n";
    lines << "player " << player << "\n" << (player == "nobody" ? "step 6\n" : "");
    lines << (options.screen.empty() || options.screen == "Main" ? "" : "open " + options.screen + "\n") << "step 0.5\nshot \""
          << options.shot << "\"\n";
    lines.close();
    const std::shared_ptr<void> atEnd(nullptr, [&](void*) { std::filesystem::remove(steps); }); // also when it fails
    Tour::Play(steps, { .pictures = ".", .width = options.width });
}

/// The most that stood in the computer's memory at a time.
long Megabytes()
{
    rusage used {};
    getrusage(RUSAGE_SELF, &used);
    return used.ru_maxrss / 1024;
}

void PlayTour(const Options& options)
{
    const double start = Now();
    Tour::Play(options.tour,
        { .pictures = ".",
            .said =
                [](const std::string& step) {
                    fmt::print("{}\n", step);
                    std::fflush(stdout); // also when the next step ends the program
                },
            .isWatched = options.watch });
    fmt::print("played in {:.2f} s, with {} MB\n", Now() - start, Megabytes());
}

void Run(const Options& options)
{
    spdlog::set_level(options.verbose ? spdlog::level::debug : spdlog::level::err);
    if (options.help)
        fmt::print("{}", help);
    else if (options.words)
        fmt::print("{}", tour::Manual());
    else if (!options.tour.empty())
        PlayTour(options);
    else if (options.screen == "all")
        DrawGallery(options);
    else if (!options.shot.empty())
        ShowScreen(options);
    else
        OpenWindow(options);
}

}

int main(int count, char** words)
{
    try {
        Run(Read(count, words));
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
