#include "town/talk/talkendcell.h"

#include "core/above/teach.h"
#include "data/missions/npcmissionvo.h"
#include "data/missions/records.h"
#include "data/missions/rows.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "game/uiviewname.h"
#include "platform/values/lists.h"
#include "ui/common/missions/missionhandover.h"
#include "ui/common/notices/levelup.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(NpcTalkEndCell, plate, txt_Name, txt_info, view, awardContDrama, btn_Go, btn_Reject, options, awards, onClickBtn, OnClickGoOn,
    OnClickReject, OnClickSelectPrizes)

void NpcTalkEndCell::setData(const Ptr<NpcMissionVO>& talk)
{
    npcVo = nullptr;
    handOver_ = std::make_shared<MissionHandOver>(talk);
    const bool isDone = handOver_->IsDone(), isDrama = bool(talk->userMissionDrama);
    plate->Shown(false); // The plate with a speaker's name is hidden, as this text is a description.
    ShowText(talk->info, /*isCentred=*/true);
    const std::vector<std::string> groups = handOver_->Groups();
    const bool hasChoice = groups.size() > 1;
    view->Shown(!hasChoice);
    awardContDrama->Shown(hasChoice);
    if (!hasChoice)
        view->setData(Func::GetAwardSubEquipList(groups.empty() ? "" : groups[0]));
    for (size_t i = 0; i < options.size(); ++i) {
        options[i]->Shown(hasChoice && i < groups.size());
        if (!hasChoice || i >= groups.size())
            continue;
        awards[i]->OnClickCell = [this, i](const Ref<CommonCell>&) { OnClickSelectPrizes(int32_t(i)); };
        awards[i]->setData(Func::GetAwardSubEquipList(groups[i]));
    }
    // In a side story, the first group of awards is selected initially.
    chosen_ = isDrama ? 0 : -1;
    ShowChoice();
    btn_Reject->Shown(isDrama && !isDone);
    btn_Go->Shown(isDone ? !talk->award.empty() : !isDrama || !talk->userMissionDrama->BaseMissionDrama()->jump.empty());
    Does(isDone ? Action::Claim : Action::Accept);
    Teach::StepNext(1); // the tutorial's event for the last page of a talk
    if (!isDone || !hasChoice) // only a choice of awards waits for the player
        onClickBtn();
}

void NpcTalkEndCell::setData(const Ptr<Base_npc>& npc)
{
    npcVo = npc;
    handOver_ = nullptr;
    plate->Shown(true);
    txt_Name->text = npc->name;
    ShowText(npc->talkInfo, /*isCentred=*/false);
    for (const Ref<Widget>& part : std::initializer_list<Ref<Widget>> { view, awardContDrama, btn_Reject })
        part->Shown(false);
    btn_Go->Shown(npc->viewName != "none" && !npc->viewName.empty());
    Does(Action::OpenView);
}

/// Shows the text. With `isCentred`, a text of only one line stands in the middle.
void NpcTalkEndCell::ShowText(const std::string& text, bool isCentred)
{
    constexpr float oneLine = 30;
    txt_info->text = text;
    txt_info->align = isCentred && txt_info->Wanted().y < oneLine ? layout::Align::Center : layout::Align::Start;
}

/// Sets what the button does, and its text.
void NpcTalkEndCell::Does(Action action)
{
    enum Text : int32_t { Accept = 4024, Claim = 4025, Close = 4026 };
    action_ = action;
    btn_Go->text = action == Action::OpenView ? npcVo->talkBtnName
                                              : M::Language::DebugGet(action == Action::Accept ? Accept
                                                        : action == Action::Claim              ? Claim
                                                                                               : Close);
}

void NpcTalkEndCell::onClickBtn()
{
    switch (action_) {
    case Action::Accept: return handOver_->Accept();
    case Action::Claim: return handOver_->Claim(chosen_);
    case Action::OpenView: {
        // `viewName` names a screen and one of its pages, such as "ActivityYY,luckyGame".
        const std::string view(::values::Entry(npcVo->viewName, 0)), page(::values::Entry(npcVo->viewName, 1));
        MainController::CloseUIToView(UIViewName::NPCTALK, { .additional = true, .queued = true });
        MainController::OpenUI(view, { .data = page.empty() ? Any() : Any(page) });
        return;
    }
    case Action::Close: MainController::CloseUI(UIViewName::NPCTALK); return;
    }
}

void NpcTalkEndCell::OnClickGoOn()
{
    const auto goOn = [] {
        MainController::CloseUIToView(UIViewName::NPCTALK, { .additional = true, .queued = true });
        Teach::StepNext("MissionGoTo");
    };
    if (!Tip_TeamLvUp::CheckOldLvUp(goOn))
        goOn();
}

void NpcTalkEndCell::OnClickReject()
{
    if (handOver_)
        handOver_->Refuse();
}

void NpcTalkEndCell::OnClickSelectPrizes(int32_t group)
{
    chosen_ = group;
    ShowChoice();
}

/// Highlights the group of awards that the player has chosen.
void NpcTalkEndCell::ShowChoice()
{
    for (size_t i = 0; i < options.size(); ++i)
        options[i]->frame = int32_t(i) == chosen_ ? "cardon" : "card";
}
