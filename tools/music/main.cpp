#include "tools/music/orchestra.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <span>
#include <sstream>

/// Renders the tunes of tunes.abc, or only those that are named: `music BANK FOLDER [NAME...]`. BANK is a file of instruments in the
/// General MIDI order, and FOLDER receives the recordings: tunes in `music`, and short ones that tell something in `signals`.
int main(int count, char** words)
{
    const std::vector<std::string> arguments(words + 1, words + count);
    if (arguments.size() < 2) {
        std::puts("music BANK FOLDER [NAME...] renders the tunes of tools/music/tunes.abc");
        return 1;
    }
    try {
        std::stringstream text;
        text << std::ifstream("tools/music/tunes.abc").rdbuf();
        for (const music::Tune& tune : music::ReadTunes(text.str())) {
            if (arguments.size() > 2 && std::ranges::count(std::span(arguments).subspan(2), tune.name) == 0)
                continue;
            music::Orchestra orchestra(arguments[0]); // a new one, since a tune would sound a little different after others
            const std::string file = orchestra.Play(tune), folder = arguments[1] + (tune.isSignal ? "/signals/" : "/music/");
            std::filesystem::create_directories(folder);
            if (!(std::ofstream(folder + tune.name + ".ogg", std::ios::binary) << file).flush())
                throw std::runtime_error("can't write to " + arguments[1]);
            std::printf("%s: %zu kB\n", tune.name.c_str(), file.size() / 1000);
        }
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
