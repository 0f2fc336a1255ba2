#include "features/dungeons/screens/stageinfo.h"
#include "features/dungeons/screens/tales/swordsman.h"

#include "battle/flow/fightentry.h"
#include "battle/flow/gameinfo.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dungeons/records.h"
#include "data/dungeons/sidestoriesport.h"
#include "data/fights/propertyport.h"
#include "data/fights/rows.h"
#include "data/gems-items/port.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/dungeons/screens/frenzy.h"
#include "features/dungeons/screens/sweeppanel.h"
#include "game/singleton.h"
#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(SwordsmanReadyFight, txtCopyName, txtNameEmy, txtAction, text_Fight_number, txtFightNum, text_reward_exp, text_reward_gold,
    text_info, missionTip, txtNoOpen, itemView, iconEmy, btnFight, sweep, tog_FrenzyMode, btnNoFrenzy, isOnFrenzyBG, effFight, onClickFight,
    GoFight, EffectHandle, onFrenzyTip, ExplainHandle)

using M::Language;
using M::Battle::GameInfo;

void SwordsmanReadyFight::OnCreate()
{
    DataPort::copySwordsman->onValueChanged.Add(*this, &SwordsmanReadyFight::OnRecord);
    DataPort::user->onValueChanged.Add(*this, &SwordsmanReadyFight::OnUser);
    DataPort::item->OnItemValueChange.Add(*this, &SwordsmanReadyFight::UpdateUI);
}

void SwordsmanReadyFight::SetData(Ptr<Sword::PassVo> pass)
{
    data = std::move(pass);
    tog_FrenzyMode->On(false);
    UpdateUI();
}

void SwordsmanReadyFight::OnRecord(Ptr<User_copyactivity_outcast>)
{
    if (data && data->dataUser)
        data->dataUser = DataPort::copySwordsman->GetCopyBuyID(data->dataBase->id);
    UpdateUI();
}

/// Shows the level's price, its missions and its awards, and what the player can do there.
void SwordsmanReadyFight::UpdateUI()
{
    if (!data || !data->dataUser)
        return;
    const Base_copyactivity_outcast& row = *data->dataBase;
    const User_copyactivity_outcast& record = *data->dataUser;
    txtCopyName->text = fmt::format("{}-{} {}", row.chapter, row.pass, row.conditionInfo);
    txtAction->text = std::to_string(row.Stamina());
    text_Fight_number->text = std::to_string(row.fightAdvice);
    text_info->text = row.info;
    text_reward_exp->text = fmt::format("{}", row.expTeam);
    text_reward_gold->text = std::to_string(row.gold);
    txtFightNum->text = Language::DebugGet(7023, { fmt::format("{}/{}", std::max(0, row.num - record.num), row.num) }); // "Attempts left…"
    missionTip->text = StarMissions(row.listStarMission(), record.starMissionStatus);
    itemView->setData(row.awardShow, /*isShowNum=*/false);
    ShowFirstEnemy(row.eid, *txtNameEmy, *iconEmy, cellEmy);
    const bool isOpen = DataPort::user->Lv() >= row.openLv;
    txtNoOpen->Shown(!isOpen);
    txtNoOpen->text = Language::DebugGet(78, { row.openLv }); // "Opens at level {0}."
    btnFight->Shown(isOpen);
    const bool hasFrenzy = Frenzy::IsOpen(record.starNum, row.fightAdvice);
    btnNoFrenzy->Shown(!hasFrenzy);
    tog_FrenzyMode->Shown(hasFrenzy);
    isOnFrenzyBG->Shown(hasFrenzy && tog_FrenzyMode->On());
    sweep->SetData(CopySweepBtnStatusVO(data->dataUser), row.name);
}

void SwordsmanReadyFight::EffectHandle(bool isOn) { isOnFrenzyBG->Shown(isOn); } // called when the player switches frenzy on or off

void SwordsmanReadyFight::onFrenzyTip() { TipPort::ViewSys(Language::DebugGet(7026)); } // "Frenzy needs three stars and the recommended…"

void SwordsmanReadyFight::ExplainHandle() { TipPort::ViewExplain(16); } // the rules of the frenzy mode

void SwordsmanReadyFight::onClickFight()
{
    constexpr int32_t pause = 2; // seconds until the next click counts
    const int32_t now = Singleton::Instance()->curServerTime();
    if (!data || GameInfo::isLoadFight() || !Port_copySwordsman::isCanFight(data->dataBase->id, /*isTip=*/true, /*isTipOpen=*/true)
        || now - currTime < pause)
        return;
    currTime = now;
    TipPort::ViewBlock(*this);
    world.Get<audio::Mixer>().Play("FightCalls");
    effFight->Burst(36);
    Later(0.4, "GoFight");
}

/// Asks the server for the fight. Called when the effect on the button is over.
void SwordsmanReadyFight::GoFight()
{
    TipPort::ViewUnblock(*this);
    const bool isFrenzy = tog_FrenzyMode->object->Active() && tog_FrenzyMode->On();
    json::object wish { { "cid", data->dataBase->id }, { "type", 0 } }; // type 0: side stories
    if (isFrenzy)
        wish["frenzy"] = 1;
    Request("CopyActivityCombat.start", wish)
        .Send(*this, [cid = data->dataBase->id, isFrenzy](SwordsmanReadyFight&, const json::object& reply) {
            const json::value* ok = reply.if_contains("ok");
            const auto record = DataPort::copySwordsman->GetCopyBuyID(cid);
            if ((ok && *ok == json::value(false)) || !record)
                return;
            // "plv" contains the levels of the player's research, which make his heroes stronger.
            DataPort::fightProperty->Add("Role", FightStartTypeEnum::Common,
                New<FightCommonPropertyData>(FightCommonPropertyData { { { "plv", DataPort::user->data->plv } } }));
            record->BuffDic = isFrenzy ? BuffOptions { { "kbBuff", 3 } } : BuffOptions();
            GameInfo::LoadBattleScene(record, FightEntry::Ticket(reply));
            if (isFrenzy)
                Frenzy::Strengthen();
        });
}
