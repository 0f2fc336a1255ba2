#include "features/dungeons/screens/readyfightv2.h"

#include "battle/flow/gameinfo.h"
#include "core/above/teach.h"
#include "data/base/dataport.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "data/gems-items/port.h"
#include "data/heroes/formationvo.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/tutorials/teachstepmanage.h"
#include "features/dungeons/screens/frenzy.h"
#include "features/dungeons/screens/stageinfo.h"
#include "features/dungeons/screens/sweeppanel.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(ReadyFightV2, txtNoOpen, txtCopyName, txtNameEmy, txtScore, txtAction, txtMissions, txtFightMy, text_Fight_number, txtFightNum,
    text_reward_exp, text_reward_gold, btnFight, sweep, tog_FrenzyMode, btnNoFrenzy, isOnFrenzyBG, objScore, iconEmy, iconMy, itemView,
    onClickFight, EffectHandle, onFrenzyTip, ExplainHandle)

using M::Language;

void ReadyFightV2::UpdateUI()
{
    isAsked_ = false;
    tog_FrenzyMode->On(false);
    Teach::StepNext(3); // tells the tutorial that this screen is open
    OnRecordsChanged();
}

/// Updates the stage's data. Neither the player's choices nor the state of a fight that is starting are reset.
void ReadyFightV2::OnRecordsChanged()
{
    if (!Data() || !Data()->dataUser)
        return;
    if (const Ptr<User_copy> now = DataPort::copy->GetCopyBuyID(Data()->dataUser->copyID))
        Data()->dataUser = now;
    const Base_copy& row = *Data()->dataBase;
    const User_copy& record = *Data()->dataUser;
    txtCopyName->text = row.name;
    txtScore->text = std::to_string(record.score);
    objScore->Shown(record.score > 0);
    txtAction->text = std::to_string(row.Stamina());
    text_reward_exp->text = fmt::format("{}", row.expTeam);
    text_reward_gold->text = std::to_string(row.gold);
    const int32_t power = User_pet::UserFightPower();
    text_Fight_number->text = fmt::format("<color={}>{}</color>", power < row.fightAdvice ? "red" : "green", row.fightAdvice);
    txtFightMy->text = std::to_string(power);
    txtFightNum->text = Language::DebugGet(7023, { fmt::format("{}/{}", record.num, row.num) }); // "Attempts left today: {0}"
    txtFightNum->Shown(row.num > 0); // hidden if the stage has no limit
    txtMissions->text = StarMissions(row, Data()->dataUser);
    itemView->setData(row.awardShow, /*isShowNum=*/false);
    iconMy->src = "icon/head/" + DataPort::pet->getMainRoleHeadIconURL();
    ShowFirstEnemy(row.eid, *txtNameEmy, *iconEmy, cellEmy, row.ename);
    ShowFrenzy();
    const bool isOpen = DataPort::user->Lv() >= row.openLv;
    txtNoOpen->text = Language::DebugGet(78, { row.openLv }); // "Opens at level {0}."
    txtNoOpen->Shown(!isOpen);
    btnFight->Shown(isOpen);
    btnFight->grey = isAsked_;
    sweep->SetData(CopySweepBtnStatusVO(Data()->dataUser), row.name);
}

/// Shows the switch for the frenzy mode, a harder version of the fight, if the player can choose it.
void ReadyFightV2::ShowFrenzy()
{
    const bool isThere = Frenzy::IsOpen(Data()->dataUser->starNum, Data()->dataBase->fightAdvice);
    btnNoFrenzy->Shown(!isThere);
    tog_FrenzyMode->Shown(isThere);
    if (!isThere)
        tog_FrenzyMode->On(false);
    isOnFrenzyBG->Shown(isThere && tog_FrenzyMode->On());
}

void ReadyFightV2::EffectHandle(bool isOn)
{
    const auto switchOff = [screen = Ref<ReadyFightV2>(*this)] {
        if (!screen)
            return;
        screen->tog_FrenzyMode->On(false);
        screen->isOnFrenzyBG->Shown(false);
    };
    isOnFrenzyBG->Shown(isOn);
    if (!isOn)
        return;
    // Frenzy can only be switched on when all stars of the stage have been won.
    if (std::ranges::any_of(Data()->dataUser->starMissionStatus, [](const std::string& status) { return status != "1"; }))
        return switchOff();
    const std::string frenzy = Data()->dataBase->frenzy;
    std::string costs;
    for (const std::string& cost : values::Split(frenzy)) {
        const CommonCellData thing(cost);
        costs += fmt::format("{}X{} ", thing.name, thing.num);
    }
    const auto agree = [frenzy, switchOff] {
        if (!DataPort::item->GetUserIsHasNum(frenzy, /*isTip=*/true))
            switchOff();
    };
    TipPort::ViewAnswer(Language::DebugGet(7025, { costs }), agree, switchOff); // "Begin in a frenzy? It costs {0}"
}

void ReadyFightV2::onFrenzyTip() { TipPort::ViewSys(Language::DebugGet(7026)); } // "Frenzy needs three stars and the recommended power."

void ReadyFightV2::ExplainHandle() { TipPort::ViewExplain(16); } // the rules of the frenzy mode

void ReadyFightV2::onClickFight()
{
    if (isAsked_ || M::Battle::GameInfo::isLoadFight())
        return;
    const auto lineUp = New<FormationV2VO>();
    lineUp->fightNeed = Data()->dataBase->Stamina();
    lineUp->fightBtnCallBack = [screen = Ref<ReadyFightV2>(*this)] {
        if (screen)
            screen->clickFight2();
    };
    MainController::OpenUI("FormationV2", { .data = lineUp });
}

/// Called when the line-up is chosen. Warns if the stage recommends more than 1.2 times the team's power.
void ReadyFightV2::clickFight2()
{
    const auto power = float(DataPort::pet->GetFightNumFormation(FormationType::NORMAL));
    if (float(Data()->dataBase->fightAdvice) / power > 1.2f && !TeachStepManage::IsTeach())
        TipPort::ViewAnswer(Language::DebugGet(7064), [screen = Ref<ReadyFightV2>(*this)] { // "This fight is meant for much stronger…"
            if (screen)
                screen->clickFight3();
        });
    else
        clickFight3();
}

/// Checks whether the fight is possible, and starts it. The button of the line-up, which calls this, can still be pressed while the server
/// answers. So further clicks are ignored for two seconds.
void ReadyFightV2::clickFight3()
{
    const auto heroes = values::SplitAll(DataPort::user->data->adventureFormation);
    // The last place is the lieutenant's, who can't fight alone.
    if (std::all_of(heroes.begin(), heroes.empty() ? heroes.end() : heroes.end() - 1, [](const std::string& hero) { return hero == "0"; }))
        return TipPort::ViewSys(Language::DebugGet(7065)); // "There is nobody in your line-up."
    if (!Port_copy::isCanFight(Data()->dataBase->id, tog_FrenzyMode->On(), /*isTip=*/true, /*isTipOpen=*/true)
        || world.clock.WallNow() - askedAt_ < 2)
        return;
    askedAt_ = world.clock.WallNow();
    GoFight();
}

/// Asks the server for the fight. Until it answers, `isAsked_` prevents a second request.
void ReadyFightV2::GoFight()
{
    isAsked_ = true;
    OnRecordsChanged();
    const Ref<ReadyFightV2> screen(*this);
    const auto answered = [screen](const json::object&) {
        if (screen) {
            screen->isAsked_ = false;
            screen->OnRecordsChanged();
        }
    };
    const auto refused = [screen](const json::object& reply, const std::string&) {
        if (screen) {
            screen->isAsked_ = false;
            screen->OnRecordsChanged();
        }
        if (const json::value* frenzy = reply.if_contains("frenzy"); frenzy && *frenzy == json::value(false))
            TipPort::ViewSys(Language::DebugGet(7066)); // "Frenzy can't begin now."
    };
    const auto fight = [isFrenzy = tog_FrenzyMode->On()](const json::object& reply, int32_t id) {
        DataPort::copy->ToFightCB(reply, id);
        if (isFrenzy)
            Frenzy::Strengthen();
    };
    DataPort::copy->GoFightApi(Data()->dataBase->id, tog_FrenzyMode->On(), answered, fight, refused);
}
