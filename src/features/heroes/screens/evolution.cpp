#include "features/heroes/screens/evolution.h"

#include "data/base/dataport.h"
#include "data/equipment/masterport.h"
#include "data/equipment/rows.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/texts/language.h"
#include "ui/common/heroes/heromodel.h"

DESCRIBE(HeroPetEvolution, model, txtHero, txtInfo)

using M::Language;

namespace {

/// Returns for each phase the steps that belong to it: those of the runes for heroes, and those of the equipment for main roles.
std::vector<std::string> Steps(bool isRole)
{
    if (!isRole)
        return { "1-3", "4-7", "8-12" }; // the tiers of PetPort::GetCurrentPhase()
    int32_t second = 0, third = 0, count = 0;
    for (const auto& row : DataPort::equipMaster->ListBaseEquipMaster.All()) {
        count += row->type == 0; // type 0: for strengthening
        if (row->phase == 2 && second == 0)
            second = row->id;
        if (row->phase == 3 && third == 0)
            third = row->id;
    }
    return { fmt::format("0-{}", second - 1), fmt::format("{}-{}", second, third - 1), fmt::format("{}-{}", third, count) };
}

}

/// Shows how the hero looks at each step of its evolution.
void HeroPetEvolution::UpdateUI()
{
    const bool isRole = data->BasePet()->IsRole();
    const std::vector<std::string> steps = Steps(isRole);
    for (size_t i = 0; i < steps.size(); ++i) {
        model.at(i)->ShowHero(data->pid, int32_t(i) + 1, {}); // without costumes, because they would hide the differences
        txtHero.at(i)->text = isRole ? Language::Get(13064, { steps[i] }) : steps[i] + Language::Get(164); // "Mastery #", " rune tiers"
    }
    txtInfo->text = Language::Get(isRole ? 13065 : 13066); // "Your look changes as your equipment mastery rises.", "Heroes change their…"
}
