#include "boot/program/gamefolder.h"
#include "boot/program/program.h"
#include "core/log.h"
#include "servers/process.h"
#include "tools/play/localgame.h"
#include "platform/commandline.h"
#include "platform/machinetime.h"
#include "platform/ui/window.h"
#include "platform/values/lists.h"
#include "testing/gallery.h"
#include "testing/tour.h"
#include "testing/tourwords.h"

#include <cmath>
#include <fstream>

#include <sys/resource.h>
#include <unistd.h>

// Starts the game with servers on this machine, and contains tools for its developers: tours and pictures.

namespace {

constexpr auto help = R"(play                             the game in a window, with servers of its own; a second one joins the same world
play --config FILE               the game in a window, on the servers that a file names (see docs/hosting.md)
play --tour FILE                 plays a tour as fast as it can; its pictures go here, or into the folder of --shot
play --tour all                  plays all tours of the source tree
  --everywhere                   each tour in Chinese, at 4:3 and at 19.5:9, too
play --words                     lists the words that tours are written in
play --screen NAME --shot FILE   draws one screen, for looking at it
play --screen all --shot FOLDER  draws every screen that a tour reaches, with an index page
  --language zh-CN               of tours, and of screens that are drawn
  --folder FOLDER                plays a tour in real time, on servers that others can join
  --watch                        shows a tour in a window; tells how much memory the game took
  --player beginner              who plays: known, new, beginner or nobody; else who has logged in last, and in pictures "known"
  --folder FOLDER                where the device and the servers keep what they keep (~/.local/share/lanterntide)
  --fresh                        forgets all that first
  --password NAME                gives an account a new password, or makes it, for the host of the world; opens no window
  --at 20:05                     what the servers' clock shows when they start; or "2026-12-28 20:05"
  --width 1560 --zoom 1.5        the width of a screen that is 720 high, and the points for one of its own
  --meters                       shows how fast the game runs, and a button that saves a picture
  --tools                        adds the tools of the game's makers: commands, scenes, the talk with the servers
  --tune-cover                   sets how the picture of the cover moves
  --verbose                      more of the log
)";

const std::vector<std::string> languages { "en", "zh-CN", "zh-TW", "ko", "ja", "vi" };

/// What the options of the command line ask for.
struct Wish {
    std::filesystem::path tour, shot, folder = gamefolder::Usual(), world;
    std::string screen, player, language, time, renewed;
    float width = 1280;
    bool isWatched = false, isVerbose = false, isEverywhere = false;
};

/// Returns the largest amount of memory that this process has used so far, in megabytes.
long Megabytes()
{
    rusage used {};
    getrusage(RUSAGE_SELF, &used);
    return used.ru_maxrss / 1024;
}

/// Returns the size of the user interface for a screen of that width and 720 points high. On a narrow screen it becomes higher, as in a
/// window.
glm::vec2 SheetOf(float width)
{
    return width < Sheet::Width ? glm::vec2(Sheet::Width, std::round(Sheet::Width * Sheet::Height / width))
                                : glm::vec2(width, Sheet::Height);
}

/// Draws one screen over the town, or for the player "nobody" over the start scene.
void ShowScreen(const Wish& wish, const std::filesystem::path& pictures)
{
    const auto steps = std::filesystem::temp_directory_path() / fmt::format("screen-{}.tour", getpid());
    const std::string player = wish.player.empty() ? "known" : wish.player;
    std::ofstream lines(steps);
    lines << "player " << player << "\n" << (player == "nobody" ? "step 6\n" : "");
    lines << (wish.screen.empty() || wish.screen == "Main" ? "" : "open " + wish.screen + "\n") << "step 0.5\nshot " << wish.shot << "\n";
    lines.close();
    const std::shared_ptr<void> atEnd(nullptr, [&](void*) { std::filesystem::remove(steps); }); // also removed after an exception
    Tour::Play(steps, { .pictures = pictures, .sheet = SheetOf(wish.width), .language = wish.language });
}

/// Draws every screen that a tour reaches, and writes an index page.
void DrawGallery(const Wish& wish)
{
    const std::vector<std::string> problems = Gallery(wish.shot, { .sheet = SheetOf(wish.width), .language = wish.language }).Draw();
    fmt::print("{}\n", (wish.shot / "index.html").string());
    if (!problems.empty())
        throw std::runtime_error(values::Join(problems, "\n"));
}

/// Another shape of the screen or language in which all tours are played.
struct Variant {
    const char* name;
    glm::vec2 sheet;
    const char* language;
};
constexpr Variant variants[] { { "in Chinese", { 1280, 720 }, "zh-CN" }, { "at 4:3", { 1280, 960 }, "" },
    { "at 19.5:9", { 1560, 720 }, "" } };

/// Plays a tour, and prints how long that took.
void PlayTour(const std::filesystem::path& tour, const Tour::Settings& settings)
{
    const double start = MachineTime();
    Tour::Play(tour, settings);
    fmt::print("played in {:.2f} s, with {} MB\n", MachineTime() - start, Megabytes());
}

/// Plays one tour or all of them. After a failure it continues with the next one; at the end it throws an exception with all errors.
void PlayTours(const Wish& wish, const std::filesystem::path& pictures, const std::filesystem::path& servers)
{
    const auto say = [](const std::string& step) {
        fmt::print("{}\n", step);
        std::fflush(stdout); // so that the step is visible even if it crashes the program
    };
    const Tour::Settings usual { .pictures = pictures,
        .said = say,
        .sheet = SheetOf(wish.width),
        .servers = servers,
        .language = wish.language,
        .isWatched = wish.isWatched };
    std::string errors;
    for (const std::filesystem::path& tour : wish.tour.filename() == "all" ? Tour::All() : std::vector { wish.tour }) {
        const auto play = [&](const std::string& how, const Tour::Settings& settings) {
            try {
                fmt::print("{}{}\n", how.empty() ? "" : "# ", how);
                PlayTour(tour, settings);
            } catch (const std::exception& error) {
                errors += fmt::format("{}{}{}\n", how, how.empty() ? "" : ": ", error.what());
            }
        };
        play("", usual);
        for (const Variant& variant : variants)
            if (wish.isEverywhere)
                play(variant.name, { .said = say, .sheet = variant.sheet, .language = variant.language });
    }
    if (!errors.empty())
        throw std::runtime_error(errors);
}

/// Plays tours or draws pictures. Tours use the content of the source tree, but build/release/play uses its own.
int Draw(Wish& wish, const CommandLine::Words& words)
{
    CommandLine line;
    line.Text("--screen", wish.screen).Choice("--player", wish.player, { "known", "new", "beginner", "nobody" });
    line.Choice("--language", wish.language, languages).Number("--width", wish.width, 640, 4096);
    line.Path("--folder", wish.world)
        .Text("--at", wish.time)
        .Switch("--watch", wish.isWatched)
        .Switch("--everywhere", wish.isEverywhere)
        .Switch("--verbose", wish.isVerbose);
    line.Read(words);
    spdlog::set_level(wish.isVerbose ? spdlog::level::debug : spdlog::level::err);
    const auto pictures = wish.tour.empty() || wish.shot.empty() ? std::filesystem::current_path() : wish.shot;
    std::filesystem::create_directories(pictures);
    std::optional<server::Stay> stay;
    if (!wish.world.empty())
        LocalGame { wish.world, "", wish.time }.Join(stay);
    std::filesystem::current_path(std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path().parent_path());
    if (!wish.tour.empty())
        PlayTours(wish, pictures, stay ? stay->Configuration() : std::filesystem::path());
    else if (wish.screen == "all")
        DrawGallery(wish);
    else
        ShowScreen(wish, pictures);
    return 0;
}

/// Plays in a window, or only sets a new password if that was asked for.
void OpenWindow(Wish& wish, const CommandLine::Words& words)
{
    bool isFresh = false;
    CommandLine line;
    line.Choice("--player", wish.player, { "known", "known2", "known3", "known4", "known5", "known6", "new", "beginner", "nobody" });
    line.Path("--folder", wish.folder).Switch("--fresh", isFresh).Text("--at", wish.time).Text("--password", wish.renewed);
    const CommandLine::Words forClient = line.ReadKnown(words);
    WindowSettings checked; // the options are checked before the servers start
    CommandLine window;
    checked.ReadFrom(window);
    window.Read(forClient);
    spdlog::set_level(spdlog::level::err);
    if (wish.renewed.empty() && !Window::HasDisplay())
        throw std::runtime_error(
            "There is no display to open a window on. --tour FILE plays a tour without one, and --screen NAME --shot FILE "
            "draws a screen.");
    if (isFresh && !server::HaveEnded(wish.folder))
        throw std::runtime_error("Another window still plays in this folder. Close it first.");
    for (const char* part : { "device", "servers" })
        if (isFresh)
            gamefolder::Forget(wish.folder, part);
    const LocalGame game { wish.folder, wish.player, wish.time };
    if (wish.renewed.empty())
        return game.Play(forClient);
    std::optional<server::Stay> stay;
    game.Join(stay);
    fmt::print("The password of {} is {} now.\n", wish.renewed, stay->NewPassword(wish.renewed));
}

/// Reads the options, and does what they ask for. Returns the program's exit code.
int Run(const CommandLine::Words& words)
{
    Wish wish;
    std::filesystem::path servers;
    bool wantsHelp = false, wantsWords = false;
    CommandLine kinds;
    kinds.Path("--tour", wish.tour)
        .Path("--shot", wish.shot)
        .Path("--config", servers)
        .Switch("--help", wantsHelp)
        .Switch("--words", wantsWords);
    const CommandLine::Words others = kinds.ReadKnown(words);
    if (wantsHelp)
        fmt::print("{}", help);
    else if (wantsWords)
        fmt::print("{}", tour::Manual());
    else if (!servers.empty())
        BecomeClient(words);
    else if (!wish.tour.empty() || !wish.shot.empty())
        return Draw(wish, others);
    else
        OpenWindow(wish, others);
    return 0;
}

}

int main(int count, char** words)
{
    try {
        return Run({ words + 1, words + count });
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
