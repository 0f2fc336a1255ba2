#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
struct Base_copyactivity_campaign;
struct User;
struct User_copyactivity_campaign;

struct CampaignChapterCellVO {
    bool isSelect = false;
    Ptr<Base_copyactivity_campaign> vo;
};

class CampaignChapterCell : public UIDataController<CampaignChapterCellVO> {
private:
    void UpdateUI() override;

    Ref<Label> textName;
    Ref<Backdrop> loadBG;
    Ref<Widget> selectEff, lock;
};

struct CampaignPassCellVO {
    explicit CampaignPassCellVO(Ptr<Base_copyactivity_campaign> row);
    /// Returns whether the player has reached the stage and has the level for it.
    bool IsOpen() const;

    Ptr<Base_copyactivity_campaign> dataBase;
    Ptr<User_copyactivity_campaign> dataUser; // null if the player hasn't reached the stage
};

class CampaignPassCell : public UIDataController<CampaignPassCellVO> {
private:
    void UpdateUI() override;

    Ref<Label> txtNum, txtLv;
    Ref<Widget> lockObj, hard;
    std::vector<Ref<Image>> stars;
};

/// The campaign: chapters with difficult stages, each of which costs a ticket. When the player chooses a stage, its preparation replaces
/// the list.
class Campaign : public UIViewController<User_copyactivity_campaign> {
public:
    /// Shows the stages of another chapter, if the player has the level for it.
    void OnClickChapter(int32_t row);
    void OnClickNormal(int32_t row) { OnClickStage(*normal, row); }
    void OnClickHard(int32_t row) { OnClickStage(*hard, row); }
    void OnClickBuy();
    /// Opens the screen for the line-up, whose button starts the fight.
    void onClickFight();
    void onClickBack();

private:
    void OnCreate() override;
    void OnStart() override;
    void UpdateUI() override { Open(); }
    void UpdateUINull() override { Open(); }
    void Open();
    void updateSelect(const Ptr<CampaignChapterCellVO>& chapter);
    void updateInfo();
    void OnClickStage(const List& list, int32_t row);
    void ShowStage();
    void GoFight();
    void UpdateTime();
    void onChangeUser(Ptr<User>) { updateInfo(); }

    Ref<Backdrop> loadBG;
    Ref<Label> txtInfo, txtTicket, txtCoolTime, txtCopyName, txtNameEmy, txtTicketNeed, txtAction, text_Fight_number, missionTip;
    Ref<List> chapters, normal, hard;
    Ref<Widget> grid, readyFight, actionObj, iconEmy, hardObj;
    Ref<CellItemList> itemView;
    Ref<Button> btnBuy, btnFight;
    Ref<CommonCell> cellEmy;
    std::vector<Ptr<CampaignChapterCellVO>> rows_;
    Ptr<CampaignChapterCellVO> currObj;
    Ptr<CampaignPassCellVO> stage_;
    bool isToApi = false; // whether today's tickets have been requested
    int32_t currTime = 0; // server time of the last press on "Fight"
};
