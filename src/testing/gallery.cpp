#include "testing/gallery.h"

#include "platform/ui/templates.h"
#include "testing/run.h"

#include <fstream>

namespace {

/// The view on top, which nothing hides.
Ref<View> TopView(Ui& ui)
{
    const auto views = ui.object->FindAll<View>();
    for (auto view = views.rbegin(); view != views.rend(); ++view)
        if (templates.Has((*view)->object->name) && (*view)->alpha > 0)
            return *view;
    return nullptr;
}

int32_t CountThings(View& view)
{
    int32_t things = 0;
    for (const Ref<Label>& label : view.object->FindAll<Label>())
        things += !label->text.empty();
    for (const Ref<Image>& image : view.object->FindAll<Image>())
        things += !image->src.empty();
    return things;
}

}

Gallery::Gallery(std::filesystem::path folder, Tour::Settings settings)
    : folder_(std::move(folder))
    , settings_(std::move(settings))
{
    std::filesystem::create_directories(folder_ / "tours");
    settings_.pictures = folder_ / "tours"; // what they draw themselves
    settings_.said = [this](const std::string& step) { step_ = step; };
    settings_.looked = [this](tour::Run& run) { Look(run); };
}

void Gallery::Look(tour::Run& run)
{
    const Ref<View> view = TopView(run.TheUi());
    if (!view)
        return;
    Entry& entry = entries_[view->object->name];
    const int32_t things = CountThings(*view);
    if (things <= entry.things)
        return;
    entry = { tour_, step_, things };
    run.Shoot(folder_ / (view->object->name + ".png"));
}

std::vector<std::string> Gallery::Draw()
{
    std::vector<std::string> problems;
    for (const std::filesystem::path& tour : Tour::All()) {
        tour_ = tour.string();
        try {
            Tour::Play(tour, settings_);
        } catch (const std::exception& error) {
            problems.emplace_back(error.what());
        }
    }
    std::vector<std::string> missing;
    for (const std::string& name : templates.NamesOf<View>())
        if (!entries_.contains(name))
            missing.push_back(name);
    WriteIndex(missing);
    for (const std::string& name : missing)
        problems.push_back(fmt::format("no tour reaches the screen {}", name));
    return problems;
}

void Gallery::WriteIndex(const std::vector<std::string>& missing) const
{
    std::ofstream page(folder_ / "index.html");
    page << R"(<!doctype html><meta charset="utf-8"><title>All screens</title>
<style>
body { background: #15202a; color: #e9dcc0; font: 15px sans-serif; margin: 24px }
main { display: grid; grid-template-columns: repeat(auto-fill, minmax(420px, 1fr)); gap: 20px }
figure { margin: 0 } img { width: 100% } small { color: #93a7ab }
</style>
)";
    if (!missing.empty())
        page << fmt::format("<p>No tour reaches: {}</p>\n", fmt::join(missing, ", "));
    page << "<main>\n";
    for (const auto& [name, entry] : entries_)
        page << fmt::format(
            "<figure><a href=\"{0}.png\"><img src=\"{0}.png\" loading=\"lazy\"></a><figcaption>{0} <small>{1}: {2}</small></figcaption></figure>\n",
            name, entry.tour, entry.step);
    page << "</main>\n";
}
