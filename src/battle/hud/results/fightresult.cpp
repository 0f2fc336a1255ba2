#include "battle/hud/results/fightresult.h"

#include "battle/flow/gameinfo.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "data/base/dataport.h"
#include "data/dungeons/openstages.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/dungeons/towerport.h"
#include "data/fights/propertyport.h"
#include "data/guild/guildjump.h"
#include "data/guild/rows.h"
#include "data/heroes/mainroleopenvo.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "net/socketcontroller.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"

DESCRIBE(M::Battle::FightResultCommon)
DESCRIBE(M::Battle::FRContent)

namespace M::Battle {

namespace {

/// Leaves the battle. `view` is the screen that opens afterwards, and `data` its argument; without a name, only the town is shown.
void Leave(const std::string& view, Any data = {})
{
    GameInfo::fightReturnVo = { view, std::move(data) };
    GameInfo::CloseBattleScene(/*isReFight=*/false);
}

/// Returns the number that the server has given the new battle, or 0. It is sent back with the result.
int32_t TicketOf(const json::object& reply)
{
    const json::value* ticket = reply.if_contains("FT");
    return ticket && ticket->is_number() ? ticket->to_number<int32_t>() : 0;
}

/// Starts another battle in the same stage, if the player may fight there now.
void FightAgain(int32_t stage)
{
    if (!Port_copy::isCanFight(stage, /*isFrenzy=*/false, /*isTip=*/true, /*isTipOpen=*/false))
        return;
    DataPort::copy->GoFightApi(
        stage, 0, [stage](const json::object& reply) { GameInfo::ReFight(DataPort::copy->GetSection(stage), TicketOf(reply)); });
}

/// Asks the server for the next stage, and starts its battle without returning to the town.
void FightNextStage(int32_t stage)
{
    DataPort::copy->GoFightApi(stage, 0, [stage](const json::object& reply) {
        if (const json::value* ok = reply.if_contains("ok"); ok && ok->is_bool() && !ok->get_bool())
            return;
        if (InGameUIManager::IsValid())
            InGameUIManager::I()->SetFightResultUI(false);
        const json::value* awards = reply.if_contains("halfAward");
        GameInfo::listAwards
            = awards && awards->is_string() ? ::values::Split(json::value_to<std::string>(*awards), '&') : std::vector<std::string>();
        DataPort::fightProperty->Add("Role", FightStartTypeEnum::Common,
            New<FightCommonPropertyData>(FightCommonPropertyData { { { "plv", DataPort::user->data->plv } } }));
        GameInfo::ReFight(DataPort::copy->GetCopyBuyID(stage), TicketOf(reply));
    });
}

/// Starts another battle against the same boss of the guild.
void FightAgain(const Ptr<FightStartBossGuild>& start)
{
    if (const auto boss = start->data.Record<Base_guild_boss>())
        SocketController::api("GuildBoss.fightBegin", { { "id", boss->id } }, [start](const json::object&) { GameInfo::ReFight(start); });
}

/// The screens to which most buttons lead. An empty name stands for the town.
const std::map<ResultBtnState, const char*> screens {
    { ResultBtnState::ToTown, "" },
    { ResultBtnState::ToArena, "Ladder" },
    { ResultBtnState::WorldBoss, "WorldBoss" },
    { ResultBtnState::Wulin, "WuLing" },
    { ResultBtnState::Reward, "RewardOrder" },
    { ResultBtnState::Tower, "Tower" },
    { ResultBtnState::ToLadder, "LadderCompetition" },
    { ResultBtnState::Rank, "RankingCompetition" },
    { ResultBtnState::Guild, "GuildFight" },
    { ResultBtnState::Equip, "EquipSystem" },
    { ResultBtnState::Rider, "RideDressUpV2" },
    { ResultBtnState::Card, "ChouCard" },
    { ResultBtnState::Pet, "HeroPet" },
    { ResultBtnState::Shop, "Exchange" },
    { ResultBtnState::Bay, "GulfTreasureBack" },
    { ResultBtnState::Famous, "HeroContents" },
};

/// Returns the screen to return to. Only rooms with robots have the property NETROOMTYPE.
const char* TeamScreen()
{
    return M_Utility::GetNetRoomProperties<std::string>(ConstUtility::NETROOMTYPE).empty() ? "TeamBoss" : "TBRobotFive";
}

/// Returns the record of the present stage. The stage's screen uses it to open at the right place.
Any FoughtStage()
{
    const auto* start = dynamic_cast<const FightStartPve*>(&GameInfo::Started());
    return start ? start->data : Any();
}

}

void FightResult::OnResultBtn(ResultBtnState state)
{
    const Ptr<FightStartCommon> stage = GameInfo::fightSType ? GameInfo::fightSType->fightStartCommon() : nullptr;
    const bool isStage = stage && !stage->isAct;
    const Ptr<FightStartBossGuild> guildBoss = GameInfo::fightSType ? GameInfo::fightSType->fightStartBossGuild() : nullptr;
    if (const auto screen = screens.find(state); screen != screens.end())
        return Leave(screen->second);
    switch (state) {
    case ResultBtnState::ToTownNoData:
        SocketController::AddGetDbData(std::vector<std::string> { "user_mission", "user_copy" });
        return Leave("");
    case ResultBtnState::ToCopy: return Leave("CopySelectV2", New<Vo_CopySelect>(stage ? stage->id : 0, /*isOpenReady=*/false));
    case ResultBtnState::NextCopy: return isStage ? FightNextStage(stage->nextPass) : void();
    case ResultBtnState::ReFight: return isStage ? FightAgain(stage->id) : void();
    case ResultBtnState::TeamBoss: return Leave(TeamScreen());
    case ResultBtnState::Campaign: return Leave("Campaign", FoughtStage());
    case ResultBtnState::Gaiden: return Leave("Swordsman", FoughtStage());
    case ResultBtnState::GuildTrain: return Leave("GuildMember", int32_t(GuildTab::Additions));
    case ResultBtnState::Hero: return Leave("HeroUpgradeMainRole", MainRoleOpenVo::GetOpenList({ MainRoleOpenType::EQUIP_BAG }));
    case ResultBtnState::Skill: return Leave("HeroUpgradeMainRole", MainRoleOpenVo::GetOpenList({ MainRoleOpenType::SKILL }));
    case ResultBtnState::NextTower: return DataPort::tower->OnNextFight();
    case ResultBtnState::BossGuild: return Leave("GuildEnemyList", guildBoss ? guildBoss->data : Any());
    case ResultBtnState::ReFightBossGuild: return guildBoss ? FightAgain(guildBoss) : void();
    default: return;
    }
}

std::string FightResult::State2Str(ResultBtnState state)
{
    using enum ResultBtnState;
    switch (state) {
    case ToTownNoData:
    case ToTown: return Language::DebugGet(17029); // "To town"
    case ToCopy: return Language::DebugGet(17028); // "Stage map"
    case NextCopy: return Language::DebugGet(17026); // "Next stage"
    case ReFight:
    case ReFightBossGuild:
    case ReTower: return Language::DebugGet(17027); // "Fight again"
    case NextTower: return Language::DebugGet(17030); // "Next floor"
    case ToArena:
    case WorldBoss:
    case BossGuild:
    case Wulin:
    case Reward:
    case Tower:
    case ToLadder:
    case Rank:
    case TeamBoss:
    case Guild:
    case Gaiden:
    case Famous:
    case Campaign:
    case ActiveCopy:
    case ActiveList: return Language::DebugGet(17031); // "Back"
    case Share: return Language::DebugGet(17025); // "Share"
    case Bay: return Language::DebugGet(17032); // "Back to the bay"
    default: return "";
    }
}

void FightResult::TipInGrey(const BtnData& data)
{
    const Ptr<FightStartCommon> stage = GameInfo::fightSType ? GameInfo::fightSType->fightStartCommon() : nullptr;
    if (stage && (data.state == ResultBtnState::ReFight || data.state == ResultBtnState::NextCopy))
        Port_copy::isCanFight(
            data.state == ResultBtnState::ReFight ? stage->id : stage->nextPass, /*isFrenzy=*/false, /*isTip=*/true, /*isTipOpen=*/false);
}

// FightResultCommon: the frame around all result panels

Ref<FightResultCommon> FightResultCommon::Make(const Ref<Widget>& parent)
{
    const Ref<Box> box = parent->AddChild<Box>("FightResult");
    box->at.free = box->at.fill = true;
    return box->object->Add<FightResultCommon>();
}

void FightResultCommon::Init(Ptr<const FightEndVo> record)
{
    vo = record;
    const std::string& panel = uiWin.empty() || (!uiLose.empty() && !record->win) ? uiLose : uiWin;
    if (templates.Has(panel)) {
        // the part may be below the root of the template
        content = templates.Make(panel, *this)->FindAll<FRContent>(Look::Everywhere).front();
        content->frBase = *this;
        content->Init(record);
    }
    for (const Ref<FRTip>& tip : Tips()) {
        tip->frBase = *this;
        tip->Init(record);
    }
    if (templates.Has(uiBtn)) {
        btns = templates.Make<FRBtn>(uiBtn, *this);
        btns->frBase = *this;
        btns->Init(record);
    }
}

std::vector<Ref<FRTip>> FightResultCommon::Tips() const { return object->FindAll<FRTip>(Look::Everywhere); }

void FightResultCommon::Reset(Ptr<const FightEndVo> record)
{
    vo = record;
    if (content)
        content->Reset(record);
    for (const Ref<FRTip>& tip : Tips())
        tip->Reset(record);
    if (btns)
        btns->Reset(record);
}

void FightResultCommon::ResetBtn(Ptr<const FightEndVo> record)
{
    if (record && !vo)
        vo = record;
    if (btns && vo)
        btns->ResetBtn(vo);
}

void FightResultCommon::Close()
{
    if (content)
        content->Close();
    if (btns)
        btns->Close();
}

}
