#include "features/dungeons/screens/stageinfo.h"

#include "battle/flow/gameinfo.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "data/fights/rows.h"
#include "data/texts/language.h"
#include "features/dungeons/model/copyact.h"
#include "platform/values/lists.h"
#include "ui/common/things/cellitemlist.h"

#include <fmt/format.h>

DESCRIBE(CopyFightInfo, txtCopyName, txtNameEmy, txtMissions, text_Fight_number, text_reward_exp, text_reward_gold, itemView, cellEmy)
DESCRIBE(ReadyFightInfo, tells, txt_story, txt_action, txt_lv, cellItemList)

using M::Language;

std::string StarPicture(bool isWon) { return isWon ? "ui/star" : "ui/emptystar"; }

std::string StarMissions(const std::vector<Ptr<CopyMission_Vo>>& missions, const std::vector<std::string>& status)
{
    std::string text;
    for (size_t i = 0; i < missions.size(); ++i) {
        const bool isDone = i < status.size() && status[i] == "1";
        text += fmt::format("{}<sprite name={}> {}", text.empty() ? "" : "<br>", StarPicture(isDone), missions[i]->info);
    }
    return text;
}

std::string StarMissions(const Base_copy& row, const Ptr<User_copy>& record)
{
    return StarMissions(row.listStarMission(), record ? record->starMissionStatus : std::vector<std::string>());
}

void ShowFirstEnemy(std::string_view enemies, Label& name, Widget& icon, Ref<CommonCell>& cell, const std::string& title)
{
    const auto ids = values::Split(enemies);
    const auto enemy = ids.empty() ? nullptr : DBH().GetBaseData<Base_enemy>(ids[0]);
    name.text = enemy ? Language::DebugGet(7024, { title.empty() ? enemy->name : title }) : ""; // "{0}"
    icon.Shown(bool(enemy));
    if (!enemy)
        return;
    const auto shown = New<CommonCellData>(Any(enemy));
    shown->hideLv = true;
    if (!cell)
        cell = CommonCell::Create(icon);
    cell->Data(shown);
}

/// Without data, the panel describes the stage of the current fight.
void CopyFightInfo::OnStart()
{
    if (Data())
        return;
    const auto fight = M::Battle::GameInfo::fightSType ? M::Battle::GameInfo::fightSType->fightStartCommon() : nullptr;
    const auto record = fight ? DataPort::copy->GetCopyBuyID(fight->id) : nullptr;
    if (record)
        Data(New<CopySelectChapterVO>(record));
}

/// Describes the stage: its missions, its awards, the first enemy and the recommended power.
void CopyFightInfo::UpdateUI()
{
    const Base_copy& row = *Data()->dataBase;
    txtCopyName->text = fmt::format("{}-{} {}", row.part, row.pass, row.conditionInfo);
    text_Fight_number->text = std::to_string(row.fightAdvice);
    text_reward_exp->text = fmt::format("{}", row.expTeam);
    text_reward_gold->text = std::to_string(row.gold);
    txtMissions->text = StarMissions(row, Data()->dataUser);
    itemView->setData(row.awardShow);
    ShowFirstEnemy(row.eid, *txtNameEmy, *cellEmy, cellEmy);
}

/// Shows the awards and the attempts that are left, and either the recommended power or, if `tells` is true, the story of the stage.
void ReadyFightInfo::UpdateUI()
{
    const auto row = Data()->baseData();
    txt_lv->text = tells ? row->info : Language::DebugGet(416, { row->fightAdvice }); // "Recommended power: {0}"
    txt_story->text = tells ? row->story : "";
    cellItemList->setData(row->awardShow, /*isShowNum=*/false);
    if (const auto attempts = DataPort::copyAct->GetCopyNumBuyChapter(Data()->chapter))
        txt_action->text = Language::DebugGet(7042, { attempts->num }); // "Attempts left: {0}"
}
