#pragma once

#include "platform/hold.h"
#include "platform/ui/ui.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class NpcTalkEndCell;
class TalkPoPoCellV3;
struct Base_npc;
struct NpcMissionVO;

namespace Quorl2::Walk {
class NPCCtrl;
class SpeakerView;
}

/// The window for talks in town. An NPC speaks with the player about a mission, line by line, or says the words from its table row. The
/// camera shows whoever is speaking.
class NpcTalkV2 : public UIViewController<> {
public:
    /// Opens the window for a NpcMissionVO (a talk about a mission) or a Base_npc (the NPC's usual words). A window that is open already
    /// shows the new talk.
    static void Open(Any talk);
    static bool isOpenIng();
    const Ptr<NpcMissionVO>& VO() const { return missionVo; }

private:
    void OnBeforeShow() override;
    void OnAfterShow() override;
    void OnAfterHide() override;
    void OnDestroy() override;
    void OnBackKey() override { onClickClose(); }

    void setData(const Any& talk);
    void onClickNextTalk();
    void onClickClose();
    void OnHotkey(Key key);
    void ShowEnd();
    void AskName();
    void Renamed();
    void FinishRenaming();
    void changeCamera(bool isNpc);
    void playNpcSound();

    bool MissionComplete() const;
    bool IsRenaming() const;
    Ref<Quorl2::Walk::NPCCtrl> getNpc() const;
    std::string NpcName() const;

    Ref<Widget> tweenObj;
    Ref<Button> btnClose;
    Ref<TalkPoPoCellV3> talkPopo;
    Ref<NpcTalkEndCell> talkEndCell;
    std::unique_ptr<Quorl2::Walk::SpeakerView> speaker_;
    Ref<Quorl2::Walk::NPCCtrl> npc;
    Ptr<NpcMissionVO> missionVo;
    Ptr<Base_npc> npcVo; // Either `missionVo` or `npcVo` is null.
    size_t currTalkCout = 0; // the index of the next line
    bool firstPlaySound = true, isNaming_ = false;
    Hold quiet_; // lowers the music while somebody speaks
};
