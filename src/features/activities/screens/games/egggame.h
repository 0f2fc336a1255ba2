#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class EggGameCell;
struct Base_plan;
struct Base_plan_egg;
struct EggGameCellVo;

/// The arguments with which the egg game opens.
struct EggGameVo {
    std::function<void()> callBack; // called when the player has closed the screen
    Ptr<Base_plan> planData;
};

/// The panel that lists the exchange rates.
class EggGameQuestion : public Box {
public:
    void SetData(const std::vector<Ptr<Base_plan_egg>>& rates);
    void Close() { Shown(false); }

private:
    Ref<List> container;
};

/// The egg game, a plan in which the player breaks eggs for prizes: free of charge from time to time, with items, or for pearls. Items
/// collected in the game can be exchanged.
class EggGameController : public UIViewController<EggGameVo> {
public:
    void OnBackKey() override;

private:
    void OnCreate() override;
    void UpdateUI() override;

    void InitData();
    void SetEggData(const std::vector<Ptr<Base_plan_egg>>& rows);
    void SetCatNum(const std::vector<Ptr<Base_plan_egg>>& rows);
    void refreshTime();
    void CallRefresh(int32_t now);

    void OnClickBtnEgg(const Ptr<EggGameCellVo>& vo);
    void CallAPI(int32_t id, int32_t pid);
    void OnClickBreakEgg(const json::object& reply, int32_t id);
    void OpenTipGetSpar();
    void OnClickExChange();
    void OnClickOpenQuesition();
    void OnClickCloseQuestion() { question->Close(); }
    void OnClickClose();
    bool IsEnded() const;

    Ref<Label> txt_leastTime, txt_RefreshTime;
    std::vector<Ref<Label>> txt_foot; // one label for each item of Counted()
    std::vector<Ref<Image>> img_foot;
    std::vector<Ref<EggGameCell>> eggs;
    Ref<CellItemList> listCells;
    Ref<EggGameQuestion> question;
    Ref<Widget> red, objGobj;
    Ref<Button> btnExchange;

    Ptr<Base_plan_egg> exchangeBase;
    bool isExchangeEnough = false;
    bool isActivityYYEnd = false;
    int32_t nextRefresh_ = 0; // server time before which the data isn't requested again
};
