#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"

class CellItemList;
class MissionHandOver;
struct Base_npc;
struct NpcMissionVO;

/// The end of a talk: what a mission brings, or what somebody of the town has to say and offers.
class NpcTalkEndCell : public Box {
public:
    /// The mission is accepted or handed in at once, unless the player has to choose an award.
    void setData(const Ptr<NpcMissionVO>& talk);
    void setData(const Ptr<Base_npc>& npc);

    void onClickBtn();
    /// Ends a talk that has nothing to offer.
    void OnClickGoOn();
    bool isSpaceClose() const { return !btn_Go->Shown(); }

private:
    enum class Action : uint8_t { Accept, Claim, OpenView, Close };

    void OnClickReject();
    void OnClickSelectPrizes(int32_t group);
    void ShowChoice();
    void ShowText(const std::string& text, bool isCentred);
    void Does(Action action);

    Ref<Widget> plate; // with the name of who speaks
    Ref<Label> txt_Name, txt_info;
    Ref<CellItemList> view; // the awards, if there is nothing to choose
    Ref<Widget> awardContDrama; // the groups to choose from
    Ref<Button> btn_Go, btn_Reject;
    std::vector<Ref<Widget>> options;
    std::vector<Ref<CellItemList>> awards;
    std::shared_ptr<MissionHandOver> handOver_;
    Ptr<Base_npc> npcVo;
    Action action_ = Action::Close;
    int32_t chosen_ = -1;
};
