#include "features/skills/screens/role/skillsystemrole.h"

#include "assets/packs/assetbundletrack.h"
#include "core/above/teach.h"
#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/heroes/port.h"
#include "data/heroes/rows.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "features/skills/screens/panel/skilllvuppanel.h"
#include "net/request.h"
#include "platform/ui/above.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/reddot.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"

#include <fmt/format.h>

DESCRIBE(SkillSystemRole, tabController, careerDots, OnClickChangePage)
DESCRIBE(SkillSystemRoleV4, aoyiSkillCells, aoyiIconCell, txtName, txtName2, txtLv, txtInfo, txtInfo2, btnLvUp, OnClickSkillLvUp)
DESCRIBE(SkillSystemController_MainRole, rimg_normalAttack, normalSkillCells, aoyiSkillCells)

using M::Language;

namespace {

constexpr int32_t groups = 2; // the number of groups of icons: normal skills and ultimate ones, which have different targets

}

void SkillSystemRole::OnCreate()
{
    DataPort::pet->onValueChanged.Add(*this, &SkillSystemRole::changeValue);
    setting = New<FollowObjVoSetting>();
    // An icon that the player begins to drag shows the skill of its cell.
    setting->onNewRes = [](const Ref<FollowObjDrag>& from, const Ref<FollowObjRes>& icon) {
        if (const auto cell = Above<SkillSystemCell_MainRole>(*from))
            icon->object->Find<SkillPutCell_Res>()->setData(cell->Data());
    };
}

void SkillSystemRole::OnEnable()
{
    for (int32_t group = 0; group < groups; ++group)
        FollowObjVo::AddSetting(group, setting);
}

void SkillSystemRole::OnDisable()
{
    curPage = -1;
    for (int32_t group = 0; group < groups; ++group)
        FollowObjVo::RemoveSettingKey(group);
}

void SkillSystemRole::changeValue(const Ptr<User_pet>& hero)
{
    if (data && hero->pid == data->pid && object->ActiveInScene())
        Data(hero);
}

/// Shows the skills of the chosen page. For another hero, the first page is chosen.
void SkillSystemRole::UpdateUI()
{
    if (std::exchange(shownPid_, data->pid) != data->pid || curPage < 0)
        curPage = FirstPage();
    tabController->Chosen(curPage);
    for (size_t i = 0; i < careerDots.size(); ++i)
        careerDots[i]->SetNodeName(fmt::format("root/hero/p_{}/skill/career_{}", data->pid, i + 1));
    ShowSkills();
    DataPort::redV2->UpdateAllNode("root/role");
}

void SkillSystemRole::OnClickChangePage(int32_t page)
{
    if (page == curPage)
        return;
    curPage = page;
    OnCareer();
    UpdateUI();
}

// Skills that only extend another one are part of that skill's description.
SkillSystemCellVo::List SkillSystemRole::Skills(SkillStatuVo::Kind kind) const
{
    auto list = SkillSystemCellVo::ListOf(data, kind, Career());
    std::erase_if(list, [](const auto& vo) { return vo->bs->type == SkillType::Attack || vo->bs->parent_id != 0; });
    return list;
}

void SkillSystemRole::Fill(const Cells& cells, const SkillSystemCellVo::List& list)
{
    for (size_t i = 0; i < cells.size(); ++i)
        cells[i]->Data(i < list.size() ? list[i] : nullptr);
}

void SkillSystemRole::OpenSkill(const Ptr<SkillSystemCellVo>& vo)
{
    SkillLvUpPanel::Open(vo);
    DataPort::redV2->OnClickRoleSkill(vo->type, vo->career, vo->index);
}

// ---- Skills and their levels ----

void SkillSystemRoleV4::OnCreate()
{
    SkillSystemRole::OnCreate();
    const auto choose = [self = Ref<SkillSystemRoleV4>(*this)](const Ptr<SkillSystemCellVo>& vo) { self->onClickSkill(vo); };
    for (const auto& cell : aoyiSkillCells)
        cell->OnClickCell = choose;
    aoyiIconCell->OnClickCell = choose;
}

/// Shows the normal skills and the ultimate one. The selected skill stays selected if it is still among them.
void SkillSystemRoleV4::ShowSkills()
{
    const auto normal = Skills(SkillStatuVo::Normal), ultimates = Skills(SkillStatuVo::Aoyi);
    listVo = normal;
    listVo.insert(listVo.end(), ultimates.begin(), ultimates.end());
    if (currSelectSkill)
        currSelectSkill = SkillSystemCellVo::Find(listVo, currSelectSkill->bs->id);
    if (!currSelectSkill && !normal.empty() && normal.front()->skillLv > 0)
        currSelectSkill = normal.front();
    if (currSelectSkill)
        currSelectSkill->isSelect = true;
    Fill(aoyiSkillCells, normal);
    aoyiIconCell->Shown(!ultimates.empty());
    if (!ultimates.empty())
        aoyiIconCell->Data(ultimates.back());
    setTextInfo();
}

/// Selects a learnt skill, and describes it.
void SkillSystemRoleV4::onClickSkill(const Ptr<SkillSystemCellVo>& vo)
{
    if (vo->skillLv == 0)
        return;
    DataPort::redV2->OnClickRoleSkill(vo->type, vo->career, vo->index);
    for (const auto& each : listVo)
        each->isSelect = each == vo;
    currSelectSkill = vo;
    for (const auto& cell : aoyiSkillCells)
        cell->UpdataSelect();
    aoyiIconCell->UpdataSelect();
    setTextInfo();
}

/// Describes the selected skill, together with the skill that follows from it, if any.
void SkillSystemRoleV4::setTextInfo()
{
    btnLvUp->Shown(bool(currSelectSkill));
    if (!currSelectSkill)
        return;
    const auto& row = *currSelectSkill->bs;
    txtName->text = row.name;
    txtName2->text = row.name2;
    txtName2->Shown(!row.name2.empty());
    txtLv->text = Language::DebugGet("等级：") + std::to_string(currSelectSkill->skillLv); // English: "Level "
    txtInfo->text = currSelectSkill->skillUser->Info();
    txtInfo2->text = row.info2;
    for (const auto& vo : SkillSystemCellVo::ListOf(data, SkillStatuVo::Normal, Career()))
        if (vo->bs->parent_id == row.id) {
            txtInfo->text += "，" + vo->skillUser->Info();
            break;
        }
}

void SkillSystemRoleV4::OnClickSkillLvUp()
{
    if (currSelectSkill)
        SkillLvUpPanel::Open(currSelectSkill);
}

// ---- The skills of masters ----

void SkillSystemController_MainRole::OnCreate()
{
    SkillSystemRole::OnCreate();
    for (const auto& cell : aoyiSkillCells)
        cell->OnClickCell = [self = Ref<SkillSystemController_MainRole>(*this)](const auto& vo) { self->OnClickChangeCell(vo); };
    for (const auto& cell : normalSkillCells)
        cell->OnClickCell = &SkillSystemRole::OpenSkill;
}

/// Shows the picture of the normal attack, which is the first skill of the list, and cells for the other skills.
void SkillSystemController_MainRole::ShowSkills()
{
    const auto list = SkillSystemCellVo::ListOf(data, SkillStatuVo::Normal, Career());
    if (!list.empty())
        AssetBundleTrack::GetSetImageSprite(rimg_normalAttack, "icon/skill", list.front()->bs->urlPic);
    Fill(normalSkillCells, { list.begin() + std::min<size_t>(1, list.size()), list.end() });
    UpdateAoyiUI();
}

/// Shows the heroes ("masters") from whom the main hero can learn ultimate skills for this career.
void SkillSystemController_MainRole::UpdateAoyiUI()
{
    const auto& careers = data->BasePet()->ListAoyiFrom();
    const auto found = careers.find(Career());
    const size_t count = found == careers.end() ? 0 : found->second.size();
    for (size_t i = 0; i < aoyiSkillCells.size(); ++i) {
        aoyiSkillCells[i]->Shown(i < count);
        if (i >= count)
            continue;
        const auto vo = New<SkillSystemCellVo>();
        vo->bp = found->second[i];
        vo->up = data;
        vo->pos = static_cast<int32_t>(i);
        vo->career = Career();
        aoyiSkillCells[i]->Data(vo);
    }
}

/// For a skill that isn't unlocked yet, opens the master's screen, if that hero belongs to the player. Otherwise the skill is used, or no
/// longer used.
void SkillSystemController_MainRole::OnClickChangeCell(const Ptr<SkillSystemCellVo>& vo)
{
    const auto& careers = vo->up->DicAoyiStatus();
    const auto status = careers.find(vo->career);
    if (status == careers.end() || status->second.GetCurStatus(vo->pos) == 0) {
        TipPort::ViewSys(Language::DebugGet("拜师可解锁奥义")); // English: "An apprenticeship opens this ultimate."
        const auto master = DataPort::pet->GetUserPetPID(vo->bp->id);
        if (master && master->lv > 0)
            MainController::OpenUI("HeroPetPropertyV2", { .data = master });
        return;
    }
    Request("Pet.equipAoyi", { { "career", vo->career }, { "index", vo->pos }, { "type", status->second.pos != vo->pos ? 1 : 0 } })
        .Send(*this, &SkillSystemController_MainRole::UpdateAoyiUI);
}
