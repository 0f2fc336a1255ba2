#include "platform/ui/list.h"
#include "platform/ui/templates.h"
#include "platform/ui/window.h"
#include "platform/world.h"

#include <fmt/format.h>

#include <chrono>
#include <filesystem>

// Prints the best of many runs, in milliseconds, beside the times of earlier prototypes.

namespace {

double Best(int runs, const std::function<void()>& body)
{
    double best = 1e9;
    for (int i = 0; i < runs; ++i) {
        const auto start = std::chrono::steady_clock::now();
        body();
        best = std::min(best, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    return best;
}

void Print(std::string_view what, double milliseconds, std::string_view before)
{
    fmt::print("{:<58} {:8.4f} ms   before: {}\n", what, milliseconds, before);
}

std::string ManyWidgets()
{
    std::string text = "<View name=\"Many\"><Grid cols=\"5\" gap=\"8\" pad=\"10\">";
    for (int i = 0; i < 29; ++i)
        text += fmt::format("<Row look=\"card\" gap=\"6\"><Image src=\"item/sword\"/><Column w=\"*\"><Label text=\"Player {0}\"/>"
                            "<Label font=\"note\" text=\"Power {0}00\"/></Column><Button text=\"Go {0}\"/></Row>\n",
            i);
    return text + "</Grid></View>";
}

void MeasureMany(World& world, Ui& ui, Window& window)
{
    templates.LoadText("many.xml", ManyWidgets());
    templates.Make("Many", ui)->Destroy(When::Now);
    world.Frame(0.01);
    Print("205 widgets: make", Best(200, [&] { templates.Make("Many", ui); }), "0.3");
    for (size_t i = ui.transform->ChildCount(); i-- > 0;)
        ui.transform->Child(i)->Destroy(When::Now);
    world.Frame(0.01);
    Ref<GameObject> made;
    Print("205 widgets: make, lay out",
        Best(200,
            [&] {
                if (made)
                    made->Destroy(When::Now);
                made = templates.Make("Many", ui);
                ui.LayOut();
            }),
        "0.4");
    Print("205 widgets: make, destroy and a frame",
        Best(200,
            [&] {
                made->Destroy(When::Now);
                made = templates.Make("Many", ui);
                world.Frame(0.01);
            }),
        "not measured");
    Print("205 widgets: draw", Best(100, [&] { window.Draw(); }), "1.4");
    made->Destroy(When::Now);
    world.Frame(0.01);
}

void MeasureIdle(World& world, Ui& ui, Window& window)
{
    const auto main = ui.Open("Main");
    world.Frame(0.01);
    world.Frame(0.01);
    fmt::print("main screen: {} widgets\n", main->FindAll<Widget>().size());
    Print("main screen open: idle frame without drawing", Best(500, [&] { world.Frame(0.01); }), "none (nothing ran)");
    Print("main screen open: draw", Best(100, [&] { window.Draw(); }), "1.4 with its backdrop");
    main->Destroy(When::Now);
    world.Frame(0.01);
}

void MeasureList(World& world, Ui& ui)
{
    const auto login = ui.Open("Login");
    world.Frame(0.01);
    const auto list = login->FindAll<List>().at(0);
    const std::vector<Any> rows(10'000, list->Rows().at(0));
    Print("10,000 rows: given to a list", Best(50, [&] { list->Rows(rows); }), "0.3");
    world.Frame(0.01);
    const double idle = Best(300, [&] { world.Frame(0.01); });
    float offset = 0;
    double sum = 0;
    for (int i = 0; i < 1000; ++i) {
        list->Offset(offset += 20);
        sum += Best(1, [&] { world.Frame(0.01); });
    }
    Print("10,000 rows: a scroll step of 20, over an idle frame", sum / 1000 - idle, "0.003");
    Print("10,000 rows: the whole frame with it", sum / 1000, "none");
    fmt::print("cells: {}\n", list->Kids().size());
}

}

int main()
{
    const std::string content = "src/platform/sample";
    theme::Current().Load(content + "/theme.xml");
    templates.LoadFolder(content);
    World world;
    Ui& ui = *Ui::Make(world);
    Window window(ui, Screen::Plain);
    MeasureMany(world, ui, window);
    MeasureIdle(world, ui, window);
    MeasureList(world, ui);
}
