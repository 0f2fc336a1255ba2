#include "boot/program/battleprogram.h"
#include "boot/program/firstvisit.h"
#include "boot/program/gamefolder.h"
#include "boot/program/gamelog.h"
#include "boot/program/program.h"
#include "boot/program/serversettings.h"
#include "core/log.h"
#include "platform/commandline.h"
#include "platform/guard.h"
#include "platform/regex/regex.h"
#include "platform/values/utf8.h"

#include <boost/algorithm/string/replace.hpp>
#include <fmt/format.h>
#include <unistd.h>

#include <SDL_messagebox.h>

// The game for players. Its servers run elsewhere; the program `play` (see tools/play) also starts servers of its own.

namespace {

constexpr auto help = R"(client                 the game in a window
  --config FILE        the servers to play on (see docs/hosting.md); without it, those of client.json beside this program, or of this build
  --folder FOLDER      where settings, passwords and downloads are kept (~/.local/share/lanterntide, or a folder in there for the servers
                       of a file)
  --fresh              forgets all that first
  --width 1560         width of a screen that is 720 high
  --zoom 1.5           points of the screen for one of the sheet
  --meters             shows how fast the game runs, and a button that saves a picture
  --tools              adds the tools of the game's makers: commands, scenes, the talk with the servers
  --tune-cover         sets how the picture of the cover moves
  --verbose            more of the log
  --version            the version, with a number that is the same for all who can fight together
)";

/// Reads the options and plays in a window.
void Run(const CommandLine::Words& words)
{
    WindowSettings settings;
    bool isFresh = false, wantsHelp = false, wantsVersion = false;
    CommandLine line;
    line.Path("--config", settings.servers).Path("--folder", settings.folder).Switch("--fresh", isFresh);
    line.Switch("--help", wantsHelp).Switch("--version", wantsVersion);
    settings.ReadFrom(line);
    line.Read(words);
    if (wantsHelp) {
        fmt::print("{}", help);
        return;
    }
    if (wantsVersion) {
        fmt::print("{}\n", GameLog::Version());
        return;
    }
    const auto beside = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "client.json";
    if (settings.servers.empty() && std::filesystem::exists(beside))
        settings.servers = beside;
    spdlog::set_level(settings.isVerbose ? spdlog::level::debug : spdlog::level::err);
    if (settings.folder.empty() && !settings.servers.empty()) {
        const std::string servers = NameOfServers(settings.servers);
        settings.folder = gamefolder::Elsewhere(servers);
        Guard(nullptr, "what this device has", [&] { FollowServers(settings.folder, MarkOfServers(settings.servers)); });
        if (!isFresh)
            // if this fails, the game begins with default settings
            Guard(nullptr, "what this device has", [&] { BeginFirstVisit(settings.folder, servers); });
    }
    if (settings.folder.empty())
        settings.folder = gamefolder::Usual();
    if (isFresh)
        gamefolder::Forget(settings.folder, "device");
    const gamefolder::Device device(settings.folder);
    settings.folder = device.path;
    PlayInWindow(settings);
}

/// Breaks a text into lines, which message boxes don't do: one or more for each language.
std::string InLines(const std::string& text)
{
    static const regex::Pattern line("(.{50,70}) (?=.{10})"); // no line has just one word
    return line.Replace(boost::replace_all_copy(text, " / ", "\n"), [](const auto& found) { return fmt::format("{}\n", found.groups[0]); });
}

}

int main(int count, char** words)
{
    try {
        if (battleserver::IsWanted()) // a server program has started this process as a battle server
            battleserver::Run();
        else
            Run({ words + 1, words + count });
    } catch (const std::exception& error) {
        // the message can contain text from a file of unknown origin, so control characters are removed
        const std::string text = values::Harmless(error.what());
        fmt::print(stderr, "{}\n", text);
        if (!isatty(STDERR_FILENO) && !battleserver::IsWanted()) // started from the desktop, so there is no terminal to read it in
            SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "The game can't go on", InLines(text).c_str(), nullptr);
        return 1;
    }
}
