#pragma once

#include "data/activities/luckygame.h"
#include "features/activities/screens/panels.h"
#include "platform/data.h"
#include "platform/ui/list.h"
#include "platform/ui/widgets.h"

class LuckyGameAwardsController;
class LuckyGameRunningMessageController;
struct Base_plan;
struct GetLuckyGameAwardsVo;

/// The lucky wheel, a panel of the running plans. The player buys one spin, which is sometimes free, or ten at once. Valuable prizes are
/// announced to the other players in the panel.
class LuckyGameController : public ActivityPanel, public LuckyGamePrices {
public:
    void OpenPlan(const Ptr<Base_plan>& plan) override { SetData(plan); }
    void Close() override { OnClickClose(); }

    /// Returns the open panel, or null.
    static Ref<LuckyGameController> Instance();
    void SetData(const Ptr<Base_plan>& plan);
    /// Spins again after the prizes were shown. `type` is 0 for one spin, 1 for ten.
    void OnClickOnceAgain(int32_t type);
    /// Shows new valuable wins in the running messages, and updates the list of records.
    void UpdateView(std::vector<GetLuckyGameAwardsVo> list);

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

    void CallForData();
    void DataCallBack(const json::object& reply);
    void handlerData(const json::object& reply);
    void LoadLogs(const json::object& reply);
    void UpdateCountButton();
    void UpdateTables();
    void UpdateTextInfo();
    void TimerUpdate();
    bool IsEnded() const;

    void OnClickBtnOneTime();
    void OnClickBtnTenTime();
    void Spin(int32_t type);
    void OnSpun(const json::object& reply, int32_t type);
    void RunNext(const json::object& reply);
    void OnAnimationComplete(const json::object& reply);

    void OnClickTestOne() { Try(1); }
    void OnClickTestTwo() { Try(2); }
    void Try(int32_t count);

    void SetSkip(bool isSkip);
    void OnClickBtnSkipOn() { SetSkip(false); }
    void OnClickBtnSkipOff() { SetSkip(true); }
    void OnClickInfo();
    /// Opens the explanation of the pot, which contains numbers of this plan.
    void OnClickPot();
    void OnClickClose();

    Ref<Label> txt_time, txt_awards, txt_info, txt_free, txt_all_lucky, txt_one_cost, txt_ten_cost;
    Ref<Button> button_free, button_play;
    Ref<List> tableView_myRecord, tableView_allRecord;
    Ref<LuckyGameAwardsController> awardsController;
    Ref<LuckyGameRunningMessageController> runningMessageController;
    Ref<Widget> btnSkipOn, btnSkipOff;
    Ref<Image> img_loadPic;

    Ptr<Base_plan> basePlan;
    int32_t endTime = -1;
    int32_t freeTimes = 0; // the number of free spins in the whole plan, used ones included
    int32_t totalSpar = 0;
    std::string running_; // the prizes of the current spin, shown when the highlight arrives
    std::vector<int32_t> listTenData; // the slots that the highlight still has to visit, if the player bought ten spins
    int32_t tried_ = 0;
    bool hasLeft_ = false;
};
