#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"

class CellItemList;
class MissionHandOver;
struct Base_npc;
struct NpcMissionVO;

/// The last page of a talk. It shows what a mission brings, or what an NPC says and offers.
class NpcTalkEndCell : public Box {
public:
    /// Shows the end of a talk about a mission. The mission is accepted or handed in at once, unless the player has to choose an award.
    void setData(const Ptr<NpcMissionVO>& talk);
    /// Shows what an NPC without a mission says, and a button for the screen that the NPC opens, if any.
    void setData(const Ptr<Base_npc>& npc);

    /// Does what the button says: accepts the mission, claims its awards, opens the NPC's screen or ends the talk.
    void onClickBtn();
    /// Closes the talk when there is nothing to accept or to claim. If the player has reached a new level, shows that first.
    void OnClickGoOn();
    bool isSpaceClose() const { return !btn_Go->Shown(); }

private:
    enum class Action : uint8_t { Accept, Claim, OpenView, Close };

    void OnClickReject();
    void OnClickSelectPrizes(int32_t group);
    void ShowChoice();
    void ShowText(const std::string& text, bool isCentred);
    void Does(Action action);

    Ref<Widget> plate; // the plate with the speaker's name
    Ref<Label> txt_Name, txt_info;
    Ref<CellItemList> view; // the awards, if the player can't choose
    Ref<Widget> awardContDrama; // the groups of awards from which the player chooses one
    Ref<Button> btn_Go, btn_Reject;
    std::vector<Ref<Widget>> options;
    std::vector<Ref<CellItemList>> awards;
    std::shared_ptr<MissionHandOver> handOver_;
    Ptr<Base_npc> npcVo;
    Action action_ = Action::Close;
    int32_t chosen_ = -1;
};
