#include "platform/machinetime.h"
#include "platform/stage/set.h"
#include "platform/ui/templates.h"
#include "platform/ui/window.h"
#include "platform/world.h"

// samples [--screen Main|Fight|Fades|Bag|Login] [--shot FILE.png] [--after 3] [--frames 20] [--width 1560] [--height 960] [--zoom 1.5]
// [--content FOLDER]. Without --shot, the program opens a window to play in. With --shot, it saves a picture, which with --after shows a
// later moment; with --frames it also prints how long drawing a frame takes.

namespace {

struct Options {
    std::string screen = "Main", shot, content = "src/platform/sample";
    float width = 1280, height = 720, zoom = 1;
    int frames = 0;
    double after = 0;
};

Options Read(int count, char** words)
{
    Options options;
    for (int i = 1; i + 1 < count; i += 2) {
        const std::string_view name = words[i];
        if (name == "--screen")
            options.screen = words[i + 1];
        else if (name == "--shot")
            options.shot = words[i + 1];
        else if (name == "--content")
            options.content = words[i + 1];
        else if (name == "--frames")
            options.frames = std::stoi(words[i + 1]);
        else if (name == "--after")
            options.after = std::stod(words[i + 1]);
        else if (name == "--height")
            options.height = std::stof(words[i + 1]);
        else if (name == "--zoom")
            options.zoom = std::stof(words[i + 1]);
        else if (name == "--width")
            options.width = std::stof(words[i + 1]);
        else
            throw std::invalid_argument(fmt::format("unknown option {}", name));
    }
    return options;
}

void Play(World& world, Window& window)
{
    world.phases.input.Add([&] { window.ReadEvents(); });
    world.phases.drawing.Add([&] { window.Draw(); });
    for (double last = MachineTime(); !window.IsClosed();) {
        const double now = MachineTime();
        world.Frame(now - last);
        last = now;
    }
}

void Measure(World& world, Window& window, int frames)
{
    const double start = MachineTime();
    for (int i = 0; i < frames; ++i) {
        world.Frame(0.016);
        window.Draw();
        window.Wait();
    }
    fmt::print("{:.1f} ms a frame\n", (MachineTime() - start) / frames * 1000);
}

void Run(const Options& options)
{
    theme::Current().Load(options.content + "/theme.xml");
    templates.LoadFolder(options.content);
    text::ReadFolder(options.content);
    World world;
    Ui& ui = *Ui::Make(world, options.width);
    ui.h = options.height;
    Window window(ui, options.shot.empty() ? Screen::Shown : Screen::Hidden, options.zoom);
    stage::Stage stage(window.Handle(), {});
    const std::map<std::string, std::string> scenes { { "Main", "Town" }, { "Fight", "WolfFight" }, { "Fades", "CrossFades" } };
    if (const auto scene = scenes.find(options.screen); scene != scenes.end()) {
        const auto set = templates.Make(scene->second, world)->Find<stage::Set>();
        window.drawWorld = [&stage, set] { set->Draw(stage); };
    }
    if (options.screen == "Main")
        ui.Open("NameTags");
    ui.Open(options.screen);
    if (options.shot.empty())
        return Play(world, window);
    for (double left = options.after; left > 0; left -= 0.02)
        world.Frame(0.02);
    world.Frame(0.02);
    window.Draw(); // the names use positions of the last drawn frame
    world.Frame(0.02);
    window.Save(options.shot);
    if (options.frames > 0)
        Measure(world, window, options.frames);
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
