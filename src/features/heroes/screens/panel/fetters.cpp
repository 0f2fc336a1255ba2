#include "features/heroes/screens/panel/fetters.h"

#include "data/base/baseidset.h"
#include "data/base/dataport.h"
#include "data/fights/property.h"
#include "data/heroes/bondsport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "platform/ui/list.h"
#include "platform/values/lists.h"
#include "ui/common/widgets/starimage.h"
#include "ui/framework/cells/commoncell.h"

#include <fmt/format.h>

DESCRIBE(HeroPanel_FetterCell_Cell, cell, stars)
DESCRIBE(HeroPanel_FetterCell, txtName, txtLv, txtInfo, txtNow, txtNext, heroes)
DESCRIBE(HeroPanel_Fetter, tbView)

using M::Language;

namespace {

std::string Lines(const Property& bonus) { return values::Join(bonus.ToStringArray(" +"), "  "); }

}

/// Shows a hero of the bond, with its stars if the player has summoned it.
void HeroPanel_FetterCell_Cell::Show(const Any& given)
{
    const auto member = given.Record<BondMember>();
    const auto& row = member->hero;
    const auto hero = DataPort::pet->GetUserPetPID(row->id);
    const bool isHere = hero && hero->lv > 0;
    cell->Data(New<CommonCellData>(row));
    cell->setGrey(!isHere && !member->isActive, /*isBorderGrey=*/true, /*direct=*/true);
    stars->Shown(isHere);
    if (isHere)
        stars->Grow(hero->grow);
}

/// Returns a text with the growth step that all heroes of the bond need for its next level.
std::string HeroPanel_FetterCell::Requirement(int32_t lv, const std::vector<int32_t>& steps) const
{
    if (lv >= int32_t(steps.size()))
        return fmt::format("({})", Language::DebugGet(61)); // "Highest level"
    const auto step = DataPort::pet->ListBaseGrow.Find(steps[std::max(0, lv)]);
    const std::string next = step ? Language::DebugGet(1036, { step->rank }) : ""; // "All heroes at {0}"
    return lv <= 0 ? fmt::format("({}) {}", Language::DebugGet(363), next) : next; // "Not active"
}

/// Shows a bond between heroes: its members, its level, and its effect at this level and the next.
void HeroPanel_FetterCell::UpdateUI()
{
    const int32_t lv = DataPort::fetter->GetUserFetterLv(data->id);
    const std::vector<int32_t> steps = values::Numbers(data->lv_up);
    txtName->text = data->name;
    txtLv->text = Language::DebugGet(340, { int64_t(lv) }); // "Lv. {0}"
    txtInfo->text = Requirement(lv, steps);
    // for a bond that isn't active yet, the effect of its first level is shown
    txtNow->text = Lines(Port_Fetter::BonusOf(*data, std::max(1, lv)));
    txtNow->grey = lv == 0;
    const bool hasNext = lv > 0 && lv < int32_t(steps.size());
    txtNext->Shown(hasNext);
    // "Next: {0}"
    txtNext->text = hasNext ? fmt::format("({})", Language::DebugGet(1037, { Lines(Port_Fetter::BonusOf(*data, lv + 1)) })) : "";
    std::vector<Ptr<BondMember>> members;
    for (const int32_t pid : values::Numbers(data->hero)) {
        if (const auto row = DataPort::pet->SelectFirstBase(pid))
            members.push_back(New<BondMember>(BondMember { row, lv > 0 }));
    }
    heroes->Rows(members);
}

/// Lists the hero's bonds, active ones first. Those with the main role of the other sex are left out.
void HeroPanel_Fetter::UpdateUI()
{
    const auto role = DataPort::user->Role();
    const int32_t otherRole = role && role->BasePet()->sex == 1 ? 3000 : 1001; // the id of the main role with the other sex
    std::vector<Ptr<Base_fetters>> held, open;
    for (const int32_t id : values::Numbers(data->BasePet()->fettersid)) {
        const auto bond = DataPort::fetter->ListFetters.Find(id);
        if (bond && !values::NamesId(bond->hero, otherRole))
            (DataPort::fetter->GetUserFetterLv(id) > 0 ? held : open).push_back(bond);
    }
    held.insert(held.end(), open.begin(), open.end());
    tbView->Rows(held);
    if (std::exchange(shownPid, data->pid) != data->pid)
        tbView->Offset(0);
}
