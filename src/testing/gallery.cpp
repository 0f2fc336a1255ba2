#include "testing/gallery.h"

#include "assets/loading/loadprogressui.h"
#include "platform/text/library.h"
#include "platform/ui/templates.h"
#include "testing/faults.h"
#include "testing/run.h"

#include <fstream>

namespace {

/// Returns the topmost view. If it lets touches through, such as a notice, the views behind it are returned, too, up to the first one that
/// doesn't.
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

/// Returns whether a file contains a name as a value: in quotes, or as a cell of a table. The template that has this name doesn't count.
bool HoldsName(std::string_view text, const std::string& name)
{
    for (size_t at = text.find(name, 1); at != text.npos; at = text.find(name, at + 1)) {
        const size_t end = at + name.size();
        const char before = text[at - 1], after = end < text.size() ? text[end] : '\n';
        const bool isCell = before == '\t' && (after == '\t' || after == '\r' || after == '\n');
        const bool isQuoted = (before == '"' || before == '\'') && after == before;
        const std::string_view key = text.substr(0, at - 1);
        if (isCell || (isQuoted && !key.ends_with(" name=") && !key.ends_with(" class=")))
            return true;
    }
    return false;
}

/// Returns whether code contains this constant, rather than a longer name that begins with it.
bool HoldsConstant(std::string_view text, const std::string& constant)
{
    for (size_t at = text.find(constant); at != text.npos; at = text.find(constant, at + 1)) {
        const size_t end = at + constant.size();
        if (end == text.size() || (!std::isalnum(static_cast<unsigned char>(text[end])) && text[end] != '_'))
            return true;
    }
    return false;
}

/// Returns the constant for a screen's name, such as UIViewName::MAIL, or an empty text if there is none.
std::string ConstantOf(const std::string& screen)
{
    const std::string constants = text::ReadFile("src/game/uiviewname.h");
    const size_t end = constants.find(fmt::format("[] = \"{}\"", screen));
    if (end == constants.npos)
        return {};
    const size_t from = constants.rfind(' ', end) + 1;
    return "UIViewName::" + constants.substr(from, end - from);
}

/// Returns the code, tables and templates that name each of these screens, and so may open it. Tests are left out.
std::map<std::string, std::vector<std::string>> FindMentions(const std::vector<std::string>& screens)
{
    std::map<std::string, std::vector<std::string>> mentions;
    std::map<std::string, std::string> constants;
    for (const std::string& screen : screens) {
        mentions[screen];
        constants[screen] = ConstantOf(screen);
    }
    for (const auto& entry : std::filesystem::recursive_directory_iterator("src")) {
        const std::string file = entry.path().generic_string(), kind = entry.path().extension().string();
        if ((kind != ".cpp" && kind != ".tsv" && kind != ".xml") || file.find("/tests/") != file.npos)
            continue;
        const std::string text = text::ReadFile(file);
        for (const auto& [screen, constant] : constants)
            if (HoldsName(text, screen) || (!constant.empty() && HoldsConstant(text, constant)))
                mentions[screen].push_back(file);
    }
    for (auto& [screen, files] : mentions)
        std::ranges::sort(files);
    return mentions;
}

}

Gallery::Gallery(std::filesystem::path folder, Tour::Settings settings)
    : folder_(std::move(folder))
    , settings_(std::move(settings))
{
    std::filesystem::create_directories(folder_ / "tours");
    settings_.pictures = folder_ / "tours"; // for pictures that the tours draw themselves
    settings_.said = [this](const std::string& step) { step_ = step; };
    settings_.found = [this](const std::string& fault) { faults_.insert(fault); };
    settings_.looked = [this](tour::Run& run) { Look(run); };
}

/// Takes a picture of each open screen that shows more than in its last picture.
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
    std::vector<std::string> reasons;
    for (const std::string& name : templates.NamesOf<LoadProgressUI>()) {
        if (std::erase(missing, name) > 0)
            reasons.push_back(fmt::format("{} has no picture: it shows only while something takes long to load", name));
    }
    for (const auto& [name, files] : FindMentions(missing)) {
        if (files.empty()) {
            reasons.push_back(fmt::format("{} has no picture: no code, table or template names it", name));
            continue;
        }
        reasons.push_back(fmt::format("no tour reaches the screen {}, which {} names", name, files.front())
            + (files.size() > 1 ? fmt::format(" (and {} more)", files.size() - 1) : ""));
        problems.push_back(reasons.back());
    }
    WriteIndex(reasons);
    return problems;
}

/// Writes the page with all pictures. `reasons` say why other screens have none.
void Gallery::WriteIndex(const std::vector<std::string>& reasons) const
{
    std::ofstream page(folder_ / "index.html");
    page << R"(<!doctype html><meta charset="utf-8"><title>All screens</title>
<style>
body { background: #15202a; color: #e9dcc0; font: 15px sans-serif; margin: 24px }
main { display: grid; grid-template-columns: repeat(auto-fill, minmax(420px, 1fr)); gap: 20px }
figure { margin: 0 } img { width: 100% } small { color: #93a7ab }
</style>
)";
    for (const std::string& reason : reasons)
        page << fmt::format("<p>{}</p>\n", reason);
    for (const std::string& fault : faults_)
        page << fmt::format("<p>{}</p>\n", fault);
    page << "<main>\n";
    for (const auto& [name, entry] : entries_)
        page << fmt::format(
            "<figure><a href=\"{0}.png\"><img src=\"{0}.png\" loading=\"lazy\"></a><figcaption>{0} <small>{1}: {2}</small></figcaption></figure>\n",
            name, entry.tour, entry.step);
    page << "</main>\n";
}
