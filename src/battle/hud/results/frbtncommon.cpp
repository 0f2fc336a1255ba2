#include "battle/hud/results/fightresult.h"

#include "assets/loading/loader.h"
#include "battle/flow/gameinfo.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/dungeons/towerport.h"
#include "data/texts/language.h"
#include "data/tutorials/teachstepmanage.h"
#include "platform/audio/mixer.h"
#include "platform/ui/ui.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/framework/views/uicontroller.h"

DESCRIBE(M::Battle::FRBtn)
DESCRIBE(M::Battle::FRBtnCommon, btnR1, btnY1, btnY2, OnClickR1, OnClickY1, OnClickY2, OnBack, Unlock)

namespace M::Battle {

void FRBtnCommon::OnCreate()
{
    Hide();
    if (const Ref<Ui> ui = world.Find<Ui>()) {
        ui->hotkey.Add(*this, &FRBtnCommon::OnHotkey);
        ui->enter.Add(*this, &FRBtnCommon::OnEnter);
    }
}

void FRBtnCommon::OnDisable() { hold_.Stop(); }

void FRBtnCommon::OnHotkey(Key key)
{
    if (key == Key::Space)
        OnKey(btnY2);
}

/// In a fight, the same keys start attacks and rolls. So a key presses a button only if no such key was pressed for a moment before. This
/// uses game time, as the player can't see the buttons while the device is blocked.
void FRBtnCommon::OnKey(const Ref<Button>& button)
{
    const double now = world.clock.Now();
    if (now >= std::exchange(keysFrom_, std::max(keysFrom_, now + quietSeconds)))
        Press(button);
}

/// Clicks a button by a key, unless it is hidden, or a window covers it.
void FRBtnCommon::Press(const Ref<Button>& button)
{
    if (Loader::isloading()) // the request of the last press hasn't been answered yet
        return;
    if (!button->Shown() || !UIController::instance() || UIController::instance()->TopScreen() != object)
        return;
    world.Get<audio::Mixer>().Play("Click2"); // touches play this sound by themselves
    OnClick(button);
}

/// Hides all buttons.
void FRBtnCommon::Hide()
{
    for (const Ref<Button>& button : { btnR1, btnY1, btnY2 })
        button->Shown(false);
}

/// Called at the end of the battle. Starts the countdown until the player can leave without an answer.
void FRBtnCommon::Init(Ptr<const FightEndVo> record)
{
    FRBtn::Init(record);
    Hide();
    hold_ = Start(Hold());
}

/// Counts down the seconds until the player can leave without an answer. Uses real time, as the battle may still be in slow motion.
Routine FRBtnCommon::Hold()
{
    if (frBase->hideBtn)
        co_await RealSeconds(1);
    listBtnData = { { btnR1, ResultBtnState::ToTownNoData, true } }; // true: grey until the countdown is over
    btnR1->alpha = 0; // It appears late: usually, the server answers within a second, and the other buttons replace it.
    world.tweens.To(*btnR1, &Widget::alpha, 1.f, 0.2).Delay(1.5).Real();
    for (int32_t left = TIME_HOLD; left >= 0; --left) {
        ViewOnceBtn(listBtnData.front());
        btnR1->text = Language::DebugGet(217, { left }); // "Back to town ({0})"
        co_await RealSeconds(1);
    }
    listBtnData.front().grey = false;
    ViewOnceBtn(listBtnData.front());
}

/// Called when the server has answered. Shows the buttons, unless the main part shows them after its animations.
void FRBtnCommon::Reset(Ptr<const FightEndVo> record)
{
    FRBtn::Reset(record);
    hold_.Stop();
    world.tweens.Kill(*btnR1);
    btnR1->alpha = 1;
    Hide();
    if (!frBase->hideBtn)
        ViewBtn();
}

void FRBtnCommon::ResetBtn(Ptr<const FightEndVo> record)
{
    FRBtn::ResetBtn(record);
    ViewBtn();
}

/// Shows the buttons for the mode of this battle.
void FRBtnCommon::ViewBtn()
{
    listBtnData = ConfigBtn();
    keysFrom_ = world.clock.Now() + quietSeconds;
    for (const BtnData& data : listBtnData)
        ViewOnceBtn(data);
    ViewTip();
}

/// Shows a hint that points to the button for the next fight, unless the player can't begin it yet. This happens once: after the first
/// stage following the tutorial, when it earns its first star.
void FRBtnCommon::ViewTip()
{
    constexpr int32_t lesson = 104; // id of that stage
    const Ptr<FightStartCommon> stage = GameInfo::fightSType ? GameInfo::fightSType->fightStartCommon() : nullptr;
    if (!stage || stage->isAct || btnY2->grey || std::ranges::count(stage->lastPassMission, true) > 0)
        return;
    const auto record = stage->data.Record<User_copy>();
    if (!record || record->copyID != lesson || std::ranges::count(record->starMissionStatus, "1") == 0)
        return;
    WeakTip::Show();
    WeakTip::setVOToStep("FightNext");
}

/// Applies the caption and state of one button.
void FRBtnCommon::ViewOnceBtn(const BtnData& data)
{
    data.btn->transform->Index(SIZE_MAX); // moves it to the end, so the buttons have the order of the list
    data.btn->text = FightResult::State2Str(data.state);
    data.btn->grey = data.grey;
    data.btn->Shown(data.isShow);
}

/// Returns the buttons that the result panel shows for the mode of this battle.
std::vector<BtnData> FRBtnCommon::ConfigBtn() const
{
    using Mode = FightStartTypeEnum;
    using State = ResultBtnState;
    std::vector<BtnData> all;
    const auto townAnd = [&](State state) { all = { { btnR1, State::ToTown }, { btnY1, state } }; };
    switch (GameInfo::fightSType ? GameInfo::fightSType->type() : Mode::None) {
    case Mode::Common: AddCopyButtons(all); break;
    case Mode::Tower: AddTowerButtons(all); break;
    case Mode::Arena: townAnd(State::ToArena); break;
    case Mode::BossWorld:
    case Mode::BossWorldHelp: townAnd(State::WorldBoss); break;
    case Mode::BossGuild: townAnd(State::BossGuild); break;
    case Mode::Wulin: townAnd(State::Wulin); break;
    case Mode::Reward: townAnd(State::Reward); break;
    case Mode::Ladder: townAnd(State::ToLadder); break;
    case Mode::Rank: townAnd(State::Rank); break;
    case Mode::TeamBoss: townAnd(State::TeamBoss); break;
    case Mode::Guild: townAnd(State::Guild); break;
    case Mode::Bay: townAnd(State::Bay); break;
    case Mode::Campaign: townAnd(State::Campaign); break;
    case Mode::Famous: townAnd(State::Famous); break;
    case Mode::Gaiden: townAnd(State::Gaiden); break;
    default: all = { { btnR1, State::ToTown } };
    }
    return all;
}

/// Adds the buttons for fighting again, for the town, and for the next stage or the list of stages.
void FRBtnCommon::AddCopyButtons(std::vector<BtnData>& all) const
{
    const FightStartCommon& stage = *GameInfo::fightSType->fightStartCommon();
    const auto isClosed = [](int32_t id) { return !Port_copy::isCanFight(id, /*isFrenzy=*/false, /*isTip=*/false, /*isTipOpen=*/false); };
    if (!vo->win) {
        all = { { btnY1, ResultBtnState::ReFight, isClosed(stage.id) }, { btnR1, ResultBtnState::ToTown },
            { btnY2, ResultBtnState::ToCopy } };
        return;
    }
    const auto end = vo.As<const FightEndCommonVo>();
    const bool isLesson = end && end->ucp && DataPort::copy->hasTeachCopyByID(end->ucp->copyID);
    bool again = !isLesson && !TeachStepManage::IsTeach(), town = true, next = again;
    if (DataPort::copy->hasOpenFunc(stage.oldLv)) { // a new feature has been unlocked in the town
        again = next = false;
    } else if (const Ptr<User_copy> now = DataPort::copy->GetSection(stage.id); now && now->isPass != stage.isPass) {
        // After the first victory, the stage's row can choose the buttons: again, town and next.
        if (const std::vector<int32_t> shown = ::values::Numbers(now->baseData()->btnStatus); shown.size() == 3) {
            again = shown[0] == 1;
            town = shown[1] == 1;
            next = shown[2] == 1;
        }
    }
    // each button with its action, whether it is grey, and whether it is shown
    all = { { btnY1, ResultBtnState::ReFight, /*grey=*/false, again }, { btnR1, ResultBtnState::ToTown, /*grey=*/false, town } };
    if (stage.nextPass > 0)
        all.push_back({ btnY2, ResultBtnState::NextCopy, isClosed(stage.nextPass), next });
    else // there is no next stage
        all.push_back({ btnY2, ResultBtnState::ToCopy, /*grey=*/false, next });
}

/// Adds the buttons for the tower and, if there is one, the next floor. After a defeat, one leads to the town.
void FRBtnCommon::AddTowerButtons(std::vector<BtnData>& all) const
{
    if (!vo->win)
        all = { { btnY1, ResultBtnState::Tower }, { btnR1, ResultBtnState::ToTown } };
    else if (DataPort::tower->HasNextLayer())
        all = { { btnR1, ResultBtnState::Tower }, { btnY1, ResultBtnState::NextTower } };
    else
        all = { { btnR1, ResultBtnState::Tower } };
}

void FRBtnCommon::OnClick(const Ref<Button>& button)
{
    if (!std::exchange(isCanClickFight, false))
        return;
    Later(2, "Unlock");
    const auto found = std::ranges::find(listBtnData, button, &BtnData::btn);
    if (found == listBtnData.end())
        return;
    const BtnData data = *found;
    if (data.grey)
        return FightResult::TipInGrey(data);
    WeakTip::onClickBtnNext({}, "FightNextBtn");
    frBase->Close();
    FightResult::OnResultBtn(data.state);
}

}
