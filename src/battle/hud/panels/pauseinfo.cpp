#include "battle/flow/gameinfo.h"
#include "battle/hud/panels/pause.h"
#include "battle/hud/panels/starmissions.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "data/fights/rows.h"
#include "data/texts/language.h"
#include "platform/values/format.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/things/cellitemlist.h"

#include <fmt/format.h>

DESCRIBE(M::Battle::PauseInfo)
DESCRIBE(M::Battle::PauseStage, txtCopyName, txtNameEmy, text_Fight_number, missionTip, itemView, iconEmy, cellEmy)
DESCRIBE(M::Battle::PauseCopyInfo, stage, text_reward_exp, text_reward_gold)
DESCRIBE(M::Battle::PauseCampaignInfo, stage)
DESCRIBE(M::Battle::PauseGaidenInfo, stage, text_info)

/// Information about stages in the pause window.
namespace M::Battle {

namespace {

/// Returns the row of the present stage, or null in a battle of another mode.
template <class Record>
auto StageOf()
{
    const auto* start = dynamic_cast<const FightStartPve*>(&GameInfo::Started());
    const Ptr<Record> record = start ? start->data.Record<Record>() : nullptr;
    return record ? record->baseData() : nullptr;
}

/// Returns the columns of a stage's row that the panel shows.
template <class Row>
PauseStage::Facts FactsOf(const Row& row)
{
    return { row.name, row.awardShow, row.eid, row.fightAdvice, Language::DebugGet(7024) }; // "{0}"
}

}

void PauseStage::Show(const Facts& stage)
{
    txtCopyName->text = stage.name;
    text_Fight_number->text = std::to_string(stage.fightAdvice);
    itemView->setData(stage.awardShow);
    missionTip->InitUI();
    ShowEnemy(stage);
}

void PauseStage::Update() { missionTip->UpdateUI(); }

/// Shows the first enemy in the stage's list.
void PauseStage::ShowEnemy(const Facts& stage)
{
    const std::vector<std::string> ids = ::values::Split(stage.eid);
    const Ptr<Base_enemy> enemy = ids.empty() ? nullptr : Rows<Base_enemy>().Find(int32_t(::values::ParseInt(ids.front())));
    iconEmy->Shown(bool(enemy));
    txtNameEmy->Shown(bool(enemy));
    if (!enemy)
        return;
    txtNameEmy->text = ::values::Format(stage.enemyTitle, { enemy->name });
    const auto shown = New<CommonCellData>(Any(enemy));
    shown->hideLv = true;
    cellEmy->Data(shown);
}

void PauseCopyInfo::OnStart()
{
    const Ptr<Base_copy> row = StageOf<User_copy>();
    if (!row)
        return;
    text_reward_exp->text = fmt::format("{}", row->expTeam);
    text_reward_gold->text = std::to_string(GameInfo::Started().isFrenzy ? 2 * row->gold : row->gold);
    PauseStage::Facts facts = FactsOf(*row);
    facts.enemyTitle = "{0}";
    stage->Show(facts);
}

void PauseCampaignInfo::OnStart()
{
    if (const Ptr<Base_copyactivity_campaign> row = StageOf<User_copyactivity_campaign>())
        stage->Show(FactsOf(*row));
}

void PauseGaidenInfo::OnStart()
{
    const Ptr<Base_copyactivity_outcast> row = StageOf<User_copyactivity_outcast>();
    if (!row)
        return;
    text_info->text = row->infostage;
    stage->Show(FactsOf(*row));
}

void PauseCopyInfo::SetData() { stage->Update(); }
void PauseCampaignInfo::SetData() { stage->Update(); }
void PauseGaidenInfo::SetData() { stage->Update(); }

}
