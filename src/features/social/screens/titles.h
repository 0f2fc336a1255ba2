#pragma once

#include "data/social/rows.h"
#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

class TabController;
class TipProperty;
struct User_title;

/// A title and the player's progress towards it.
struct TitleMessageCellVo {
    explicit TitleMessageCellVo(Ptr<Base_title> row)
        : bt(std::move(row))
    {
    }
    /// Returns the number at which the title is earned, for example of friends.
    int32_t Target() const { return bt->num >= 2 ? bt->num : bt->condition; }
    bool isComplete() const { return count >= Target(); }

    Ptr<Base_title> bt;
    int32_t status = 0, count = 0, timeEnd = 0;
    bool isEquip = false;
};

class TitleMessageCell : public UIDataController<TitleMessageCellVo> {
private:
    void UpdateUI() override;
    void OnClickDressUp();
    void OnClickDressDown();

    Ref<Label> titleName, conditionInfo, proInfo, ProgressText, txt_time;
    Ref<Image> icon, complete;
    Ref<Bar> progress;
    Ref<Button> dressUp, dressDown;
    Ref<Widget> red;
};

/// The screen with all titles in three groups. The player can wear one of the special ones. The screen is opened with "normal", "special"
/// or "flower".
class TitleController : public UIViewController<> {
public:
    void Wear(int32_t tid, bool isWorn);

private:
    enum Page : int32_t { Normal, Special, Flower };

    void OnBeforeShow() override;
    void OnAfterHide() override { MarkSeen(); }
    void OnRecordsChanged() override;
    void OnClickTab(int32_t page);
    void BaseDataInit();
    void UIUpdateView();
    void UIUpdateFresh();
    void MarkSeen();
    static void MarkSeen(const TitleMessageCellVo& vo);
    void OnPick(int32_t row);
    /// Shows or hides a panel with the attributes that all titles give together. It is visible as long as the player presses the button.
    void OnPropertyVisible(bool isVisible);
    void OnClickHelp();
    void OnClickOpenSocial();
    int32_t CountOf(const Base_title& title, const User_title& record);

    Ref<List> titles;
    Ref<TabController> tabController;
    Ref<Widget> canDressTip, flowerPanel;
    Ref<Label> txtFlowerNum;
    Ref<TipProperty> panel_property;
    std::vector<Ptr<TitleMessageCellVo>> rows_;
    Page currentPage = Normal;
};

/// The window that shows a newly earned title. It is opened with a TitleReceiveVo.
class TitleReceiveController : public UIViewController<struct TitleReceiveVo> {
private:
    void UpdateUI() override;

    Ref<Label> text_title;
};
