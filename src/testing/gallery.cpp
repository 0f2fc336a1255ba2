#include "testing/gallery.h"

#include "platform/ui/templates.h"
#include "testing/faults.h"
#include "testing/run.h"

#include <fstream>

namespace {

/// The view on top, which nothing hides. One that lets touches through, such as a line that floats by, leaves others in sight.
std::vector<Ref<View>> TopViews(Ui& ui)
{
    std::vector<Ref<View>> top;
    const auto views = ui.object->FindAll<View>();
    for (auto view = views.rbegin(); view != views.rend(); ++view) {
        if (TemplateOf(*(*view)->object).empty() || (*view)->alpha == 0)
            continue;
        top.push_back(*view);
        if ((*view)->touch != Touchable::Through)
            break;
    }
    return top;
}

}

Gallery::Gallery(std::filesystem::path folder, Tour::Settings settings)
    : folder_(std::move(folder))
    , settings_(std::move(settings))
{
    std::filesystem::create_directories(folder_ / "tours");
    settings_.pictures = folder_ / "tours"; // what they draw themselves
    settings_.said = [this](const std::string& step) { step_ = step; };
    settings_.found = [this](const std::string& fault) { faults_.insert(fault); };
    settings_.looked = [this](tour::Run& run) { Look(run); };
}

void Gallery::Look(tour::Run& run)
{
    for (const Ref<View>& view : TopViews(run.TheUi())) {
        const std::string name = TemplateOf(*view->object);
        Entry& entry = entries_[name];
        const int32_t things = CountSeen(run.TheUi(), *view);
        if (things <= entry.things)
            continue;
        entry = { tour_, step_, things };
        run.Shoot(folder_ / (name + ".png"));
    }
}

std::vector<std::string> Gallery::Draw()
{
    faults_.clear();
    std::vector<std::string> problems;
    for (const std::filesystem::path& tour : Tour::All()) {
        tour_ = tour.string();
        try {
            Tour::Play(tour, settings_);
        } catch (const std::exception& error) {
            problems.emplace_back(error.what());
        }
    }
    problems.insert(problems.end(), faults_.begin(), faults_.end());
    std::vector<std::string> missing;
    for (const std::string& name : templates.NamesOf<View>())
        if (!entries_.contains(name) || entries_.at(name).things == 0)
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
    for (const std::string& fault : faults_)
        page << fmt::format("<p>{}</p>\n", fault);
    page << "<main>\n";
    for (const auto& [name, entry] : entries_)
        page << fmt::format(
            "<figure><a href=\"{0}.png\"><img src=\"{0}.png\" loading=\"lazy\"></a><figcaption>{0} <small>{1}: {2}</small></figcaption></figure>\n",
            name, entry.tour, entry.step);
    page << "</main>\n";
}
