/*
 * Shows each main role with its tactics and lets the player pick one tactic across all of them.
 * OnBeforeShow reads the current choice into chosen_ and keeps a copy in before_; ShowRoles builds
 * the rows and marks the cell that equals chosen_. A pressed RoleTactic reports to Pick, which
 * changes chosen_ only locally. OnClickBtnClose sends a request only if chosen_ differs from
 * before_. ShowRoles also runs when records change, but leaves chosen_ alone, so an unsaved pick
 * survives.
 */
#include "features/heroes/screens/changeroletactics.h"

#include "assets/packs/assetbundletrack.h"
#include "data/base/baseidset.h"
#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "net/request.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(RoleTactic, icon, txtName, txtInfo, chosen, lock)
DESCRIBE(RoleTacticsLine, cell_icon, img_career, txt_name, txt_fight)
DESCRIBE(ChangeRoleTacticsController, trans_Container, ShowRoles, OnClickBtnClose)

using M::Language;

void RoleTactic::Show(const Base_skill_tactics& tactic, const Choice& what, bool isOpen, bool isChosen)
{
    choice_ = what;
    isOpen_ = isOpen;
    AssetBundleTrack::GetSetImageSprite(icon, "icon/tacticsskill", tactic.urlPic);
    icon->grey = !isOpen;
    txtName->text = tactic.name;
    txtInfo->text = User_skill_tactics(what.pid, tactic.id).Info();
    lock->Shown(!isOpen);
    chosen->Shown(isChosen);
}

/// Selects the tactic that the current main role uses.
void ChangeRoleTacticsController::OnBeforeShow()
{
    // An empty choice has position -1. It stays that way without a main role, or if the saved id
    // isn't among the role's tactics.
    chosen_ = {};
    if (const auto role = DataPort::pet->GetRoleMain()) {
        const std::vector<int32_t> chosen = values::Numbers(role->tactics, '|'); // the id and the place of the tactic
        const auto& tactics = role->BasePet()->TSkills();
        for (size_t i = 0; i < tactics.size(); ++i) {
            if (!chosen.empty() && tactics[i]->id == chosen[0])
                chosen_ = { role->pid, chosen[0], int32_t(i) };
        }
    }
    before_ = chosen_;
    ShowRoles();
}

/// Lists all main roles with their tactics. Roles that the player doesn't have are grey.
void ChangeRoleTacticsController::ShowRoles()
{
    // Each pass takes the front child again, so the loop ends only because When::Now removes the
    // child at once.
    while (!trans_Container->Kids().empty())
        trans_Container->Kids().front()->object->Destroy(When::Now);
    for (const int32_t pid : BaseIDSet::MAIN_ROLE) {
        const auto row = DataPort::pet->SelectFirstBase(pid);
        const auto hero = DataPort::pet->GetUserPetPID(pid);
        const bool isHere = hero && hero->lv > 0;
        const auto line = templates.Make<RoleTacticsLine>("RoleTacticsLine", *trans_Container);
        line->cell_icon->Data(isHere ? New<CommonCellData>(hero) : New<CommonCellData>(row));
        line->cell_icon->setGrey(!isHere);
        line->img_career->src = fmt::format("skillcareer/{}", isHere ? hero->curCareer() : row->career);
        line->txt_name->text = row->name;
        line->txt_fight->text
            = isHere ? fmt::format("{} {}", Language::DebugGet(12131), hero->FightPower()) : Language::DebugGet("heroes/notyet"); // "Power"
        for (size_t i = 0; i < row->TSkills().size(); ++i) {
            const auto& tactic = row->TSkills()[i];
            // The rule is found by the role's position and the tactic's index. Without a rule the
            // tactic stays locked; with openlv 30, a hero of level 29 is too low and one of level
            // 30 is enough.
            const auto rule = DataPort::pet->ListBaseSkillTacticsOpen.First([&](const Base_skill_tactics_open& each) {
                return each.index == PetPort::GetMainRolePosition(pid) && each.pos == int32_t(i);
            });
            const bool isOpen = isHere && rule && hero->lv >= rule->openlv;
            const RoleTactic::Choice choice { pid, tactic->id, int32_t(i) };
            const auto cell = templates.Make<RoleTactic>("RoleTactic", *line);
            // Role, tactic and position must all match, so the same tactic under another role
            // isn't marked.
            cell->Show(*tactic, choice, isOpen, choice == chosen_);
            cell->picked.Add(*this, &ChangeRoleTacticsController::Pick);
        }
    }
}

void ChangeRoleTacticsController::Pick(const RoleTactic::Choice& choice, bool isOpen)
{
    if (!isOpen)
        return TipPort::ViewSys(Language::DebugGet("heroes/tacticclosed"));
    chosen_ = choice;
    Later(0, "ShowRoles"); // delayed, because ShowRoles destroys the widget that was pressed
}

void ChangeRoleTacticsController::OnClickBtnClose()
{
    const auto close = [](ChangeRoleTacticsController&) { MainController::CloseUI("ChangeRoleTactics"); };
    // Picking another tactic and then the first one again makes both choices equal, so nothing is
    // sent.
    if (chosen_.position < 0 || chosen_ == before_)
        return close(*this);
    // The same callback serves success and failure, so the window closes in both cases.
    Request("Skill.selectTactics", { { "pid", chosen_.pid }, { "id", chosen_.tactic }, { "index", chosen_.position } })
        .Send(*this, close, close);
}
