#include "features/skills/screens/role/tactics.h"

#include "assets/packs/assetbundletrack.h"
#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "features/skills/model/tactics.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(TacticsCell_MainRole, img_icon, txtName, curSelect, obj_tmpSelect)
DESCRIBE(TacticsController_MainRole, transCell, btnlock, OnClickBtnLockTactics)

using M::Language;

void TacticsCell_MainRole::UpdateUI()
{
    const auto& tactics = data->up->BasePet()->TSkills();
    if (data->index >= std::ssize(tactics))
        return;
    AssetBundleTrack::GetSetImageSprite(img_icon, "icon/tacticsskill", tactics[data->index]->urlPic);
    img_icon->grey = !PetPort::IsUserPetTacticsOpen(*data->up, data->index);
    txtName->text = tactics[data->index]->name;
}

void TacticsCell_MainRole::Mark(bool isChosen, bool isLookedAt)
{
    curSelect->Shown(isChosen);
    obj_tmpSelect->Shown(isLookedAt);
}

// `tactics` in the hero's record begins with the id of the chosen one.
void TacticsController_MainRole::SetBaseData(const Ptr<User_pet>& up)
{
    if (!pet || pet->pid != up->pid)
        tipPostion = -1;
    pet = up;
    const auto& tactics = up->BasePet()->TSkills();
    for (int32_t i = 0; i < std::ssize(tactics); ++i) {
        if (i == std::ssize(cells)) {
            cells.push_back(templates.Make<TacticsCell_MainRole>("TacticsCell_MainRole", *transCell));
            cells.back()->OnPointerDownAct
                = [self = Ref<TacticsController_MainRole>(*this)](const Ptr<TacticsCellVo>& vo) { self->OnClickTacButton(vo); };
        }
        cells[i]->Data(New<TacticsCellVo>(TacticsCellVo { up, i }));
    }
    const std::vector<int32_t> chosen = values::Numbers(up->tactics, '|');
    if (chosen.empty() || chosen[0] == 0)
        curPostion = -1;
    for (int32_t i = 0; !chosen.empty() && i < std::ssize(tactics); ++i)
        if (tactics[i]->id == chosen[0])
            curPostion = i;
    ShowMarks();
}

/// Marks the tactic in use and the touched one. The button to choose a tactic appears when another one than that in use is touched.
void TacticsController_MainRole::ShowMarks()
{
    for (int32_t i = 0; i < std::ssize(cells); ++i)
        cells[i]->Mark(i == curPostion, i == tipPostion && i != curPostion);
    btnlock->Shown(tipPostion >= 0 && tipPostion != curPostion);
}

/// Shows a tip about the touched tactic. A second touch hides the tip.
void TacticsController_MainRole::OnClickTacButton(const Ptr<TacticsCellVo>& vo)
{
    if (!OnClickLockTactics)
        return;
    const bool isWanted = vo->index != tipPostion || !(hasTip && hasTip());
    tipPostion = vo->index;
    OnClickLockTactics({ isWanted, cells[vo->index]->OnScreen().Middle(), pet->BasePet()->TSkills()[vo->index], pet, vo->index });
    ShowMarks();
}

/// Chooses the tactic whose description is open, if the hero's level is high enough.
void TacticsController_MainRole::OnClickBtnLockTactics()
{
    if (tipPostion < 0 || tipPostion == curPostion || tipPostion >= std::ssize(cells))
        return;
    const auto rule = TacticsRule(pet->pid, tipPostion);
    if (!rule || pet->lv < rule->openlv)
        return TipPort::ViewSys(Language::DebugGet(236)); // "This tactic is still locked."
    if (OnClickLockButton)
        OnClickLockButton(pet->pid, tipPostion, pet->BasePet()->TSkills()[tipPostion]->id);
}

void TacticsController_MainRole::SetHideInfo()
{
    tipPostion = -1;
    ShowMarks();
    if (OnClickLockTactics)
        OnClickLockTactics({});
}

void TacticsController_MainRole::OnDisable() { tipPostion = -1; }

void TacticsController_MainRole::SetEquipedEff(int32_t index) { templates.Make("SkillPutEffect", *cells.at(index)); }
