#include "tools/pack/viewnames.h"

#include "data/base/build.h"
#include "platform/store/folder.h"
#include "platform/text/sheet.h"
#include "platform/ui/templates.h"
#include "ui/common/missions/missionjumps.h"
#include "ui/framework/main/openingrules.h"
#include "ui/framework/views/uiview.h"

#include <fmt/format.h>

#include <map>

namespace {

/// Names that occur in a column of a table, or as argument of a handler, and the place where each occurs first.
using Names = std::map<std::string, std::string, std::less<>>;
using Groups = std::map<std::string, Names, std::less<>>;

bool IsLetter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

/// Returns whether the text is a word without blanks that doesn't begin with a digit.
bool IsName(std::string_view text)
{
    return text.size() > 1 && !std::isdigit(static_cast<unsigned char>(text[0])) && std::ranges::all_of(text, IsLetter) && text != "none";
}

class Views {
public:
    /// Returns whether there is a screen with this name. Missions use special names for some screens.
    bool Has(const std::string& name) const
    {
        const std::string view = MissionJumps::ViewOf(name);
        return view.empty() || HasOpeningRule(view) || std::ranges::find(names_, view) != names_.end();
    }

private:
    const std::vector<std::string> names_ = templates.NamesOf<UIView>();
};

/// Collects all names in the cells of tables, grouped by column.
void ReadTables(Groups& groups)
{
    for (const auto& folder : tables::ContentFolders("src"))
        for (const auto& file : std::filesystem::directory_iterator(folder)) {
            if (file.path().extension() != ".tsv")
                continue;
            const text::Sheet sheet = text::Sheet::Read(file.path());
            for (const text::Sheet::Row& row : sheet.rows)
                for (size_t i = 0; i < row.cells.size(); ++i)
                    if (IsName(row.cells[i]))
                        groups[fmt::format("{}.{}", file.path().stem().string(), sheet.columns[i])].emplace(
                            row.cells[i], fmt::format("{}:{}", file.path().string(), row.line));
        }
}

/// Reads names such as those in `click="OnClickOpenUI('Bag')"` and `view="Bag"`.
void ReadTemplate(Groups& groups, const std::filesystem::path& file)
{
    std::istringstream lines(store::ReadAll(file));
    std::string line;
    for (int32_t number = 1; std::getline(lines, line); ++number)
        for (const auto& [opening, closing] : { std::pair("('", '\''), std::pair("=\"", '"') })
            for (size_t at = line.find(opening); at != line.npos; at = line.find(opening, at + 1)) {
                const std::string name = line.substr(at + 2, line.find(closing, at + 2) - at - 2);
                const size_t before = std::find_if_not(line.rend() - ptrdiff_t(at), line.rend(), IsLetter).base() - line.begin();
                if (IsName(name))
                    groups[line.substr(before, at - before)].emplace(name, fmt::format("{}:{}", file.string(), number));
            }
}

}

std::vector<std::string> WrongViewNames()
{
    Groups groups;
    ReadTables(groups);
    for (const auto& file : std::filesystem::recursive_directory_iterator("src"))
        if (file.path().extension() == ".xml")
            ReadTemplate(groups, file.path());
    const Views views;
    std::vector<std::string> mistakes;
    for (const auto& [group, names] : groups) {
        const auto known = std::ranges::count_if(names, [&](const auto& name) { return views.Has(name.first); });
        for (const auto& [name, place] : names)
            if (2 * known > std::ssize(names) && !views.Has(name))
                mistakes.push_back(fmt::format("{}: there is no screen '{}' for {}", place, name, group));
    }
    return mistakes;
}
