/*
 * Turns an award text into the rows of the prize list and fills the cells that show them.
 * `UpdateUI()` parses the text, groups the prizes by quality and makes two rows for each group, a
 * title and then its prizes. The list asks `cellFor` for each row's template, and a row without
 * prizes counts as a title. `TurnDiscListCell` then passes its prizes on to child cells, which it
 * reuses.
 */
#include "features/activities/screens/games/turndisclist.h"

#include "data/texts/language.h"
#include "data/texts/number2string.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/framework/cells/commoncell.h"

#include <map>
#include <set>

DESCRIBE(TurnDisc::TurnDiscListCellChild, cell, txt_name)
DESCRIBE(TurnDisc::TurnDiscListCell, txt_title, cont)
DESCRIBE(TurnDiscList, tableView)

using M::Language;

namespace TurnDisc {

void TurnDiscListCellChild::Show(const Any& given)
{
    const auto award = given.Record<CommonCellData>();
    // Only the first amount of a prize gets past `UpdateUI()`, so a number here would leave out
    // the others.
    award->hideNum = true;
    cell->Data(award);
    txt_name->text = award->name;
}

void TurnDiscListCell::Show(const Any& given)
{
    const auto row = given.Record<TurnDiscListCell_VO>();
    txt_title->text = row->titleName;
    for (size_t i = 0; i < row->listBase.size(); ++i) {
        // A cell can be given another row later, so it makes new children only when it has too
        // few.
        if (i == listChild.size())
            listChild.push_back(templates.Make<TurnDiscListCellChild>("TurnDiscListCellChild", *cont));
        listChild[i]->Show(row->listBase[i]);
    }
    while (listChild.size() > row->listBase.size()) {
        listChild.back()->object->Destroy();
        listChild.pop_back();
    }
}

}

/// Lists the possible prizes by quality. A prize that occurs several times with different numbers is listed once.
void TurnDiscList::UpdateUI()
{
    // The descending order of the keys puts the best quality on top.
    std::map<int32_t, std::vector<Ptr<CommonCellData>>, std::greater<>> groups;
    std::set<std::string> seen;
    for (const std::string& entry : values::Split(data)) {
        const std::string award(values::Entry(entry, 0, '|'));
        // The part before the colon identifies a prize: after "spar:10", an entry "spar:50" is
        // skipped.
        if (award.empty() || !seen.insert(award.substr(0, award.find(':'))).second)
            continue;
        const auto prize = New<CommonCellData>(award);
        groups[prize->quality].push_back(prize);
    }
    const std::vector<std::string> names = Number2String::QUALITY(); // the colours' names don't fit the frames of the cells
    std::vector<Ptr<TurnDisc::TurnDiscListCell_VO>> rows;
    for (auto& [quality, prizes] : groups) {
        const std::string name = quality > 0 && quality < std::ssize(names) ? names[size_t(quality)] : "";
        rows.push_back(New<TurnDisc::TurnDiscListCell_VO>(name + Language::Get(108))); // " quality"
        // A group exists only once it has a prize, so this row can't be taken for a title.
        rows.push_back(New<TurnDisc::TurnDiscListCell_VO>(rows.back()->titleName, std::move(prizes)));
    }
    tableView->cellFor = [](const Any& row) -> std::string {
        return row.Record<TurnDisc::TurnDiscListCell_VO>()->listBase.empty() ? "TurnDiscListTitle" : "TurnDiscListPrizes";
    };
    tableView->nothing = Language::Get(48086); // "No prizes"
    tableView->Rows(rows);
    tableView->BeginAt(-1);
}
