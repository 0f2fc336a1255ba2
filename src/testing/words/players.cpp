#include "core/globaldata.h"
#include "core/scenes.h"
#include "testing/players.h"
#include "testing/run.h"
#include "tools/pack/build.h"

#include <unistd.h>

// Words that begin a session.

namespace tour {

namespace {

/// Makes the client download its content from packs. They are built once in a run of the program.
void UsePacks(Run& run, const Args&)
{
    struct Packs {
        Packs() { BuildPacks(folder); }
        ~Packs()
        {
            std::error_code ignored;
            std::filesystem::remove_all(folder, ignored);
        }
        const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("packs-{}", getpid());
    };
    static const Packs packs;
    run.packs = packs.folder;
}

/// Ends the client, and starts it again on the same device.
void Restart(Run& run, const Args&)
{
    run.Start();
    OpenStartScene(run.TheClient());
}

/// Loads a scene, which replaces the present ones.
void LoadScene(Run& run, const Args& args)
{
    run.TheClient().world.Get<Scenes>().Load(args[0]);
    run.Settle();
}

const Words words {
    { "player WHO [LEVEL]",
        "who plays: `raised 25` has what an ordinary player of that level has earned, `level 25` nothing but the level, known a full bag; "
        "new has no role yet, for beginner the tutorial runs, and nobody stands before the login",
        [](Run& run, const Args& args) { Enter(run, args[0], int32_t(args.Number(1))); } },
    { "popups", "from the next start on, screens open by themselves and guides point at buttons; for tours that are about them",
        [](Run& run, const Args&) { run.hasPopups = true; } },
    { "packs", "first of all: the client begins with an empty cache and updates itself; all others have the content of the source tree",
        UsePacks },
    { "restart", "the program ends and starts again on the same device", Restart },
    { "language CODE", "for the next player: zh-CN", [](Run&, const Args& args) { GlobalData::I()->ChooseLanguage(args[0]); } },
    { "english", "what follows is about languages: it is left out where the tour is played in another one",
        [](Run& run, const Args&) { run.isOver = !run.settings.language.empty(); } },
    { "scene NAME", "instead of all others", LoadScene },
};

}

}
